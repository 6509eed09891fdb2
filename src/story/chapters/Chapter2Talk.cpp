/*
 * Leads the conversations of the abbey and the answers the player gives to its questions. Greet
 * and FaceOffender pick a talk by speaker and listener, and the story flags decide which line
 * comes next, so most talks move on one step at a time. A talk may end in a question; the reply
 * comes back through HearAnswer, which promises the passport or pays the debt and changes the
 * flags the next talk reads. The guide is left to the base class, which gets its turn before the
 * code here.
 */
#include "entities/Character.h"
#include "entities/CharacterNames.h"
#include "entities/ItemIndex.h"
#include "entities/MapDescriptor.h"
#include "entities/PlayerClient.h"
#include "entities/StoryFlags.h"
#include "entities/Storyteller.h"
#include "story/chapters/Chapters.h"
#include "story/Encounters.h"
#include "story/ErrandSpots.h"
#include "story/PlayerWords.h"
#include "story/StoryTalk.h"
#include "world/CharacterRelations.h"
#include "world/EntityWorld.h"
#include "world/physics/Pose.h"
#include "world/speech/VoiceLineBank.h"

// The abbey: the abbot wants the traveller's passport as a proof, novice Aldous owes money to the bellringers.

namespace {

bool IsBellringer(int32_t person) {
    return person == Person::Odo || person == Person::Maud;
}

// Sets the same four flags that the opening lines of TalkOfAbbot test, so that those lines are
// passed over.
void MeetAbbot(const StoryTalk& talk) {
    for (int32_t flag : {Chapter2Flag::MetAbbot, Chapter2Flag::HeardOfBellHouse, Chapter2Flag::HeardOfTraveller,
                         Chapter2Flag::AbbotWantsProof})
        talk.Set(flag);
}

bool TalkOfAbbot(const StoryTalk& talk) {
    if (talk.Has(Chapter2Flag::FoundPassport)) MeetAbbot(talk); // and needs no introduction
    // The chain stops at the first line that is spoken, so one talk brings one piece of news and
    // the order here is the order of the story.
    if (talk.ReplyOnce(Chapter2Flag::MetAbbot, Saying::OfMirren, 0) ||
        talk.ReplyOnce(Chapter2Flag::HeardOfBellHouse, Saying::OfMirren, 1) ||
        talk.ReplyOnce(Chapter2Flag::HeardOfTraveller, Saying::OfMirren, 3) ||
        talk.ReplyOnce(Chapter2Flag::AbbotWantsProof, Saying::OfMirren, 18))
        return true;
    if (talk.Has(Chapter2Flag::GaveAbbotPassport)) {
        if (talk.ReplyOnce(Chapter2Flag::AbbotGaveKey, Saying::OfMirren, 16)) talk.Give(ItemIndex::CellarKey, 1);
        // Both are needed, the passport in hand and the flag that it was found. The key isn't
        // given in this talk: the flag set here opens the branch above for the next one.
        talk.Reply(Saying::OfMirren, 12);
    } else if (talk.HasItem(ItemIndex::Passport) && talk.Has(Chapter2Flag::FoundPassport)) {
        talk.Reply(Saying::OfMirren, 15);
        talk.Set(Chapter2Flag::GaveAbbotPassport);
        talk.Carried(ItemIndex::Passport) = 0;
    } else if (talk.ReplyOnce(Chapter2Flag::AbbotWantsPassport, Saying::OfMirren, 4) ||
               talk.ReplyOnce(Chapter2Flag::HeardOfBellringers, Saying::OfMirren, 13) ||
               talk.ReplyOnce(Chapter2Flag::AbbotFearsWorst, Saying::OfMirren, 14)) {
        return true;
    } else if (talk.ReplyOnce(Chapter2Flag::AbbotAskedForPassport, Saying::OfMirren, 19)) {
        talk.Ask(Question::Passport);
    } else {
        talk.Say(Saying::OfMirren, 9, 5);
    }
    return true;
}

// He asks for the money again whenever he happens to speak of it.
void AskForMoney(const StoryTalk& talk) {
    if (talk.Has(Chapter2Flag::PaidNovice)) return talk.Say(Saying::OfAldous, 0, 3);
    if (!talk.ReplyOnce(Chapter2Flag::NoviceAskedForMoney, Saying::OfAldous, 6)) {
        talk.Say(Saying::OfAldous, 8, 2);
        // Say may have kept silent, so the voice lines themselves are asked whether one was played
        // at this very moment. Say was given two lines starting with 8, hence the check of 8 and
        // 9.
        auto isSaidNow = [](int32_t line) {
            return VoiceLines().GetLastPlayed(Saying::OfAldous, line) == Level().levelTime;
        };
        // Without a spoken line there is no question either, or the player would be asked for
        // money out of nowhere.
        if (!isSaidNow(8) && !isSaidNow(9)) return;
    }
    talk.Ask(Question::Debt);
}

bool TalkOfNovice(const StoryTalk& talk) {
    bool isPlayer = talk.listener.isPlayer;
    // Both bellringers must be found. If one is missing, or the player has no companion yet, the
    // novice only chats and the debt isn't mentioned.
    bool isWatched = Story().FindCharacter(Person::Maud) && Story().FindCharacter(Person::Odo);
    if (isPlayer && talk.Has(Chapter2Flag::HasCompanion) && isWatched) AskForMoney(talk);
    else talk.Say(Saying::OfAldous, isPlayer ? 0 : 12, 5);
    return true;
}

// --- What the player answers

TalkAnswer PromisePassport(const PlayerWords& words, TalkAnswer answer) {
    // Whatever isn't a Yes counts as a No here, even no answer at all.
    if (answer == TalkAnswer::Yes) {
        words.ShowYes();
        words.asker.Ask(Question::None);
    } else {
        words.ShowNo();
        words.Forget(Chapter2Flag::AbbotAskedForPassport | Chapter2Flag::HeardOfBellringers);
    }
    return answer;
}

// The novice takes the money across, and a scene begins there.
TalkAnswer PayDebt(const PlayerWords& words, TalkAnswer answer) {
    constexpr int32_t price = 10;
    if (answer == TalkAnswer::No) return words.Refuse(Saying::Challenge, 6);
    // Unlike PromisePassport, this keeps silence apart from a No: nothing is said and nothing
    // paid.
    if (answer == TalkAnswer::None) return answer;
    // A player who can't pay 10 declines aloud and then is treated just like one who said No.
    if (!words.Pay(price)) {
        words.Say(Saying::PlayerDeclines, 0, 2);
        return words.Refuse(Saying::Challenge, 6);
    }
    words.ShowYes();
    words.Say(Saying::PlayerAgrees, 0, 2);
    // Set before the spot is looked for, so the payment counts even where there is no BellSpot.
    // HearAnswer tests this flag, so a later answer can't charge the player twice.
    words.Set(Chapter2Flag::PaidNovice);
    if (auto* place = static_cast<BellSpot*>(World().FindNextByKind(0, BellSpot::Kind))) {
        place->Expect(words.listener);
        words.asker.Ask(Question::None);
    }
    return answer;
}

} // namespace

// The base class gets the flags, the line and the question by which it runs the guide of this
// chapter. Greet, FaceOffender and Meet stop when it returns true; Prepare and HearAnswer go on in
// any case.
Chapter2::Chapter2()
    : ChapterWithGuide({.chapter = 2,
                        .met = Chapter2Flag::MetGuide,
                        .made = Chapter2Flag::GuideMadeOffer,
                        .paid = Chapter2Flag::PaidGuide,
                        .introduction = 17,
                        .question = Question::GuideInBirch}) {}

bool Chapter2::Greet(Character& speaker, Character& listener) {
    if (ChapterWithGuide::Greet(speaker, listener)) return true;
    StoryTalk talk(speaker, listener);
    int32_t person = speaker.person;
    // Tested before the novice's own talk, and only for bellringers who speak to him; what he says
    // himself is chosen below.
    if (IsBellringer(person) && listener.person == Person::Aldous) {
        talk.Say(Saying::Grumbling, 0, 10);
        return true;
    }
    if (person == Person::Aldous) return TalkOfNovice(talk);
    return person == Person::Mirren && listener.isPlayer && TalkOfAbbot(talk);
}

bool Chapter2::FaceOffender(Character& speaker, Character& listener) {
    if (ChapterWithGuide::FaceOffender(speaker, listener)) return true;
    if (!listener.isPlayer) return false;
    StoryTalk talk(speaker, listener);
    bool apologizes = talk.Apologizes();
    switch (speaker.person) {
    case Person::Mirren:
        if (talk.Has(Chapter2Flag::FoundPassport)) MeetAbbot(talk);
        talk.Say(Saying::OfMirren, apologizes && !talk.Has(Chapter2Flag::FoundPassport) ? 9 : 6, 3);
        if (apologizes || talk.Has(Chapter2Flag::FoundPassport)) talk.Forgive();
        return true;
    case Person::Aldous:
        // The flag is lifted so that he can answer at all, and put back if AnswerOffence returns
        // false.
        speaker.actorFlags &= ~ActorFlag::SaysNothing;
        if (!talk.AnswerOffence(Saying::OfAldous, {0, 2}, {17, 8}))
            speaker.actorFlags |= ActorFlag::SaysNothing; // and says no more
        return true;
    default: return false;
    }
}

// Where weapons stay put away, nobody shows his.
void Chapter2::Prepare(Character& character) {
    ChapterWithGuide::Prepare(character);
    // Comes after the base class has prepared the character. Those with voice set 0 are left out.
    if (Level().isInn && character.voiceSet != 0) HideWeapons(character, true);
}

bool Chapter2::Meet(Character& character, Character& other, Relation& relation) {
    if (ChapterWithGuide::Meet(character, other, relation)) return true;
    if (!other.isPlayer) return false;
    // Run at each meeting with the player that the base class hasn't settled, whoever the
    // character is.
    OpenWithoutOpeners();
    int32_t person = character.person;
    if (IsBellringer(person)) return GuardPlace(character, other);
    bool isUnarmed = !other.Client().persistent.weapon;
    // A hostile novice calms down only before a player with no weapon in hand. The result stays
    // false even then.
    if (person == Person::Aldous && relation.state == RelationState::Hostile && isUnarmed)
        StoryTalk(character, other).CalmDown();
    return false;
}

void Chapter2::HearAnswer(Character& character, Question question, TalkAnswer answer) {
    ChapterWithGuide::HearAnswer(character, question, answer);
    PlayerWords words(character);
    if (question == Question::Passport) words.Answer(PromisePassport(words, answer));
    if (question == Question::Debt && !words.Has(Chapter2Flag::PaidNovice)) words.Answer(PayDebt(words, answer));
}

void Chapter2::NoteItem(Character& player, int32_t item) {
    if (item != ItemIndex::Passport) return;
    Story().SetStoryFlag(player, Chapter2Flag::FoundPassport);
    // Whoever holds the passport needs no opener any more, so the door counts as open however he
    // got there.
    Story().SetStoryFlag(player, Chapter2Flag::DoorIsOpen);
}

void Chapter2::NoteUnarmed(Character& player) {
    Story().SetStoryFlag(player, Chapter2Flag::WentUnarmed);
}
