#include "objects/brushes/SmallBrushes.h"

#include "combat/damage/DamageSystem.h"
#include "entities/Character.h"
#include "entities/EffectEvent.h"
#include "entities/GameState.h"
#include "entities/Kinds.h"
#include "entities/MapDescriptor.h"
#include "entities/MapKeys.h"
#include "entities/SavedFields.h"
#include "entities/StoryFlags.h"
#include "entities/Storyteller.h"
#include "foundation/GameMath.h"
#include "world/collision/CollisionWorld.h"
#include "world/collision/MapVisibility.h"
#include "world/EntityModels.h"
#include "world/EntityWorld.h"

#include <algorithm>

// --- RainVolume

RainVolume::RainVolume(const MapKeys& keys) : Entity(keys) {
    kindId = Kind;
    collisionKind = CollisionKind::Brush;
    worldFlags |= WorldFlag::Hidden;
    ScheduleThink<&RainVolume::Think>(1.0f / 6);
    SetBrushModel(*this, modelName);
}

void RainVolume::Think() {
    effectSize = effectSize <= 0 ? 400 : std::min(effectSize, 1000);
    Vector3 extent, start;
    for (int axis = 0; axis < 3; ++axis) {
        const int32_t length = static_cast<int32_t>(boundsMax[axis] - boundsMin[axis]) - 2;
        extent[axis] = static_cast<float>(length);
        start[axis] = boundsMin[axis] + static_cast<float>(length >> 1);
    }
    ShowEffect(
        {.kind = EffectKind::Rain, .position = start, .extent = extent, .count = static_cast<float>(effectSize)});
}

void RainVolume::ListSaved(SavedFields& saved) {
    saved.Record(Kinds::RainVolume, effectSize);
}

// --- VisitVolume

VisitVolume::VisitVolume(const MapKeys& keys) : Entity(keys) {
    kindId = Kind;
    collisionKind = CollisionKind::Trigger;
    answersTouch = true;
    worldFlags |= WorldFlag::Hidden;
    SetBrushModel(*this, modelName);
}

void VisitVolume::Touch(Entity* other, const Contact&) {
    constexpr int32_t wasHere = Chapter1Flag::FoundLanding;
    Character* player = other->AsPlayer();
    if (player && !(player->storyFlags & wasHere)) Story().SetStoryFlag(*player, wasHere);
}

// --- PortalSwitch

PortalSwitch::PortalSwitch(const MapKeys& keys) : Entity(keys) {
    kindId = Kind;
    answersUse = true;
    count = 0; // shut
}

void PortalSwitch::Use(Entity*, Entity*) {
    count ^= 1;
    Collision().Visibility().SetPortalOpen(style, count != 0);
}

void PortalSwitch::ListSaved(SavedFields& saved) {
    saved.Record(Kind, count);
}

void PortalSwitch::Load(const SaveRecordGroup& group) {
    Entity::Load(group);
    Collision().Visibility().SetPortalOpen(style, count != 0); // open doors open it after this
}

// --- SwitchableWall

SwitchableWall::SwitchableWall(const MapKeys& keys) : Entity(keys) {
    using namespace SwitchedWallOption;
    kindId = Kind;
    moveKind = MoveKind::Push;
    collisionKind = CollisionKind::Brush;
    if (spawnOptions & LetsShotsThrough) renderFlags |= RenderFlag::LetsShotsThrough;
    SetBrushModel(*this, modelName);
    if (spawnOptions & (Switchable | AgainAndAgain | StartsSolid)) {
        answersUse = true;
        if (spawnOptions & StartsSolid) {
            spawnOptions |= AgainAndAgain;
        } else {
            collisionKind = CollisionKind::None;
            worldFlags |= WorldFlag::Hidden;
        }
    }
    Collision().LinkEntity(*this);
}

void SwitchableWall::Use(Entity*, Entity*) {
    worldFlags ^= WorldFlag::Hidden;
    if (collisionKind == CollisionKind::None) {
        collisionKind = CollisionKind::Brush;
        Damage().KillBoxOccupants(*this);
    } else {
        collisionKind = CollisionKind::None;
    }
    Collision().LinkEntity(*this);
    if (!(spawnOptions & SwitchedWallOption::AgainAndAgain)) answersUse = false;
}

void SwitchableWall::ListSaved(SavedFields& saved) {
    saved.Record(Kinds::SwitchableWall, collisionKind, worldFlags, answersUse);
}

// --- RepeatingTimer

RepeatingTimer::RepeatingTimer(const MapKeys& keys) : Entity(keys) {
    kindId = Kind;
    if (waitTime == 0) waitTime = 1;
    answersUse = true;
    SetThink<&RepeatingTimer::Think>();
    randomExtra = keys.Float("random");
    if (randomExtra >= waitTime) randomExtra = waitTime - StepSeconds;
    if (spawnOptions & TimerOption::RunsAtOnce) {
        thinkDueTime = Level().levelTime + 1 + keys.Float("pause") + delay + NextInterval();
        firedBy = this;
    }
    worldFlags = WorldFlag::Hidden;
}

float RepeatingTimer::NextInterval() const {
    return waitTime + Random().RandomSigned() * randomExtra;
}

void RepeatingTimer::Think() {
    thinkDueTime = Level().levelTime; // it runs: a target that uses it again stops it
    World().UseTargets(*this, firedBy);
    if (thinkDueTime != 0) thinkDueTime = Level().levelTime + NextInterval();
}

void RepeatingTimer::Use(Entity*, Entity* activator) {
    firedBy = activator;
    if (thinkDueTime != 0) thinkDueTime = 0;
    else if (delay == 0) Think();
    else thinkDueTime = Level().levelTime + delay;
}

void RepeatingTimer::ListSaved(SavedFields& saved) {
    saved.Record(Kinds::RepeatingTimer, firedBy, thinkDueTime);
}

// --- RotatingBrush

namespace {

void StepBack(Entity& entity) {
    Character* actor = entity.AsActor();
    if (!actor) return;
    if (int32_t move = actor->roleMoves[MoveRole::GoalWalkBack]; move != 0) actor->SetMove(move);
}

} // namespace

RotatingBrush::RotatingBrush(const MapKeys& keys) : Entity(keys) {
    kindId = Kind;
    collisionKind = CollisionKind::Brush;
    moveKind = (spawnOptions & RotationOption::Stops) ? MoveKind::Stop : MoveKind::Push;
    moveDirection = {0, 1, 0};
    if (spawnOptions & RotationOption::PitchAxis) moveDirection = {1, 0, 0};
    if (spawnOptions & RotationOption::RollAxis) moveDirection = {0, 0, 1};
    if (spawnOptions & RotationOption::Reverse) moveDirection = -moveDirection;
    if (moveSpeed == 0) moveSpeed = 100;
    answersUse = true;
    if (spawnOptions & RotationOption::RunsAtOnce) Use(nullptr, nullptr);
    SetBrushModel(*this, modelName);
}

void RotatingBrush::Use(Entity*, Entity*) {
    if (Identical(angularVelocity, ZeroVector)) {
        angularVelocity = moveDirection * moveSpeed;
        if (spawnOptions & RotationOption::ByTouchToo) answersTouch = true;
    } else {
        angularVelocity = ZeroVector;
        answersTouch = false;
    }
}

void RotatingBrush::Touch(Entity* other, const Contact&) {
    if (!Identical(angularVelocity, ZeroVector)) StepBack(*other);
}

void RotatingBrush::Blocked(Entity* other) {
    StepBack(*other);
}

void RotatingBrush::ListSaved(SavedFields& saved) {
    saved.Record(Kinds::RotatingBrush, answersTouch, angularVelocity);
}
