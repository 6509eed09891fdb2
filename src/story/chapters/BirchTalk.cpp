/*
 * Leads the talks of the abbey, in which the player wins the abbot over with a passport and can
 * pay a novice's debt. Greet, FaceOffender and Meet first let ChapterWithGuide try, and go on only
 * if it returns false. Both threads advance through story flags: a talk sets them, and the next
 * talk picks its line by them. Questions are put with Ask, and the replies come back through
 * HearAnswer to PromisePassport or PayDebt. NoteItem marks the find on which the abbot's talk
 * depends.
 */
#include "entities/Character.h"
#include "entities/CharacterNames.h"
#include "entities/ItemIndex.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "entities/Sides.h"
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

using namespace Saying;

// The abbey: the abbot wants the missing pilgrim's passport as a proof, novice Aldous owes money to the bellringers.

namespace {

bool IsBellringer(int32_t person) {
    return person == Person::Odo || person == Person::Maud;
}

// Marks all four parts of the introduction as told, so that TellOfThieves finds nothing left to
// say. The flags here must match the ones it tests.
void MeetAbbot(const StoryTalk& talk) {
    for (int32_t flag :
         {BirchFlag::MetAbbot, BirchFlag::HeardOfBellHouse, BirchFlag::HeardOfPilgrim, BirchFlag::AbbotWantsProof})
        talk.Set(flag);
}

// One after the other, whether the player asks on or only listens.
bool TellOfThieves(const StoryTalk& talk) {
    // The chain stops at the first line that is said, so a call tells one part at most, in this
    // order. False means that all four have been told.
    if (talk.SayOnce(BirchFlag::MetAbbot, MirrenGreets) ||
        talk.SayOnce(BirchFlag::HeardOfBellHouse, MirrenTellsOfBellHouse) ||
        talk.SayOnce(BirchFlag::HeardOfPilgrim, MirrenTellsOfPilgrim) ||
        talk.SayOnce(BirchFlag::AbbotWantsProof, MirrenWantsProof)) {
        talk.listener.voice.spokeUntil = talk.speaker.voice.spokeUntil + 0.1f; // his silence is an answer
        return true;
    }
    return false;
}

// Takes the errand one step further with each talk. The branches run from the finished errand back
// to its beginning, so the first that fits is the furthest the player has come.
bool TalkOfAbbot(const StoryTalk& talk) {
    if (talk.Has(BirchFlag::FoundPassport)) MeetAbbot(talk); // and needs no introduction
    if (TellOfThieves(talk)) return true;
    if (talk.Has(BirchFlag::GaveAbbotPassport)) {
        // The key goes with the line that is said once, so a second talk brings the farewell alone
        // and no second key.
        if (talk.SayOnce(BirchFlag::AbbotGaveKey, MirrenGivesKey)) talk.Give(ItemIndex::CellarKey, 1);
        // Having the item isn't enough: the flag set by NoteItem must be there too.
        talk.Say(MirrenSaysFarewell);
    } else if (talk.HasItem(ItemIndex::Passport) && talk.Has(BirchFlag::FoundPassport)) {
        talk.Say(MirrenGetsPassport);
        talk.Set(BirchFlag::GaveAbbotPassport);
        // Carried gives access to the count itself, so this takes the passport away. The flag set
        // before it leads later talks into the branch with the key.
        talk.Carried(ItemIndex::Passport) = 0;
    } else if (talk.SayOnce(BirchFlag::AbbotWantsPassport, MirrenSendsForPassport) ||
               talk.SayOnce(BirchFlag::HeardOfBellringers, MirrenTellsOfBellringers) ||
               talk.SayOnce(BirchFlag::AbbotFearsWorst, MirrenTellsOfCell)) {
        return true;
    } else if (talk.SayOnce(BirchFlag::AbbotAskedForPassport, MirrenAsksForPassport)) {
        // Reached only when the three lines before it have been told, one in each talk. The reply
        // arrives in PromisePassport.
        talk.Ask(Question::Passport);
    } else {
        talk.Say(MirrenGivesAdvice);
    }
    return true;
}

// He asks for the money again whenever he happens to speak of it.
void AskForMoney(const StoryTalk& talk) {
    if (talk.Has(BirchFlag::PaidNovice)) return talk.Say(AldousTellsSecret);
    if (!talk.SayOnce(BirchFlag::NoviceAskedForMoney, AldousNeedsMoney)) {
        talk.Say(AldousBegs);
        // A span of 0 fits only a line said at this very moment. If he kept silent just now, the
        // question isn't put either.
        if (!StoryTalk::WasSaidWithin(AldousBegs, 0)) return;
    }
    talk.Ask(Question::Debt);
}

bool TalkOfNovice(const StoryTalk& talk) {
    bool isPlayer = talk.listener.isPlayer;
    // Both bellringers have to be found, or he doesn't mention the debt. Maud is the one who
    // speaks in FaceBellringer once he has crossed over.
    bool isWatched = Story().FindCharacter(Person::Maud) && Story().FindCharacter(Person::Odo);
    if (isPlayer && talk.Has(BirchFlag::HasCompanion) && isWatched) AskForMoney(talk);
    else talk.Say(isPlayer ? AldousWhispers : AldousObeys);
    return true;
}

// --- What the player answers

TalkAnswer PromisePassport(const PlayerWords& words, TalkAnswer answer) {
    // Whatever isn't a yes, None included, takes the branch of the no.
    if (answer == TalkAnswer::Yes) {
        words.ShowYes();
        words.asker.Ask(Question::None);
    } else {
        words.ShowNo();
        // With these two forgotten he tells of the bellringers again in the next talk and repeats
        // his question in the one after. His other lines stay told.
        words.Forget(BirchFlag::AbbotAskedForPassport | BirchFlag::HeardOfBellringers);
    }
    return answer;
}

// The novice takes the money across, and a scene begins there.
TalkAnswer PayDebt(const PlayerWords& words, TalkAnswer answer) {
    constexpr int32_t price = 10;
    if (answer == TalkAnswer::No) return words.Refuse(PlayerGivesNothing);
    if (answer == TalkAnswer::None) return answer;
    // Who can't pay the 10 has said yes in vain: he declines aloud, and the result of Refuse
    // replaces his answer.
    if (!words.Pay(price)) {
        words.Say(PlayerDeclines);
        return words.Refuse(PlayerGivesNothing);
    }
    words.ShowYes();
    words.Say(PlayerAgrees);
    // HearAnswer tests this flag before it calls here, so another yes doesn't cost the player the
    // price twice.
    words.Set(BirchFlag::PaidNovice);
    // The search by BellSpot::Kind is what makes the cast right. If there is no such spot, the
    // scene is left out.
    if (auto* place = static_cast<BellSpot*>(World().FindByKind(BellSpot::Kind))) {
        place->Expect(words.listener);
        words.asker.Ask(Question::None);
    }
    return answer;
}

} // namespace

// Hands the guide's flags and lines to the base class. Of the three flags PaidGuide alone outlasts
// the reset in OpenWithoutOpeners.
BirchChapter::BirchChapter()
    : ChapterWithGuide({.chapter = Number,
                        .met = BirchFlag::MetGuide,
                        .made = BirchFlag::GuideMadeOffer,
                        .paid = BirchFlag::PaidGuide,
                        .introduction = MerrowComesToAbbey,
                        .question = Question::GuideInBirch}) {}

bool BirchChapter::Greet(Character& speaker, Character& listener) {
    if (ChapterWithGuide::Greet(speaker, listener)) return true;
    StoryTalk talk(speaker, listener);
    int32_t person = speaker.person;
    // Must come before the next test, which takes in every listener and would give the novice the
    // lines about the bells.
    if (IsBellringer(person) && listener.person == Person::Aldous) {
        talk.Say(BellringerGrumbles);
        return true;
    }
    if (IsBellringer(person)) {
        talk.SayInTurn(person == Person::Odo ? OdoMissesHisBells : MaudMissesHerBells);
        return true;
    }
    if (person == Person::Aldous) return TalkOfNovice(talk);
    // To anyone but the player Mirren says nothing, and the result is false.
    return person == Person::Mirren && listener.isPlayer && TalkOfAbbot(talk);
}

bool BirchChapter::FaceOffender(Character& speaker, Character& listener) {
    if (ChapterWithGuide::FaceOffender(speaker, listener)) return true;
    if (!listener.isPlayer) return false;
    StoryTalk talk(speaker, listener);
    bool apologizes = talk.Apologizes();
    switch (speaker.person) {
    case Person::Mirren:
        if (talk.Has(BirchFlag::FoundPassport)) MeetAbbot(talk);
        talk.Say(apologizes && !talk.Has(BirchFlag::FoundPassport) ? MirrenSpeaksOfAbbey : MirrenIsIndignant);
        // Once the passport is found he is indignant in any case, yet forgives in any case. Before
        // that an apology decides both: with one he speaks of the abbey and forgives, without one
        // he does neither.
        if (apologizes || talk.Has(BirchFlag::FoundPassport)) talk.Forgive();
        return true;
    case Person::Aldous:
        // Lifted before the answer so that Aldous can be heard. If AnswerOffence returns false,
        // the silence is put back.
        speaker.voice.isSilent = false;
        if (!talk.AnswerOffence(AldousTellsOfSwitches, AldousIsShocked))
            speaker.voice.isSilent = true; // and says no more
        return true;
    default: return false;
    }
}

// Where weapons stay put away, nobody shows his.
void BirchChapter::Prepare(Character& character) {
    // The base class prepares him first, so the weapons are put away last. Characters without a
    // voice set keep theirs in view.
    ChapterWithGuide::Prepare(character);
    if (Level().isInn && character.voice.set != VoiceSet::None) HideWeapons(character);
}

bool BirchChapter::Meet(Character& character, Character& other, Relation& relation) {
    if (ChapterWithGuide::Meet(character, other, relation)) return true;
    if (!other.isPlayer) return false;
    // Asked at each meeting with the player, since the map where the second opener died may have
    // had no both_dead to use.
    OpenWithoutOpeners();
    int32_t person = character.person;
    if (IsBellringer(person)) return GuardPlace(character, other);
    if (person == Person::Aldous) StoryTalk(character, other).CalmDownIfUnarmed();
    return false;
}

void BirchChapter::HearAnswer(Character& character, Question question, TalkAnswer answer) {
    ChapterWithGuide::HearAnswer(character, question, answer);
    PlayerWords words(character);
    if (question == Question::Passport) words.Answer(PromisePassport(words, answer));
    // PayDebt can turn a yes into a refusal, so its result is passed on and not the answer that
    // came in. A debt already paid is left alone.
    if (question == Question::Debt && !words.Has(BirchFlag::PaidNovice)) words.Answer(PayDebt(words, answer));
}

void BirchChapter::NoteItem(int32_t item) {
    if (item != ItemIndex::Passport) return;
    Story().SetStoryFlag(BirchFlag::FoundPassport);
    // The passport lies behind the door, so whoever has it needs no opener any more. This also
    // keeps OpenWithoutOpeners from acting later.
    Story().SetStoryFlag(BirchFlag::DoorIsOpen);
}

void BirchChapter::NoteUnarmed() {
    Story().SetStoryFlag(BirchFlag::WentUnarmed);
}
