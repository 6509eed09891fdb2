/*
 * Chooses the desert people's words by story flags and by whether the player is at fault. Greet
 * and FaceOffender ask the guide first, then send Dalia, Yusra and the diggers down one common
 * path, because their talks test for an offence themselves. The others have separate answers for a
 * greeting and an offence. Meet sets the mood beforehand: it calms those who don't fight.
 */
#include "characters/quarrels/CharacterQuarrels.h"
#include "entities/Character.h"
#include "entities/CharacterNames.h"
#include "entities/ItemIndex.h"
#include "entities/Kinds.h"
#include "entities/PlayerRecord.h"
#include "entities/StoryFlags.h"
#include "story/chapters/Chapters.h"
#include "story/Encounters.h"
#include "story/StoryTalk.h"
#include "world/CharacterRelations.h"
#include "world/EntityWorld.h"
#include "world/physics/Pose.h"

using namespace Saying;

// The desert: Dalia misses her scout Farid, Yusra hides in a tent, the diggers dig.

namespace {

bool IsDigger(int32_t person) {
    // Both ends belong to it, so the diggers' numbers have to stay together between Clay and
    // Shale.
    return person >= Person::Clay && person <= Person::Shale;
}

// Goes round in three talks: Dalia, Yusra, the desert, then Dalia again. HeardOfDalia is kept
// apart from the two turn flags and survives the new start.
void TalkOfBez(const StoryTalk& talk) {
    constexpr int32_t first = DuneFlag::BezTalkedOnce, second = DuneFlag::BezTalkedTwice;
    if (talk.SayOnce(first, BezTellsOfDalia)) return talk.Set(DuneFlag::HeardOfDalia);
    if (talk.SayOnce(second, BezTellsOfYusra)) return;
    talk.Say(BezSpeaksOfDesert);
    talk.Forget(first | second); // and from the beginning
}

void TalkOfNoor(const StoryTalk& talk) {
    if (talk.SayOnce(DuneFlag::NoorTalked, NoorTellsOfCistern)) return talk.Set(DuneFlag::HeardOfCistern);
    talk.SayInTurn(NoorTellsTheWay);
}

// Whoever has found her scout, dead or alive, gets the chapel key.
void TalkOfDalia(const StoryTalk& talk) {
    if (talk.IsAtFault()) {
        if (!talk.Apologizes()) return talk.Say(DaliaIsAngry);
        talk.Forgive();
        // Her words depend on what the player knows. If none of these flags is set, she forgives
        // without a word.
        if (talk.Has(DuneFlag::FaridDied | DuneFlag::FaridRefusedOnce)) talk.Say(DaliaDescribesFarid);
        else if (talk.Has(DuneFlag::HeardOfFarid)) talk.Say(DaliaForgives);
    } else if (talk.Has(DuneFlag::DaliaGaveKey)) {
        talk.Say(DaliaIsGrateful);
    } else if (talk.Has(DuneFlag::FaridDied | DuneFlag::FaridAgrees)) {
        talk.SayOnce(DuneFlag::DaliaGaveKey,
                     talk.Has(DuneFlag::FaridDied) ? DaliaHearsThatFaridDied : DaliaHearsThatFaridLives);
        talk.Give(ItemIndex::ChapelKey, 1);
    } else if (!talk.SayOnce(DuneFlag::MetDalia, DaliaMissesFarid)) {
        talk.SayInTurn(DaliaDescribesFarid);
    }
}

// She doesn't want to be found. Threatened, she runs to the locked door and lets herself out.
bool TalkOfYusra(const StoryTalk& talk) {
    if (!talk.IsAtFault()) {
        // The first greeting gets a warning, the second makes her an enemy.
        if (!talk.SayOnce(DuneFlag::MetYusra, YusraSendsAway)) MakeHostile(talk.speaker, talk.listener);
        return true;
    }
    if (talk.Has(DuneFlag::YusraHides)) {
        MakeHostile(talk.speaker, talk.listener);
        return false;
    }
    talk.Say(YusraRunsAway);
    const Entity* door = World().FindByLabel("order_door");
    // She runs only while the door is still locked without a key. She heads for the door's target,
    // where WalkToGoal takes over. If the door is in any other state, she fights instead.
    if (door && door->interaction.lockCode == Interaction::LockedWithoutKey) {
        talk.speaker.walk.target = World().FindByLabel(door->labels.target);
        StartRole(talk.speaker, MoveRole::StoryWalk);
        HideWeapons(talk.speaker);
    } else if (door) {
        MakeHostile(talk.speaker, talk.listener);
    }
    return false;
}

void TalkOfSim(const StoryTalk& talk) {
    constexpr int32_t hasWarned = 0x8; // of her own flags
    // Kept on Sim herself and not among the story flags, so the warning belongs to this one
    // character.
    if (talk.speaker.storyFlags & hasWarned) return talk.Say(SimReadsTracks);
    talk.speaker.storyFlags |= hasWarned;
    talk.Say(SimExplainsMines);
}

// The flags are common to all diggers: if one has warned of the sand, the next one tells of the
// temple.
void TalkOfDigger(const StoryTalk& talk) {
    if (talk.IsAtFault()) {
        talk.Say(DiggerIsAngry);
        return RunToShelter(talk.speaker, talk.listener, Kinds::LoneShelter);
    }
    if (!talk.SayOnce(DuneFlag::HeardOfSand, DiggerWarnsOfSand) &&
        !talk.SayOnce(DuneFlag::HeardOfTemple, DiggerTellsOfTemple))
        talk.Say(DiggerSpeaksOfWork);
}

// A greeting and an offence alike.
bool AnswersInAnyCase(int32_t person) {
    return person == Person::Dalia || person == Person::Yusra || IsDigger(person);
}

bool TalkInAnyCase(const StoryTalk& talk) {
    if (talk.speaker.person == Person::Yusra) return TalkOfYusra(talk);
    if (talk.speaker.person == Person::Dalia) TalkOfDalia(talk);
    else TalkOfDigger(talk);
    return true;
}

} // namespace

DuneChapter::DuneChapter()
    : ChapterWithGuide({.chapter = Number,
                        .met = DuneFlag::MetGuide,
                        .made = DuneFlag::GuideMadeOffer,
                        .paid = DuneFlag::PaidGuide,
                        .introduction = MerrowComesToDesert,
                        .question = Question::GuideInDune}) {}

bool DuneChapter::Greet(Character& speaker, Character& listener) {
    if (ChapterWithGuide::Greet(speaker, listener)) return true;
    if (!listener.isPlayer) return false;
    StoryTalk talk(speaker);
    if (AnswersInAnyCase(speaker.person)) return TalkInAnyCase(talk);
    switch (speaker.person) {
    case Person::Noor: TalkOfNoor(talk); return true;
    case Person::Bez: TalkOfBez(talk); return true;
    case Person::Sim: TalkOfSim(talk); return true;
    case Person::Tarek: talk.SayInTurn(TarekSellsMelons); return true;
    case Person::Samir: talk.SayInTurn(SamirSellsBread); return true;
    case Person::Hadi: talk.SayInTurn(HadiSellsPots); return true;
    case Person::Imra: talk.SayInTurn(ImraTellsOfBales); return true;
    default: return false;
    }
}

bool DuneChapter::FaceOffender(Character& speaker, Character& listener) {
    if (ChapterWithGuide::FaceOffender(speaker, listener)) return true;
    if (!listener.isPlayer) return false;
    StoryTalk talk(speaker);
    if (AnswersInAnyCase(speaker.person)) return TalkInAnyCase(talk);
    int32_t person = speaker.person;
    if (person == Person::Sim) {
        talk.AnswerOffence(SimReadsTracks, SimThreatens);
        return true;
    }
    if (person != Person::Noor && person != Person::Bez) return false;
    if (person == Person::Noor) talk.AnswerOffence(NoorTellsTheWay, NoorRefusesWater);
    else talk.AnswerOffence(BezSpeaksOfDesert, BezIsAngry);
    return true;
}

bool DuneChapter::Meet(Character& character, Character& other, Relation& relation) {
    if (ChapterWithGuide::Meet(character, other, relation)) return true;
    int32_t person = character.person;
    // Towards anyone but the player only Sim is settled here; the rest is left to the caller.
    if (!other.isPlayer) return person == Person::Sim;
    StoryTalk talk(character);
    // Taken once, before anybody is calmed, so that the lines below still go by the mood in which
    // the two met.
    bool isHostile = relation.state == RelationState::Hostile;
    if (person == Person::Kesh) talk.Set(DuneFlag::MetRaiderLeader);
    if (person == Person::Farid && isHostile) ShowWeapons(character);
    if (IsDigger(person) && Player()->Record().carried.holsteredWeapon) character.voice.isSilent = false;
    bool neverFights = person == Person::Sim || person == Person::Yusra || IsDigger(person);
    if (neverFights && isHostile) talk.CalmDown();
    if (person == Person::Dalia || person == Person::Noor || person == Person::Bez) talk.CalmDownIfUnarmed();
    if (person == Person::Yusra && isHostile) relation.flags |= RelationFlag::Confronted;
    // Yusra is the exception among those who don't fight: once she hides, a meeting that isn't
    // hostile is left to the caller.
    return neverFights && (person != Person::Yusra || isHostile || !talk.Has(DuneFlag::YusraHides));
}
