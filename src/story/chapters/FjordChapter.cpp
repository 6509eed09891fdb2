/*
 * Decides what people in the fjord say and do, with story flags as the memory between one talk and
 * the next. Greet, FaceOffender, Meet and HearAnswer let ChapterWithGuide go first and then add
 * the cases of this chapter. Selling the key takes two halves: HearAnswer passes the player's
 * reply through BuyBrassKey, and OfferKey acts on the reply it takes up. RememberDead sets the
 * flags for fallen guards that Prisoner later reads to choose between thanks, reproach and a
 * price.
 */
#include "characters/quarrels/CharacterQuarrels.h"
#include "combat/damage/DamageTypes.h"
#include "entities/Character.h"
#include "entities/CharacterNames.h"
#include "entities/CompanionRecord.h"
#include "entities/GameState.h"
#include "entities/ItemIndex.h"
#include "entities/PlayerRecord.h"
#include "entities/Sides.h"
#include "entities/StoryFlags.h"
#include "entities/Storyteller.h"
#include "story/chapters/Chapters.h"
#include "story/DoorOrders.h"
#include "story/PlayerWords.h"
#include "story/StoryTalk.h"
#include "world/CharacterRelations.h"

using namespace Saying;

// The fjord: Ranger Sten sells the brass key. Two prisoners, Brisk and Jute, want their three guards gone without a
// shot, or money.

namespace {

constexpr int32_t KeyPrice = 50;

// A waiting answer comes before everything else. Without one, the first talk only mentions the
// key, the second and third also ask the question, and after that the offer returns only when it
// has not been made lately.
void OfferKey(const StoryTalk& talk) {
    constexpr int32_t offered = FjordFlag::StenMadeOffer, offeredAgain = FjordFlag::StenRepeatedOffer;
    constexpr float lately = 15;
    // No answer is taken up before the question has been put for the first time.
    const TalkAnswer answer = talk.Has(offered) ? talk.TakeAnswer() : TalkAnswer::None;
    if (answer == TalkAnswer::Yes) {
        // The balance is not tested here: this relies on BuyBrassKey, which lets a yes stand only
        // with the full price in hand.
        Player()->Record().carried.money -= KeyPrice;
        talk.Say(StenSellsKey);
        talk.Give(ItemIndex::BrassKey, 1);
        talk.Set(FjordFlag::BoughtBrassKey);
        talk.Set(FjordFlag::HeardOfBrassKey);
    } else if (answer == TalkAnswer::No) {
        talk.Say(StenIsRefused);
    } else if (!talk.Has(FjordFlag::MetSten)) {
        talk.Set(FjordFlag::MetSten);
        talk.Say(StenOffersKey);
    } else if (!talk.Has(offered) || !talk.Has(offeredAgain)) {
        // Two flags count the first two questions: the earlier one sets offered, the next one
        // offeredAgain, and then this branch is closed.
        talk.Set(talk.Has(offered) ? offeredAgain : offered);
        talk.Say(StenOffersKey);
        talk.Ask(Question::BrassKey);
    } else if (!StoryTalk::WasSaidWithin(StenOffersKey, lately)) {
        talk.Say(StenOffersKey);
        talk.Ask(Question::BrassKey);
    } else if (!talk.SayOnce(FjordFlag::HeardOfBrassKey, StenExpectsSnow)) {
        talk.Say(StenSpeaksOfHimself);
    }
}

// The money changes hands when he answers.
TalkAnswer BuyBrassKey(const PlayerWords& words, TalkAnswer answer) {
    // No reply at all passes through unchanged, without a word from the player.
    if (answer == TalkAnswer::None) return answer;
    bool canPay = Player()->Record().carried.money >= KeyPrice;
    bool hasOne = words.HasItem(ItemIndex::BrassKey); // and can carry no other
    // With 49 in hand a yes is refused, with 50 it stands. An earlier purchase also refuses it,
    // even if the key is no longer carried.
    if (answer == TalkAnswer::No || words.Has(FjordFlag::BoughtBrassKey) || hasOne || !canPay)
        return words.Refuse(PlayerBuysNothing);
    words.ShowYes();
    words.Say(PlayerPaysFifty);
    return answer;
}

bool TalkOfSten(const StoryTalk& talk, bool isOffended) {
    constexpr int32_t turn = FjordFlag::StenTalked;
    if (isOffended) {
        talk.AnswerOffence(StenSpeaksOfHimself, StenIsAngry);
    } else if (talk.Has(FjordFlag::BoughtBrassKey)) {
        // The flag flips with each talk after the purchase: unset, he speaks of himself and sets
        // it; set, he explains the key and clears it.
        if (talk.Has(turn)) {
            talk.Say(StenExplainsKey);
            talk.Forget(turn);
        } else {
            talk.Set(turn);
            talk.Say(StenSpeaksOfHimself);
        }
    } else {
        OfferKey(talk);
    }
    return true;
}

bool TalkOfGale(const StoryTalk& talk) {
    constexpr int32_t turn = FjordFlag::GaleTalked;
    // Forgetting the flag in the other branch makes SayOnce speak again, so the two lines
    // alternate for as long as she is asked.
    if (talk.SayOnce(turn, GaleFrozeWheel)) {
        talk.Set(FjordFlag::HeardOfLift);
    } else {
        talk.Say(GaleSpeaksOfLift);
        talk.Forget(turn);
    }
    return true;
}

// Brisk and Jute speak with one voice each and leave together.
class Prisoner {
public:
    // Keeps a reference to the talk, which must live longer than this object. Whoever is not Brisk
    // gets the words of Jute, so build it for these two only.
    explicit Prisoner(const StoryTalk& talk)
        : talk(talk), words(talk.speaker.person == Person::Brisk ? BriskSays : JuteSays) {}

    // The order of the tests is the order of the story. Once money is wanted, the guards no longer
    // matter, and a shot that was heard rules out the thanks even when all three guards are dead.
    // After a shot the first talk brings the reproach, the next one the price, and payment can
    // follow from then on.
    bool AnswerPlayer() const {
        constexpr int32_t guardsDead = FjordFlag::AlphaDied | FjordFlag::BravoDied | FjordFlag::CarrowDied;
        if (talk.Has(FjordFlag::PrisonersJoined)) return false;
        if (talk.Has(FjordFlag::PrisonersWantMoney)) return TakeMoney();
        if (talk.Has(FjordFlag::PrisonersComplained)) {
            talk.Set(FjordFlag::PrisonersWantMoney);
            NamePrice();
        } else if (talk.Has(FjordFlag::GuardsHeardShot)) {
            talk.Set(FjordFlag::PrisonersComplained);
            talk.Say(words.reproach);
        } else if ((Player()->storyFlags & guardsDead) == guardsDead) {
            talk.Set(FjordFlag::FreedPrisonersQuietly);
            talk.Say(words.thanks);
            return Leave();
        } else {
            Explain();
        }
        return true;
    }

private:
    // The price must have been named in this relation before money is taken, since
    // PrisonersWantMoney is a story flag and says nothing of who named it. A rude tone or 499 in
    // hand only brings the price again; 500 is enough and leaves nothing.
    bool TakeMoney() const {
        constexpr int32_t price = 500;
        int32_t& money = Player()->Record().carried.money;
        const bool isNamed = talk.HasRelationFlag(RelationFlag::HireOffered);
        if (!isNamed || money < price || Player()->orders.last.tone == Tone::Rude) {
            NamePrice();
            return true;
        }
        money -= price;
        return Leave();
    }

    // From then on the ring of answers says that a kind word pays.
    void NamePrice() const {
        talk.Say(words.price);
        talk.relation->flags |= RelationFlag::HireOffered;
    }

    // Sets PrisonersJoined first, which closes AnswerPlayer for both of them. The partner joins
    // through a talk of his own if he can be found, and the speaker is then counted as a follower.
    // The result is false, as it is for somebody who has joined already.
    bool Leave() const {
        talk.Set(FjordFlag::PrisonersJoined);
        UseByLabel("prisoners_join", talk.speaker);
        if (Character* partner =
                Story().FindCharacter(talk.speaker.person == Person::Brisk ? Person::Jute : Person::Brisk))
            StoryTalk(*partner, talk.listener).Join();
        talk.CountAsFollower();
        return false;
    }

    // Successive talks give the greeting, the guards, the shots and the plea. The plea forgets
    // both flags, so the next talk begins again with the guards, but the greeting does not return.
    void Explain() const {
        constexpr int32_t first = FjordFlag::HeardOfGuards, second = FjordFlag::HeardOfKnife;
        if (!talk.Has(FjordFlag::MetPrisoners)) {
            talk.Set(FjordFlag::MetPrisoners);
            talk.Say(words.greeting);
        } else if (!talk.SayOnce(first, words.ofGuards) && !talk.SayOnce(second, words.ofShots)) {
            talk.Forget(first | second);
            talk.Say(words.plea);
        }
    }

    const StoryTalk& talk;
    const PrisonerWords& words;
};

// The others come along as soon as the two are free.
bool VillagerAnswers(const StoryTalk& talk) {
    if (!talk.Has(FjordFlag::PrisonersJoined)) {
        // Villagers with another voice set stay silent here, yet the talk counts as answered.
        if (talk.speaker.voice.set != VoiceSet::Plain) return true;
        // Read before the flag is set in the next line, or the first talk would already give the
        // advice.
        bool isNew = !talk.Has(FjordFlag::MetVillagers);
        talk.Set(FjordFlag::MetVillagers);
        talk.Say(isNew ? VolunteerSendsToPrisoners : VolunteerGivesAdvice);
        return true;
    }
    if (!talk.relation) return false;
    // Tested before he is counted, so that a full party does not grow by one more.
    if (CountCompanions() >= LargestParty) {
        talk.Say(IsNeededHere);
        return true;
    }
    talk.CountAsFollower();
    talk.Say(VolunteerComesAlong);
    return false;
}

// They have fought for the marshal's money, and want nothing but to get away once he has fallen.
void LeaveOffFighting(int32_t side) {
    Relations().ForEachParticipant([&](Character& man) {
        // The side was passed by value, so the comparison still holds if the fallen man is himself
        // among those whose side is cleared here.
        if (man.side != side) return;
        MakePeace(man, *Player());
        man.side = Side::None;
        man.temperament = 1;
    });
}

} // namespace

FjordChapter::FjordChapter()
    : ChapterWithGuide({.chapter = Number,
                        .met = FjordFlag::MetGuide,
                        .made = FjordFlag::GuideMadeOffer,
                        .paid = FjordFlag::PaidGuide,
                        .introduction = MerrowComesToFjord,
                        .question = Question::GuideInFjord}) {}

// A true from ChapterWithGuide ends the greeting at once. After that only the player is greeted,
// by Sten or Gale.
bool FjordChapter::Greet(Character& speaker, Character& listener) {
    if (ChapterWithGuide::Greet(speaker, listener)) return true;
    if (!listener.isPlayer) return false;
    StoryTalk talk(speaker);
    if (speaker.person == Person::Sten) return TalkOfSten(talk, false);
    return speaker.person == Person::Gale && TalkOfGale(talk);
}

bool FjordChapter::FaceOffender(Character& speaker, Character& listener) {
    if (ChapterWithGuide::FaceOffender(speaker, listener)) return true;
    if (!listener.isPlayer) return false;
    StoryTalk talk(speaker);
    if (speaker.person == Person::Sten) return TalkOfSten(talk, true);
    if (speaker.person != Person::Gale) return false;
    // An apology is forgiven first and then leads into the usual talk; without one she only shows
    // her fear.
    if (talk.Apologizes()) {
        talk.Forgive();
        return TalkOfGale(talk);
    }
    talk.Say(GaleIsAfraid);
    return true;
}

bool FjordChapter::AnswerPlayer(Character& character) {
    StoryTalk talk(character);
    int32_t person = character.person;
    const bool isFromElsewhere = person == Person::Stranger; // the marshal's last guards know of no prisoners
    if (IsCompanion(talk.speaker) || isFromElsewhere) return false;
    // Everybody left who is not one of the two prisoners is treated as a villager.
    return person == Person::Brisk || person == Person::Jute ? Prisoner(talk).AnswerPlayer() : VillagerAnswers(talk);
}

void FjordChapter::HearAnswer(Character& character, Question question, TalkAnswer answer) {
    ChapterWithGuide::HearAnswer(character, question, answer);
    PlayerWords words(character);
    // Only the key is settled here; the refusal or payment is spoken by BuyBrassKey before its
    // result is handed on.
    if (question == Question::BrassKey) words.Answer(BuyBrassKey(words, answer));
}

// Ranger Sten and Prisoner Gale don't mind a weapon.
bool FjordChapter::Meet(Character& character, Character& other, Relation& relation) {
    if (ChapterWithGuide::Meet(character, other, relation)) return true;
    if (!other.isPlayer) return false;
    StoryTalk talk(character);
    if (character.person == Person::Sten) talk.Forgive();
    if (character.person == Person::Gale) talk.CalmDownIfUnarmed();
    return character.person == Person::Sten || character.person == Person::Gale;
}

// Turns a death into story flags. The fall of Voss ends the fight for his whole side, and the
// death of a listed guard is noted for the prisoners.
void FjordChapter::RememberDead(const Character& victim) {
    if (victim.person == Person::Voss) LeaveOffFighting(victim.side);
    struct Guard {
        int32_t person, died, diedQuietly;
    };
    constexpr Guard guards[] = {
        {Person::GuardAlpha, FjordFlag::AlphaDied, FjordFlag::AlphaDiedQuietly},
        {Person::GuardBravo, FjordFlag::BravoDied, FjordFlag::BravoDiedQuietly},
        {Person::GuardCarrow, FjordFlag::CarrowDied, FjordFlag::CarrowDiedQuietly},
    };
    bool isSilent = victim.death.cause == static_cast<int32_t>(DamageCause::QuietPistolShot);
    for (const Guard& guard : guards) {
        if (guard.person != victim.person) continue;
        Story().SetStoryFlag(guard.died);
        // Set in addition to the plain flag, not in its place, because Prisoner tests only the
        // plain ones.
        if (isSilent) Story().SetStoryFlag(guard.diedQuietly);
    }
}
