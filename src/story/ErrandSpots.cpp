/*
 * Plays two scenes that begin when an expected visitor comes near a spot on the floor. Expect
 * marks the spot and sends the visitor, the derived classes then schedule Think, and Think
 * schedules itself again while it has something to wait for. The step says how far the scene has
 * come and only moves forward, so a repeated think doesn't replay a line. It is saved together
 * with the pending think, so a scene can go on from the middle.
 */
#include "story/ErrandSpots.h"

#include "characters/quarrels/CharacterQuarrels.h"
#include "characters/quarrels/Fighting.h"
#include "entities/Character.h"
#include "entities/CharacterNames.h"
#include "entities/GameState.h"
#include "entities/SavedFields.h"
#include "entities/Storyteller.h"
#include "story/Encounters.h"
#include "story/StoryTalk.h"
#include "story/StoryVoices.h"
#include "world/EntityWorld.h"
#include "world/physics/Pose.h"
#include "world/speech/VoiceLineBank.h"

ErrandSpot::ErrandSpot(int32_t kind, const MapKeys& keys) : FloorPoint(kind, keys) {}

void ErrandSpot::Expect(Character& visitor) {
    stateFlags |= StateFlag::DrawsRunners | StateFlag::KeepsWalkers; // also for somebody who stands close by
    visitor.walk.target = this;
    visitor.dialogue.isOpen = false;
}

void ErrandSpot::ListSaved(SavedFields& saved) {
    saved.Record(kindId, step, stateFlags, think, thinkDueTime);
}

// --- The bell spot

void BellSpot::Expect(Character& visitor) {
    ErrandSpot::Expect(visitor);
    ScheduleThink<&BellSpot::Think>(2);
}

// Looks every 0.1 seconds whether Aldous is within 128, then sends Maud to the spot and two
// seconds later Odo after her. A return without a new schedule ends the scene, as when Aldous or
// Maud can't be found.
void BellSpot::Think() {
    constexpr float beginningDistance = 128;
    enum Step { Waiting, Speaking, FirstComes, AllCome };
    Character* speaker = Story().FindCharacter(Person::Aldous);
    if (!speaker || step == AllCome) return;
    if (step == Waiting) {
        step = Speaking;
        StoryTalk(*speaker).Say(Saying::AldousThanks);
    }
    if (Distance(speaker->position, position) >= beginningDistance) return ScheduleThink<&BellSpot::Think>(0.1f);

    Character* first = Story().FindCharacter(Person::Maud);
    Character* second = Story().FindCharacter(Person::Odo);
    if (step == Speaking) {
        StartRole(*speaker, MoveRole::StoryWalk);
        speaker->dialogue.isOpen = false;
        if (!first) return;
        SendHere(*first, *this);
        step = FirstComes;
        ScheduleThink<&BellSpot::Think>(2);
    } else if (second) {
        // Maud may be gone after those two seconds; then Odo runs to Aldous instead.
        SendHere(*second, first ? *first : *speaker);
        step = AllCome;
    }
}

void BellSpot::SendHere(Character& character, Entity& target) const {
    character.walk.target = &target;
    character.dialogue.isOpen = false;
    character.dialogue.partner = nullptr;
    StartRole(character, MoveRole::Run);
}

// --- The foreman's spot

void ForemanSpot::Expect(Character& visitor) {
    ErrandSpot::Expect(visitor);
    World().UseTargets(*this, &visitor);
    ScheduleThink<&ForemanSpot::Think>(0.1f);
}

// Whatever they are about, they let it be. False when none is left.
static bool SetHelpersOn(Character& victim) {
    SendHelpersAgainst(victim);
    bool isAttacked = false;
    for (int32_t person : {Person::Hagen, Person::Ruul}) {
        Character* helper = Story().FindCharacter(person);
        if (!helper) continue;
        isAttacked = true;
        // The foreman's thinks call this every second, so a helper who is already after the victim
        // isn't started afresh each time.
        if (helper->enemy != &victim) StartChase(*helper, victim);
    }
    return isAttacked;
}

// When none of his helpers is left, or none dares, he goes for the player himself.
void ForemanSpot::Think() {
    constexpr float beginningDistance = 256;
    constexpr int32_t patience = 12; // seconds
    enum Step { Coming, Surrounded, SeesIt };
    Character* victim = Story().FindCharacter(Person::Brandt);
    if (!victim) return;
    if (step == Coming) {
        if (Distance(victim->position, position) >= beginningDistance) return ScheduleThink<&ForemanSpot::Think>(0.1f);
        step = Surrounded;
        StartRole(*victim, MoveRole::StoryCrouch);
        victim->dialogue.isOpen = false;
    }
    const bool isAttacked = SetHelpersOn(*victim);
    if (step != Surrounded) {
        // Counts thinks, which now come a second apart. The one that moves to SeesIt isn't
        // counted; twelve later the count is 12, 12 < 12 fails, and he turns on the player.
        ++secondsEndured;
    } else if (!VoiceLineBank::IsSpeaking(*victim)) {
        step = SeesIt;
        if (isAttacked) StoryTalk(*victim).Say(Saying::BrandtIsBetrayed);
    }
    // With no helper to be found he turns at once, whatever the count.
    if (isAttacked && secondsEndured < patience) return ScheduleThink<&ForemanSpot::Think>(1);
    victim->walk.target = nullptr;
    MakeHostile(*victim, *Player());
    StartChase(*victim, *Player());
}

void ForemanSpot::ListSaved(SavedFields& saved) {
    // Repeats the base's fields, because it doesn't call the base's version: a field added there
    // has to be added here too.
    saved.Record(Kind, step, stateFlags, think, thinkDueTime, secondsEndured);
}
