#include "objects/brushes/SmallBrushes.h"

#include "assets/ModelCache.h"
#include "entities/EntityWorld.h"
#include "entities/GameState.h"
#include "entities/SavedFields.h"
#include "entities/SpawnKeys.h"
#include "foundation/GameMath.h"
#include "game/MapDescriptor.h"
#include "objects/story/StoryScripts.h"
#include "render/effects/EffectsManager.h"
#include "world/collision/CollisionWorld.h"
#include "world/map/MapVisibility.h"

#include <algorithm>

// --- 26

BrushEntity26::BrushEntity26(const PairListMap& keys, SpawnKeyScratch& scratch) : Entity(keys, scratch) {
    kindId = 26;
    collisionKind = CollisionKind::Brush;
    worldFlags |= WorldFlag::Hidden;
    ScheduleThink(ThinkId::BrushEntity26Think, 0.16666667f);
    Models().SetEntityInlineModel(*this, modelName);
}

void BrushEntity26::Think() {
    auxInt = auxInt <= 0 ? 400 : std::min(auxInt, 1000);
    Vector3 extent, start;
    for (int axis = 0; axis < 3; ++axis) {
        const int32_t length = static_cast<int32_t>(boundsMax[axis] - boundsMin[axis]) - 2;
        extent[axis] = static_cast<float>(length);
        start[axis] = boundsMin[axis] + static_cast<float>(length >> 1);
    }
    Effects().HandleEvent(
        {.kind = EffectKind::Rain, .position = start, .extent = extent, .count = static_cast<float>(auxInt)});
}

void BrushEntity26::ListSaved(SavedFields& saved) {
    saved.Record(26, auxInt);
}

// --- 27

TriggerBrush27::TriggerBrush27(const PairListMap& keys, SpawnKeyScratch& scratch) : Entity(keys, scratch) {
    kindId = 27;
    collisionKind = CollisionKind::Trigger;
    touchHandler = TouchId::TriggerBrush27Touch;
    worldFlags |= WorldFlag::Hidden;
    Models().SetEntityInlineModel(*this, modelName);
}

void TriggerBrush27::Touch(Entity* other) {
    constexpr int32_t wasHere = 0x10000000;
    if (other->isPlayer && !(other->storyFlags & wasHere)) Story().SetStoryFlag(*other, wasHere);
}

// --- 28

UseRelay28::UseRelay28(const PairListMap& keys, SpawnKeyScratch& scratch) : Entity(keys, scratch) {
    kindId = Kind;
    useHandler = UseId::UseRelay28Use;
    count = 0; // shut
}

void UseRelay28::Use(Entity*, Entity*) {
    count ^= 1;
    Collision().Visibility().SetPortalOpen(style, count != 0);
}

void UseRelay28::ListSaved(SavedFields& saved) {
    saved.Record(Kind, count);
}

void UseRelay28::Load(const SaveRecordGroup& group) {
    Entity::Load(group);
    Collision().Visibility().SetPortalOpen(style, count != 0); // open doors open it after this
}

// --- 32

namespace {

namespace SwitchedWallOption {
constexpr int32_t Switchable = 1;
constexpr int32_t AgainAndAgain = 2;
constexpr int32_t StartsSolid = 4;
constexpr int32_t LetsShotsThrough = 32;
} // namespace SwitchedWallOption

} // namespace

BrushEntity32::BrushEntity32(const PairListMap& keys, SpawnKeyScratch& scratch) : Entity(keys, scratch) {
    using namespace SwitchedWallOption;
    kindId = 32;
    moveKind = MoveKind::Push;
    collisionKind = CollisionKind::Brush;
    if (spawnOptions & LetsShotsThrough) renderFlags |= RenderFlag::LetsShotsThrough;
    Models().SetEntityInlineModel(*this, modelName);
    if (spawnOptions & (Switchable | AgainAndAgain | StartsSolid)) {
        useHandler = UseId::BrushEntity32Use;
        if (spawnOptions & StartsSolid) {
            spawnOptions |= AgainAndAgain;
        } else {
            collisionKind = CollisionKind::None;
            worldFlags |= WorldFlag::Hidden;
        }
    }
    Collision().LinkEntity(*this);
}

void BrushEntity32::Use(Entity*, Entity*) {
    worldFlags ^= WorldFlag::Hidden;
    if (collisionKind == CollisionKind::None) {
        collisionKind = CollisionKind::Brush;
        World().KillBoxOccupants(*this);
    } else {
        collisionKind = CollisionKind::None;
    }
    Collision().LinkEntity(*this);
    if (!(spawnOptions & SwitchedWallOption::AgainAndAgain)) useHandler = UseId::None;
}

void BrushEntity32::ListSaved(SavedFields& saved) {
    saved.Record(32, collisionKind, worldFlags, useHandler);
}

// --- 31

BrushEntity31::BrushEntity31(const PairListMap& keys, SpawnKeyScratch& scratch) : Entity(keys, scratch) {
    constexpr int32_t runsAtOnce = 1;
    kindId = 31;
    if (waitTime == 0) waitTime = 1;
    useHandler = UseId::BrushEntity31Use;
    SetThink(ThinkId::BrushEntity31Think);
    if (randomExtra >= waitTime) randomExtra = waitTime - StepSeconds;
    if (spawnOptions & runsAtOnce) {
        thinkDueTime = Level().levelTime + 1 + scratch.argumentValue + delay + NextInterval();
        firedBy = this;
    }
    worldFlags = WorldFlag::Hidden;
}

float BrushEntity31::NextInterval() const {
    return waitTime + Random().RandomSigned() * randomExtra;
}

void BrushEntity31::Think() {
    thinkDueTime = Level().levelTime; // it runs: a target that uses it again stops it
    World().UseTargets(*this, firedBy);
    if (thinkDueTime != 0) thinkDueTime = Level().levelTime + NextInterval();
}

void BrushEntity31::Use(Entity*, Entity* activator) {
    firedBy = activator;
    if (thinkDueTime != 0) thinkDueTime = 0;
    else if (delay == 0) Think();
    else thinkDueTime = Level().levelTime + delay;
}

void BrushEntity31::ListSaved(SavedFields& saved) {
    saved.Record(31, firedBy, thinkDueTime);
}

// --- 30

namespace {

namespace RotationOption {
constexpr int32_t RunsAtOnce = 1;
constexpr int32_t Reverse = 2;
constexpr int32_t RollAxis = 4;
constexpr int32_t PitchAxis = 8;
constexpr int32_t ByTouchToo = 0x10;
constexpr int32_t Stops = 0x20;
} // namespace RotationOption

void StepBack(Entity& entity) {
    if (!entity.IsActor()) return;
    if (int32_t move = entity.actorState.roleMoves[MoveRole::GoalWalkBack]; move != 0) entity.SetMove(move);
}

} // namespace

RotatingBrush30::RotatingBrush30(const PairListMap& keys, SpawnKeyScratch& scratch) : Entity(keys, scratch) {
    kindId = 30;
    collisionKind = CollisionKind::Brush;
    moveKind = (spawnOptions & RotationOption::Stops) ? MoveKind::Stop : MoveKind::Push;
    moveDirection = {0, 1, 0};
    if (spawnOptions & RotationOption::PitchAxis) moveDirection = {1, 0, 0};
    if (spawnOptions & RotationOption::RollAxis) moveDirection = {0, 0, 1};
    if (spawnOptions & RotationOption::Reverse) moveDirection = -moveDirection;
    if (moveSpeed == 0) moveSpeed = 100;
    useHandler = UseId::RotatingBrush30Use;
    blockedHandler = BlockedId::RotatingBrush30Blocked;
    if (spawnOptions & RotationOption::RunsAtOnce) Use(nullptr, nullptr);
    Models().SetEntityInlineModel(*this, modelName);
}

void RotatingBrush30::Use(Entity*, Entity*) {
    if (Identical(angularVelocity, ZeroVector)) {
        angularVelocity = moveDirection * moveSpeed;
        if (spawnOptions & RotationOption::ByTouchToo) touchHandler = TouchId::RotatingBrush30Touch;
    } else {
        angularVelocity = ZeroVector;
        touchHandler = TouchId::None;
    }
}

void RotatingBrush30::Touch(Entity* other) {
    if (!Identical(angularVelocity, ZeroVector)) StepBack(*other);
}

void RotatingBrush30::Blocked(Entity* other) {
    StepBack(*other);
}

void RotatingBrush30::ListSaved(SavedFields& saved) {
    saved.Record(30, touchHandler, angularVelocity);
}
