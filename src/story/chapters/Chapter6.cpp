/*
 * Picks what each person in the fjord says next from story flags, so one talk leads to the next
 * without any state kept in objects. Greet, FaceOffender, HearAnswer and Meet let ChapterWithGuide
 * act first and then turn to this chapter's own people. A sale is spread over several calls:
 * OfferKey asks, BuyBrassKey judges the player's answer, and OfferKey takes the money when that
 * answer comes back to it. RememberDead records the guards' deaths, which Prisoner reads later to
 * decide whether the two leave freely or have to be paid for.
 */
#include "combat/damage/DamageTypes.h"
#include "entities/Character.h"
#include "entities/CharacterNames.h"
#include "entities/CompanionRecord.h"
#include "entities/GameState.h"
#include "entities/ItemIndex.h"
#include "entities/PlayerClient.h"
#include "entities/StoryFlags.h"
#include "entities/Storyteller.h"
#include "story/chapters/Chapters.h"
#include "story/PlayerWords.h"
#include "story/StoryTalk.h"
#include "world/CharacterRelations.h"

// The fjord: Ranger Sten sells the brass key. Two prisoners, Brisk and Jute, want their three guards gone without a
// shot, or money.

namespace {

constexpr int32_t KeyPrice = 50;

// The branches form a ladder, one rung for each talk. The first talk sets MetSten and only speaks,
// the second sets StenMadeOffer and asks, the third sets StenRepeatedOffer and asks again. From
// then on he asks only when his opening lines haven't been heard lately.
void OfferKey(const StoryTalk& talk) {
    constexpr int32_t offered = Chapter6Flag::StenMadeOffer, offeredAgain = Chapter6Flag::StenRepeatedOffer;
    constexpr float lately = 15;
    // An answer counts only after an offer has been made. None falls through to the rungs below,
    // so a player who hasn't answered is simply talked to again.
    const TalkAnswer answer = talk.Has(offered) ? talk.TakeAnswer() : TalkAnswer::None;
    if (answer == TalkAnswer::Yes) {
        // There is no check of the balance here: BuyBrassKey has refused whoever can't pay before
        // a yes gets this far. With 50 in hand the player is left with 0.
        Player()->Client().persistent.money -= KeyPrice;
        talk.Say(Saying::OfSten, 2, 2);
        talk.Give(ItemIndex::BrassKey, 1);
        talk.Set(Chapter6Flag::BoughtBrassKey);
        talk.Set(Chapter6Flag::HeardOfBrassKey);
    } else if (answer == TalkAnswer::No) {
        talk.Say(Saying::OfSten, 4, 3);
    } else if (!talk.Has(Chapter6Flag::MetSten)) {
        talk.Set(Chapter6Flag::MetSten);
        talk.Say(Saying::OfSten, 0, 2);
    } else if (!talk.Has(offered) || !talk.Has(offeredAgain)) {
        // Read before it is written: without StenMadeOffer this sets that flag, with it the second
        // one. Both are set after two offers, which closes this branch.
        talk.Set(talk.Has(offered) ? offeredAgain : offered);
        talk.Say(Saying::OfSten, 0, 2);
        talk.Ask(Question::BrassKey);
    } else if (!StoryTalk::WasSaidWithin(Saying::OfSten, 0, lately) &&
               !StoryTalk::WasSaidWithin(Saying::OfSten, 1, lately)) {
        talk.Say(Saying::OfSten, 0, 2);
        talk.Ask(Question::BrassKey);
    } else if (!talk.ReplyOnce(Chapter6Flag::HeardOfBrassKey, Saying::OfSten, 6)) {
        // Reached when the offer is still fresh and the single reply tied to HeardOfBrassKey has
        // been used up.
        talk.Say(Saying::OfSten, 6, 3);
    }
}

// The money changes hands when he answers.
TalkAnswer BuyBrassKey(const PlayerWords& words, TalkAnswer answer) {
    // None is passed back untouched, so that silence is not taken for a refusal.
    if (answer == TalkAnswer::None) return answer;
    bool canPay = words.speaker.Client().persistent.money >= KeyPrice;
    // A yes is turned into a refusal when the key has already been bought or the money is short:
    // 49 is refused, 50 is enough. Only the verdict is made here, nothing is deducted.
    if (answer == TalkAnswer::No || words.Has(Chapter6Flag::BoughtBrassKey) || !canPay)
        return words.Refuse(Saying::ToSten, 1);
    words.ShowYes();
    words.Reply(Saying::ToSten, 0);
    return answer;
}

// Once the key is sold the offence no longer matters, and he alternates between two remarks.
// StenTalked is the switch: unset, he says the longer one and sets it; set, he gives the short
// reply and clears it.
bool TalkOfSten(const StoryTalk& talk, bool isOffended) {
    constexpr int32_t turn = Chapter6Flag::StenTalked;
    if (talk.Has(Chapter6Flag::BoughtBrassKey)) {
        if (talk.Has(turn)) {
            talk.Reply(Saying::OfSten, 3);
            talk.Forget(turn);
        } else {
            talk.Set(turn);
            talk.Say(Saying::OfSten, 6, 3);
        }
    } else if (!isOffended) {
        OfferKey(talk);
    } else {
        talk.AnswerOffence(Saying::OfSten, {6, 3}, {9, 3});
    }
    return true;
}

// GaleTalked makes him alternate as well, but HeardOfLift is a separate flag and stays set when
// the turn is cleared.
bool TalkOfGale(const StoryTalk& talk) {
    constexpr int32_t turn = Chapter6Flag::GaleTalked;
    if (talk.ReplyOnce(turn, Saying::OfGale, 0)) {
        talk.Set(Chapter6Flag::HeardOfLift);
    } else {
        talk.Say(Saying::OfGale, 1, 3);
        talk.Forget(turn);
    }
    return true;
}

// Brisk and Jute speak with one voice each and leave together.
class Prisoner {
public:
    // Everybody but Brisk gets Jute's lines, so this may only be made for one of the two, as
    // Chapter6::AnswerPlayer does.
    explicit Prisoner(const StoryTalk& talk)
        : talk(talk), voice(talk.speaker.person == Person::Brisk ? Saying::OfBrisk : Saying::OfJute) {}

    // True means that he has answered and stays, false that he comes along. The order of the tests
    // matters: a shot is looked at before the deaths, so three dead guards don't free the two if
    // the shot was heard. After a shot, the first talk brings the complaint, the second the demand
    // for money, and from the third on TakeMoney decides.
    bool AnswerPlayer() const {
        constexpr int32_t guardsDead = Chapter6Flag::AlphaDied | Chapter6Flag::BravoDied | Chapter6Flag::CarrowDied;
        if (talk.Has(Chapter6Flag::PrisonersJoined)) return false;
        if (talk.Has(Chapter6Flag::PrisonersWantMoney)) return TakeMoney();
        if (talk.Has(Chapter6Flag::PrisonersComplained)) {
            talk.ReplyOnce(Chapter6Flag::PrisonersWantMoney, voice, 12);
        } else if (talk.Has(Chapter6Flag::GuardsHeardShot)) {
            talk.Set(Chapter6Flag::PrisonersComplained);
            // The complaint has a talk to itself. PrisonersWantMoney is still unset here, so the
            // price can't be paid before it has been named.
            talk.Say(voice, 7, 2);
        } else if ((Player()->storyFlags & guardsDead) == guardsDead) {
            talk.Set(Chapter6Flag::FreedPrisonersQuietly);
            talk.Say(voice, 9, 2);
            return Leave();
        } else {
            Explain();
        }
        return true;
    }

private:
    bool TakeMoney() const {
        constexpr int32_t price = 500;
        // A reference, so that the subtraction below reaches the player's lasting money and not a
        // copy.
        int32_t& money = Player()->Client().persistent.money;
        // A rude tone gets the demand again even from a player who could pay. Otherwise exactly
        // 500 is enough and leaves 0.
        if (money < price || Player()->order == Tone::Rude) {
            talk.Reply(voice, 12);
            return true;
        }
        money -= price;
        return Leave();
    }

    bool Leave() const {
        talk.Set(Chapter6Flag::PrisonersJoined);
        // The sum of both numbers less the speaker's own gives the other one: were they 7 and 9,
        // then 7 + 9 - 7 = 9. This holds only while the speaker is one of the two. If the partner
        // can't be found, the speaker leaves alone.
        if (Character* partner = Story().FindCharacter(Person::Brisk + Person::Jute - talk.speaker.person))
            StoryTalk(*partner, talk.listener).Join();
        // The partner has been joined by hand above. The speaker is only counted, and the false
        // returned lets his own request go ahead.
        talk.CountAsFollower();
        return false;
    }

    void Explain() const {
        constexpr int32_t first = Chapter6Flag::HeardOfGuards, second = Chapter6Flag::HeardOfKnife;
        if (!talk.Has(Chapter6Flag::MetPrisoners)) {
            talk.Set(Chapter6Flag::MetPrisoners);
            talk.Say(voice, 0, 3);
        } else if (!talk.ReplyOnce(first, voice, 3) && !talk.ReplyOnce(second, voice, 4)) {
            talk.Forget(first | second);
            talk.Reply(voice, 11);
        }
    }

    // Only a reference: the talk has to outlive the prisoner. AnswerPlayer makes both within one
    // call.
    const StoryTalk& talk;
    int32_t voice;
};

// The others come along as soon as the two are free.
bool VillagerAnswers(const StoryTalk& talk) {
    if (!talk.Has(Chapter6Flag::PrisonersJoined)) {
        if (talk.speaker.voiceSet != 1) return true;
        // Has to be read before the flag is set in the next line, or nobody would ever count as
        // new.
        bool isNew = !talk.Has(Chapter6Flag::MetVillagers);
        talk.Set(Chapter6Flag::MetVillagers);
        talk.Say(Saying::OfVolunteers, isNew ? 6 : 4, isNew ? 2 : 6);
        return true;
    }
    if (!talk.relation) return false;
    // A full party gets an answer and true, so that he stays where he is and can be asked again
    // later.
    if (StoryTalk::PartySize() >= LargestParty) {
        talk.Reply(Saying::HirePrices, 10);
        return true;
    }
    talk.CountAsFollower();
    talk.Say(Saying::OfVolunteers, 0, 4);
    return false;
}

} // namespace

Chapter6::Chapter6()
    : ChapterWithGuide({.chapter = 6,
                        .met = Chapter6Flag::MetGuide,
                        .made = Chapter6Flag::GuideMadeOffer,
                        .paid = Chapter6Flag::PaidGuide,
                        .introduction = 20,
                        .question = Question::GuideInFjord}) {}

bool Chapter6::Greet(Character& speaker, Character& listener) {
    if (ChapterWithGuide::Greet(speaker, listener)) return true;
    if (!listener.isPlayer) return false;
    StoryTalk talk(speaker);
    if (speaker.person == Person::Sten) return TalkOfSten(talk, false);
    return speaker.person == Person::Gale && TalkOfGale(talk);
}

bool Chapter6::FaceOffender(Character& speaker, Character& listener) {
    if (ChapterWithGuide::FaceOffender(speaker, listener)) return true;
    if (!listener.isPlayer) return false;
    StoryTalk talk(speaker);
    if (speaker.person == Person::Sten) return TalkOfSten(talk, true);
    if (speaker.person != Person::Gale) return false;
    if (talk.Apologizes()) {
        talk.Forgive();
        return TalkOfGale(talk);
    }
    talk.Say(Saying::OfGale, 4, 3);
    return true;
}

bool Chapter6::AnswerPlayer(Character& character) {
    StoryTalk talk(character);
    int32_t person = character.person;
    // Whoever is following already is let through before any of the talks, which would otherwise
    // start again with him.
    if (talk.FollowsPlayer()) return false;
    return person == Person::Brisk || person == Person::Jute ? Prisoner(talk).AnswerPlayer() : VillagerAnswers(talk);
}

void Chapter6::HearAnswer(Character& character, Question question, TalkAnswer answer) {
    ChapterWithGuide::HearAnswer(character, question, answer);
    PlayerWords words(character);
    // The base class returns nothing to tell whether it used the answer, so the question is
    // compared here before the sale is judged.
    if (question == Question::BrassKey) words.Answer(BuyBrassKey(words, answer));
}

// Ranger Sten and Prisoner Gale don't mind a weapon.
bool Chapter6::Meet(Character& character, Character& other, Relation& relation) {
    if (ChapterWithGuide::Meet(character, other, relation)) return true;
    if (!other.isPlayer) return false;
    StoryTalk talk(character);
    if (character.person == Person::Sten) talk.Forgive();
    if (character.person == Person::Gale) talk.CalmDownIfUnarmed();
    // True for these two ends the matter here; everybody else is left to the caller.
    return character.person == Person::Sten || character.person == Person::Gale;
}

// A quiet death sets two flags, any other death one. Bravo killed by a QuietPistolShot gets
// BravoDied and BravoDiedQuietly. Prisoner can therefore test the plain flags alone, whatever the
// cause was.
void Chapter6::RememberDead(const Character& victim) {
    struct Guard {
        int32_t person, died, diedQuietly;
    };
    constexpr Guard guards[] = {
        {Person::GuardAlpha, Chapter6Flag::AlphaDied, Chapter6Flag::AlphaDiedQuietly},
        {Person::GuardBravo, Chapter6Flag::BravoDied, Chapter6Flag::BravoDiedQuietly},
        {Person::GuardCarrow, Chapter6Flag::CarrowDied, Chapter6Flag::CarrowDiedQuietly},
    };
    bool isSilent = victim.deathCause == static_cast<int32_t>(DamageCause::QuietPistolShot);
    for (const Guard& guard : guards) {
        if (guard.person != victim.person) continue;
        Story().SetStoryFlag(*Player(), guard.died);
        if (isSilent) Story().SetStoryFlag(*Player(), guard.diedQuietly);
    }
}
