/*
 * Lets moments of the story happen a little later or in small steps. Each timer schedules its own
 * Think when it is made; ShotWatcher goes on looking, while the others free themselves when done,
 * whether or not they found their character. Characters are looked up only when the time has come,
 * since they may be gone by then. DelayedGoal and CalmingTimer act on ownerEntity, which has to be
 * set before Think runs.
 */
#include "story/StoryTimers.h"

#include "characters/quarrels/CharacterQuarrels.h"
#include "entities/Character.h"
#include "entities/CharacterNames.h"
#include "entities/GameState.h"
#include "entities/Kinds.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "entities/SavedFields.h"
#include "entities/StoryFlags.h"
#include "entities/Storyteller.h"
#include "story/StoryVoices.h"
#include "world/EntitySearch.h"
#include "world/EntityWorld.h"
#include "world/Hint.h"
#include "world/physics/Pose.h"
#include "world/speech/VoiceLineBank.h"

// --- ShotWatcher

ShotWatcher::ShotWatcher(const MapKeys& keys) : FloorPoint(Kind, keys) {
    ScheduleThink<&ShotWatcher::Think>(0.1f);
}

void ShotWatcher::Think() {
    constexpr int32_t inFront = FjordFlag::BeyondSilentLine, isOver = FjordFlag::PrisonersJoined;
    ScheduleThink<&ShotWatcher::Think>(0.1f);
    PlayerCharacter& player = *Player();
    const PlayerRecord& record = player.Record();
    // The window is a little longer than the 0.1 seconds between two looks, so a shot right after
    // the last look isn't missed.
    bool hasFired = record.lastShotNoisy || record.lastNoisyShotTime > Level().levelTime - 0.11f;
    // The masked value equals inFront only when the first flag is set and the second is not.
    if (!hasFired || (player.storyFlags & (inFront | isOver)) != inFront) return;
    if (!Story().FindCharacter(Person::Brisk) && !Story().FindCharacter(Person::Jute)) return;
    Story().SetStoryFlag(FjordFlag::GuardsHeardShot);
    Hint::LabelUsed(labels.target); // nobody is asked for silence any more
    // Takes the place of the next look set above, so the same shot doesn't rouse the guards again
    // and again.
    ScheduleThink<&ShotWatcher::Think>(15);
    for (Entity* each : EntitiesWithLabel(labels.target))
        if (Character* guard = each->AsActor(); guard && guard->IsAlive()) Rouse(*guard, player);
}

// He leaves his post and comes to where the shot fell.
void ShotWatcher::Rouse(Character& guard, Character& player) {
    guard.post = nullptr;
    JoinFight(guard, player);
    guard.SayAlertLine(&player);
}

void ShotWatcher::ListSaved(SavedFields& saved) {
    saved.Record(Kinds::ShotWatcher, thinkDueTime);
}

// --- LastWords

LastWords::LastWords() {
    kindId = Kind;
    ScheduleThink<&LastWords::Think>(1.5f);
}

void LastWords::Think() {
    if (Character* speaker = Story().FindCharacter(Person::Hagen))
        VoiceLines().Say(*speaker, Player(), Saying::HagenIsFree);
    World().Free(*this);
}

// --- JournalSign

JournalSign::JournalSign() {
    constexpr int32_t brightest = 255;
    kindId = Kind;
    Level().journalSignBrightness = brightest;
    ScheduleThink<&JournalSign::Think>(0.1f);
}

void JournalSign::Think() {
    constexpr int32_t fadingSteps = 15, fadePerStep = 17;
    int32_t& brightness = Level().journalSignBrightness;
    if (brightness == 0 || thinksLeft == 0) {
        brightness = 0;
        return World().Free(*this);
    }
    // From 15 thinks left the sign fades by 17 a step: 15 gives 255, 14 gives 238, 1 gives 17, and
    // at 0 it goes.
    if (thinksLeft <= fadingSteps) brightness = thinksLeft * fadePerStep;
    --thinksLeft;
    ScheduleThink<&JournalSign::Think>(0.1f);
}

// --- PilotRise

PilotRise::PilotRise() {
    kindId = Kind;
    ScheduleThink<&PilotRise::Think>(0.5f);
}

void PilotRise::Think() {
    constexpr float gettingUp = 2.5f;
    if (Character* character = Story().FindCharacter(Person::Ansel)) {
        SetCrouched(*character, false);
        RestartRole(*character, MoveRole::StandUp);
        character->voice.spokeUntil = Level().levelTime;
        character->walk.target = World().FindByLabel("goal_a");
        // He doesn't walk before he is up: at level time 40 he waits until 42.5.
        character->travel.pathWaitUntil = Level().levelTime + gettingUp;
    }
    World().Free(*this);
}

// --- DelayedGoal

DelayedGoal::DelayedGoal() {
    kindId = Kind;
    ScheduleThink<&DelayedGoal::Think>(0.7f);
}

void DelayedGoal::Think() {
    Character* walker = ToCharacter(ownerEntity);
    // With either of them missing, nothing changes.
    if (Entity* goal = World().FindByLabel("goal_b"); goal && walker) {
        walker->walk.target = goal;
        goal->stateFlags |= StateFlag::KeepsWalkers;
    }
    World().Free(*this);
}

// --- CalmingTimer

CalmingTimer::CalmingTimer() {
    kindId = Kind;
    ScheduleThink<&CalmingTimer::Think>(4);
}

void CalmingTimer::Think() {
    // Four seconds after the timer is made, the count starts over from 0.
    if (Character* player = ToCharacter(ownerEntity)) player->dialogue.warnings = 0;
    World().Free(*this);
}
