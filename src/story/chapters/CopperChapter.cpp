/*
 * Drives the talks at the works through story flags: a found telegram opens Dunn's talks, and
 * these in turn change what Bess, Loke, Quint and the younger Dunn say. Greet and FaceOffender
 * serve those who speak up themselves, AnswerPlayer those whom the player addresses. NoteItem and
 * RememberDead feed in finds and deaths as flags that the talks read later. The foreman alone also
 * keeps a mark in his relation to the player, which tells a polite visitor from a rude one.
 */
#include "characters/quarrels/CharacterQuarrels.h"
#include "entities/Character.h"
#include "entities/CharacterNames.h"
#include "entities/CompanionRecord.h"
#include "entities/ItemIndex.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "entities/StoryFlags.h"
#include "entities/Storyteller.h"
#include "story/chapters/Chapters.h"
#include "story/Encounters.h"
#include "story/ErrandSpots.h"
#include "story/StoryTalk.h"
#include "story/StoryTimers.h"
#include "world/CharacterRelations.h"
#include "world/EntityWorld.h"
#include "world/speech/VoiceLineBank.h"

#include <algorithm>

using namespace Saying;

// The works: nobody works before Dunn has got his telegram. The foreman, Brandt, lets nobody through and has two
// helpers.

namespace {

constexpr int32_t HasGreeted = RelationFlag::SecondMark; // of the foreman

// Whoever is rude to him three times is sent on his way: he goes aside himself, and into a trap.
void SendAway(const StoryTalk& talk) {
    // Looked up each time, because the second answer depends on whether the paymaster is still to
    // be found.
    const bool hasPaymaster = Story().FindCharacter(Person::Quint);
    if (!talk.Has(CopperFlag::ForemanRefusedOnce)) {
        talk.Forget(CopperFlag::ForemanProvokedOnce | CopperFlag::ForemanProvokedTwice |
                    CopperFlag::ForemanProvokedThrice);
        talk.Set(CopperFlag::ForemanRefusedOnce);
        talk.Say(BrandtIsImpressed);
    } else if (talk.SayOnce(CopperFlag::ForemanRefusedTwice,
                            hasPaymaster ? BrandtSendsToPaymaster : BrandtKnowsPaymasterIsDead)) {
        if (hasPaymaster) talk.Set(CopperFlag::SentToPaymaster);
    } else if (!talk.SayOnce(CopperFlag::ForemanRefusedThrice, BrandtSendsAway)) {
        // Without such a spot in the level he says nothing and ForemanLeft stays unset, so a later
        // talk tries again. The cast relies on the kind that was searched for.
        if (auto* place = static_cast<ForemanSpot*>(World().FindByKind(ForemanSpot::Kind))) {
            talk.Say(BrandtCallsHisMen);
            place->Expect(talk.speaker);
            talk.Set(CopperFlag::ForemanLeft);
        }
    }
    VoiceLines().exchangeTime = Level().levelTime + 2;
}

// Friendly words make him angry, and so does silence.
void Provoke(const StoryTalk& talk) {
    constexpr int32_t steps[] = {CopperFlag::ForemanProvokedOnce, CopperFlag::ForemanProvokedTwice,
                                 CopperFlag::ForemanProvokedThrice};
    talk.Forgive();
    const int32_t* step = std::ranges::find_if(steps, [&](int32_t flag) { return !talk.Has(flag); });
    // Compared before the flag is set, so the rude count is cleared only at the first step of a
    // new round.
    if (step == std::begin(steps))
        talk.Forget(CopperFlag::ForemanRefusedOnce | CopperFlag::ForemanRefusedTwice |
                    CopperFlag::ForemanRefusedThrice);
    if (step != std::end(steps)) {
        talk.Set(*step);
        return talk.Say(BrandtIsProvoked);
    }
    talk.Say(BrandtAttacks);
    Character* victim = talk.speaker.dialogue.partner;
    // Without a partner in the dialogue there is nobody to turn on, and the talk ends with the
    // threat.
    if (!victim) return;
    MakeHostile(talk.speaker, *victim);
    SendHelpersAgainst(*victim);
}

// HasGreeted decides between the two counts. TalkOfForeman sets it before coming here and so leads
// to Provoke, FaceOffender clears it and leads to SendAway unless the player apologizes.
bool GoOnWithForeman(const StoryTalk& talk) {
    if (talk.Has(CopperFlag::ForemanLeft)) return false;
    if (talk.Apologizes() || talk.HasRelationFlag(HasGreeted)) Provoke(talk);
    else SendAway(talk);
    return true;
}

bool TalkOfForeman(const StoryTalk& talk) {
    // Without a relation there is no place for the mark set below, so he keeps silent and the
    // greeting counts as settled.
    if (!talk.relation) return true;
    bool isNew = talk.SayOnce(CopperFlag::MetForeman, BrandtStopsPlayer);
    // A player whose mark was taken away for rudeness gets no word for a mere greeting until he
    // apologizes.
    if (!isNew && !talk.Apologizes() && !talk.HasRelationFlag(HasGreeted)) return true;
    talk.relation->flags |= HasGreeted;
    return isNew || GoOnWithForeman(talk);
}

void Advise(const StoryTalk& talk) {
    if (!talk.Has(CopperFlag::FoundTelegram)) talk.SayInTurn(QuintTellsOfTelegram);
    else if (!talk.SayOnce(CopperFlag::SentToDunn, QuintSendsToDunn)) talk.SayInTurn(QuintIsGrateful);
}

void TalkOfPaymaster(const StoryTalk& talk) {
    constexpr float earshot = 192;
    // Comes before the lines said once, so that calling from afar doesn't use them up. At exactly
    // 192 he talks.
    if (Distance(talk.speaker.position, talk.listener.position) > earshot) return talk.Say(QuintCallsCloser);
    if (talk.SayOnce(CopperFlag::MetPaymaster, QuintIntroducesHimself) ||
        talk.SayOnce(CopperFlag::HeardOfWages, QuintTellsOfStrike))
        return;
    // Said only to a player without companions. With company the flag stays unset, and he can
    // still tell it later.
    if (CountCompanions() == 0 && talk.SayOnce(CopperFlag::HeardOfStore, QuintTellsOfStore)) return;
    Advise(talk);
}

// Who waited for Dunn has no more to say.
bool Mourns(const StoryTalk& talk) {
    if (!talk.Has(CopperFlag::DunnDied)) return false;
    talk.Say(LeaveMeAlone);
    return true;
}

// The latest event is tested first. DunnHasTelegram is set only after FoundTelegram, so the other
// way round the happy words would never come.
Lines WordsOfYoungerDunn(const StoryTalk& talk) {
    if (talk.Has(CopperFlag::DunnHasTelegram)) return YoungerDunnIsHappy;
    if (talk.Has(CopperFlag::FoundTelegram)) return YoungerDunnSpeaksOfWork;
    return talk.Has(CopperFlag::ToveJoined) ? YoungerDunnSpeaksOfMill : YoungerDunnSpeaksOfStrike;
}

// Dunn's brother and Smelter Jann say what comes to their minds.
bool SmallTalk(const StoryTalk& talk) {
    int32_t person = talk.speaker.person;
    if (person != Person::YoungerDunn && person != Person::Jann) return false;
    if (person == Person::YoungerDunn && Mourns(talk)) return true;
    const Lines words = person == Person::YoungerDunn ? WordsOfYoungerDunn(talk) : JannSpeaksOfWork;
    if (talk.IsAtFault()) talk.AnswerOffence(words, AnswersSharply);
    else talk.SayInTurn(words);
    return true;
}

// Dunn gets his telegram, and later gives the tower key and sends Bess along.
bool DunnAnswers(const StoryTalk& talk) {
    if (talk.Has(CopperFlag::DunnGaveKey)) return false;
    if (!talk.Has(CopperFlag::FoundTelegram)) {
        talk.Say(DunnWaitsForTelegram);
        return true;
    }
    if (talk.SayOnce(CopperFlag::DunnHasTelegram, DunnGetsTelegram)) {
        // Takes the telegram out of the player's hands. FoundTelegram stays set, and the later
        // talks go by that flag.
        talk.Carried(ItemIndex::Telegram) = 0;
        return true;
    }
    talk.SayOnce(CopperFlag::DunnGaveKey, DunnIsGrateful);
    talk.Give(ItemIndex::TowerKey, 1);
    if (CountCompanions() >= LargestParty) return false;
    Character* companion = Story().FindCharacter(Person::Bess);
    // Bess comes only with a player who has no companions yet. BessJoined is set only if she was
    // found, so otherwise she can still be asked later.
    if (CountCompanions() == 0 && companion) {
        StoryTalk(*companion, talk.listener).Join();
        talk.Set(CopperFlag::BessJoined);
    }
    talk.CountAsFollower();
    return false;
}

bool ToveAnswers(const StoryTalk& talk) {
    if (talk.SayOnce(CopperFlag::HeardOfDunn, ToveWaitsForDunn) ||
        talk.SayOnce(CopperFlag::HeardOfTelegram, ToveSendsForTelegram))
        return true;
    if (talk.Has(CopperFlag::ToveJoined)) return false;
    // Checked before anything is set: with a full party she stays, keeps the gate key and can be
    // asked again.
    if (CountCompanions() >= LargestParty) {
        talk.Say(ToveWaitsForTelegram);
        return true;
    }
    talk.Set(CopperFlag::ToveJoined);
    talk.Join();
    talk.Give(ItemIndex::GateKey, 1);
    return false;
}

// Serves Loke as well as Bess. BessComplained is common to both, so if one has complained, the
// other goes straight to waiting.
bool Complain(const StoryTalk& talk) {
    if (Mourns(talk)) return true;
    if (talk.Has(CopperFlag::DunnHasTelegram)) talk.Say(BessIsHappy);
    else if (!talk.SayOnce(CopperFlag::BessComplained, BessWantsWages))
        talk.Say(talk.Has(CopperFlag::FoundTelegram) ? BessHearsOfTelegram : BessWaitsForDunn);
    return true;
}

// She comes when Dunn or Tove has died.
bool BessAnswers(const StoryTalk& talk) {
    if (talk.Has(CopperFlag::BessJoined)) return false;
    if (!talk.Has(CopperFlag::DunnGaveKey)) return Complain(talk);
    // True if either of the two has died. It counts only after DunnGaveKey; before that, every
    // talk with her ends in Complain.
    bool friendDied = talk.Has(CopperFlag::DunnDied | CopperFlag::ToveDied);
    if (!friendDied || CountCompanions() >= LargestParty) {
        talk.Say(friendDied ? IsNeededHere : BessIsHappy);
        return true;
    }
    talk.Join();
    talk.Set(CopperFlag::BessJoined);
    return false;
}

} // namespace

CopperChapter::CopperChapter()
    : ChapterWithGuide({.chapter = Number,
                        .met = CopperFlag::MetGuide,
                        .made = CopperFlag::GuideMadeOffer,
                        .paid = CopperFlag::PaidGuide,
                        .introduction = MerrowComesToWorks,
                        .question = Question::GuideInCopper}) {}

bool CopperChapter::Greet(Character& speaker, Character& listener) {
    if (ChapterWithGuide::Greet(speaker, listener)) return true;
    if (!listener.isPlayer) return false;
    StoryTalk talk(speaker);
    if (speaker.person == Person::Brandt) return TalkOfForeman(talk);
    if (speaker.person != Person::Quint) return SmallTalk(talk);
    TalkOfPaymaster(talk);
    return true;
}

bool CopperChapter::FaceOffender(Character& speaker, Character& listener) {
    if (ChapterWithGuide::FaceOffender(speaker, listener)) return true;
    if (!listener.isPlayer) return false;
    StoryTalk talk(speaker);
    if (speaker.person == Person::Brandt) {
        // Has to come before GoOnWithForeman, which would otherwise take a rude player for a
        // polite one and call Provoke.
        if (talk.relation) talk.relation->flags &= ~HasGreeted;
        return GoOnWithForeman(talk);
    }
    if (speaker.person != Person::Quint) return SmallTalk(talk);
    if (talk.Apologizes()) {
        talk.Forgive();
        // An apology leads straight to the advice, past the distance and the introductions of
        // TalkOfPaymaster.
        Advise(talk);
    } else {
        talk.Say(QuintIsAngry);
    }
    return true;
}

bool CopperChapter::AnswerPlayer(Character& character) {
    StoryTalk talk(character);
    switch (character.person) {
    case Person::Dunn: return DunnAnswers(talk);
    case Person::Tove: return ToveAnswers(talk);
    case Person::Bess: return BessAnswers(talk);
    case Person::Loke: return Complain(talk);
    default: return false;
    }
}

bool CopperChapter::Meet(Character& character, Character& other, Relation& relation) {
    if (ChapterWithGuide::Meet(character, other, relation)) return true;
    if (character.person == Person::Quint) StoryTalk(character, other).CalmDownIfUnarmed();
    // False even for Quint, so the usual meeting goes on after he has been calmed.
    return false;
}

void CopperChapter::RememberDead(const Character& victim) {
    switch (victim.person) {
    case Person::Brandt:
        // Nobody is left to hear of it if Hagen can't be found, so nothing is created then.
        if (Story().FindCharacter(Person::Hagen)) World().Create<LastWords>();
        break;
    case Person::Dunn: return Story().SetStoryFlag(CopperFlag::DunnDied);
    case Person::Tove: return Story().SetStoryFlag(CopperFlag::ToveDied);
    case Person::Lune: return Story().SetStoryFlag(CopperFlag::LuneDied);
    default: break;
    }
}

void CopperChapter::NoteItem(int32_t item) {
    if (item == ItemIndex::Telegram) Story().SetStoryFlag(CopperFlag::FoundTelegram);
}
