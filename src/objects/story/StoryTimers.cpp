/*
 * Entities that wait for a moment and then change something in the story, the player or the HUD.
 * Each constructor schedules the first think, and the think either schedules the next or frees the
 * entity. StoryWatcher160 goes on without end, 251 and 276 count steps before they go, and 274,
 * 275 and 287 act once.
 */
#include "objects/story/StoryTimers.h"

#include "assets/ModelCache.h"
#include "characters/decisions/Pose.h"
#include "combat/weapons/WeaponSystem.h"
#include "entities/EntityWorld.h"
#include "entities/GameState.h"
#include "entities/SavedFields.h"
#include "game/MapDescriptor.h"
#include "objects/story/StoryScripts.h"
#include "world/collision/CollisionWorld.h"

#include <fmt/format.h>

// --- 160

StoryWatcher160::StoryWatcher160(const PairListMap& keys, SpawnKeyScratch& scratch) : FloorPoint(160, keys, scratch) {
    ScheduleThink(ThinkId::StoryWatcher160Think, 0.1f);
}

void StoryWatcher160::Think() {
    constexpr int32_t inFront = 0x10, isOver = 0x2000, heard = 0x20;
    constexpr float noiseLasts = 2; // from the shot on
    // Scheduled before the tests, so that every early return below keeps the watch going.
    ScheduleThink(ThinkId::StoryWatcher160Think, 0.1f);
    Entity& player = *Player();
    // The noise time lies 2 seconds after the shot, so this holds for 0.11 seconds, a little
    // longer than one think. A shot at 50.0 gives 52.0: at 50.1 that exceeds 51.99, at 50.2 it is
    // below 52.09.
    bool hasFired = player.shotNoiseFlag == static_cast<int32_t>(ShotNoise::Shot) &&
                    player.shotNoiseTime > Level().levelTime + noiseLasts - 0.11f;
    // Needs the first flag set and the second clear: 0x10 passes, 0x2010 doesn't.
    if (!hasFired || (player.storyFlags & (inFront | isOver)) != inFront) return;
    if (!Story().FindCharacter(87) && !Story().FindCharacter(88)) return;
    Story().SetStoryFlag(player, heard);
    // Replaces the 0.1 seconds from above, so a burst of shots counts once in 15 seconds.
    ScheduleThink(ThinkId::StoryWatcher160Think, 15);
}

void StoryWatcher160::ListSaved(SavedFields& saved) {
    saved.Record(160, thinkDueTime);
}

// --- 251

EntityKind251::EntityKind251() {
    constexpr int32_t brightest = 255;
    kindId = 251;
    countdown = 315;
    Level().levelCounterA = brightest;
    ScheduleThink(ThinkId::EntityKind251Think, 0.1f);
}

void EntityKind251::Think() {
    constexpr int32_t fadingSteps = 15, fadePerStep = 17;
    int32_t& brightness = Level().levelCounterA;
    // The brightness is shared through the level, so whoever sets it to 0 ends this early.
    if (brightness == 0 || countdown == 0) {
        brightness = 0;
        return World().Free(*this);
    }
    // Of the 315 steps, 300 stay at full brightness, which is 30 seconds. The fade starts without
    // a jump, as 15 * 17 = 255, then goes on with 238, 221 and so on.
    if (countdown <= fadingSteps) brightness = countdown * fadePerStep;
    --countdown;
    ScheduleThink(ThinkId::EntityKind251Think, 0.1f);
}

// --- 274, 275

RuntimeEntity274::RuntimeEntity274() {
    kindId = 274;
    ScheduleThink(ThinkId::RuntimeEntity274Think, 0.5f);
}

void RuntimeEntity274::Think() {
    constexpr int32_t guide = 23;
    constexpr float gettingUp = 2.5f;
    if (Entity* character = Story().FindCharacter(guide)) {
        SetStance(*character, false);
        RestartRole(*character, MoveRole::StandUp);
        character->speechEndTime = Level().levelTime;
        character->walkTarget = World().FindNextByLabel(2, "goal_a");
        // Holds the character back from its new goal while it gets up.
        character->actorState.pathWaitUntil = Level().levelTime + gettingUp;
    }
    World().Free(*this);
}

RuntimeEntity275::RuntimeEntity275() {
    kindId = 275;
    ScheduleThink(ThinkId::RuntimeEntity275Think, 0.7f);
}

void RuntimeEntity275::Think() {
    // The constructor sets no owner, so the creator must do so within the 0.7 seconds. Without
    // owner or goal nothing changes.
    if (Entity* goal = World().FindNextByLabel(2, "goal_b"); goal && ownerEntity) {
        ownerEntity->walkTarget = goal;
        goal->actorState.flags |= ActorFlag::KeptGoal;
    }
    World().Free(*this);
}

// --- 276

RuntimeEntity276::RuntimeEntity276() {
    constexpr int32_t parts = 5;
    kindId = 276;
    worldFlags |= WorldFlag::OwnSurface;
    boundsMin = {-600, -200, -260};
    boundsMax = {600, 200, 260};
    eulerAngles = {0, 270, 0};
    position = {-2352, -896, 27};
    AllocModelSlots();
    drawKind = DrawKind::AnimatedSlots;
    // The slot count is itself the index, so it ends at 5; the file names count from 1.
    for (; modelSlotCount < parts; ++modelSlotCount) {
        ModelSlot& part = (*modelSlots)[modelSlotCount];
        std::string name = fmt::format("models/story/scene276_{}.trx", modelSlotCount + 1);
        part.modelIndex = Models().GetModelIndexAndEntry(name, part.model);
        ModelCache::SetEntityBoundsFromModel(*this, part.model.get(), modelSlotCount == 0);
    }
    renderFlags |= RenderFlag::KeepLit;
    Collision().LinkEntity(*this);
    ScheduleThink(ThinkId::RuntimeEntity276Think, 2);
}

void RuntimeEntity276::Think() {
    constexpr int32_t lastFrame = 110;
    // After 2 seconds on frame 0 come 111 steps, so the scene goes about 13.1 seconds after its
    // creation.
    if (frame > lastFrame) return World().Free(*this);
    ++frame;
    ScheduleThink(ThinkId::RuntimeEntity276Think, 0.1f);
}

// --- 287

RuntimeEntity287::RuntimeEntity287() {
    ScheduleThink(ThinkId::RuntimeEntity287Think, 4);
}

void RuntimeEntity287::Think() {
    if (ownerEntity) ownerEntity->warningLevel = 0;
    World().Free(*this);
}
