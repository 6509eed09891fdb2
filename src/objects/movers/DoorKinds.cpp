#include "objects/movers/DoorKinds.h"

#include "assets/sounds/SoundEventCatalogue.h"
#include "assets/sounds/ThingSounds.h"
#include "entities/GameState.h"
#include "entities/Kinds.h"
#include "entities/MapKeys.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityModels.h"
#include "world/EntityWorld.h"

#include <cmath>
#include <utility>

// --- SlidingDoor

SlidingDoor::SlidingDoor(const MapKeys& keys) : DoorMover(keys) {
    Init(keys.Int("travel_inset", 8));
}

void SlidingDoor::Init(int32_t inset) {
    kindId = Kind;
    SelectSounds();
    EntityWorld::SetMoveDirection(eulerAngles, moveDirection);
    moveKind = MoveKind::Push;
    collisionKind = CollisionKind::Brush;
    if (spawnOptions & SlidingOption::SeeThrough) renderFlags |= RenderFlag::LetsShotsThrough;
    SetBrushModel(*this, modelName);
    answersUse = true;
    SetDefaults();

    SetEndsByDepth(inset);
    if (spawnOptions & DoorOption::StartsOpen) {
        std::swap(movePlan.startPosition, movePlan.endPosition);
        position = movePlan.startPosition;
    }
    movePlan.state = MoverState::AtRest;
    if (health != 0) {
        damageMode = DamageMode::Takes;
        maxHealth = std::trunc(health);
    } else if (!label.empty() && !message.empty()) {
        answersTouch = true;
    }
    TakeMoveValues();
    if (teamLabel.empty()) teamLeader = this;
    Collision().LinkEntity(*this);

    const bool opensByField = health == 0 && label.empty();
    if (opensByField) ScheduleThink<&DoorMover::SpawnTriggerField>(StepSeconds);
    else ScheduleThink<&DoorMover::SyncTeamSpeeds>(StepSeconds);
    if (!(spawnOptions & SlidingOption::OpensByContact)) interactFlags |= InteractFlag::TakesUseButton;
}

// --- TurningDoor

TurningDoor::TurningDoor(const MapKeys& keys) : DoorMover(keys) {
    Init(keys.Int("turns_by", 90));
    Collision().LinkEntity(*this);
}

// Its ends are angles here.
void TurningDoor::Init(int32_t degrees) {
    kindId = Kind;
    eulerAngles = ZeroVector;
    moveDirection = {0, 1, 0};
    if (spawnOptions & RotatingOption::PitchAxis) moveDirection = {1, 0, 0};
    if (spawnOptions & RotatingOption::RollAxis) moveDirection = {0, 0, 1};
    if (spawnOptions & RotatingOption::Reverse) moveDirection = -moveDirection;
    movePlan.endAngles = moveDirection * static_cast<float>(degrees);
    movePlan.distance = static_cast<float>(degrees);

    moveKind = MoveKind::Push;
    collisionKind = CollisionKind::Brush;
    if (spawnOptions & RotatingOption::SeeThrough) renderFlags |= RenderFlag::LetsShotsThrough;
    SetBrushModel(*this, modelName);
    answersUse = true;
    SetDefaults();
    SelectSounds();
    if (spawnOptions & DoorOption::StartsOpen) {
        std::swap(movePlan.startAngles, movePlan.endAngles);
        eulerAngles = movePlan.startAngles;
        moveDirection = -moveDirection;
    }
    if (health != 0) {
        damageMode = DamageMode::Takes;
        maxHealth = health;
    }
    if (!label.empty() && !message.empty()) answersTouch = true;
    movePlan.state = MoverState::AtRest;
    TakeMoveValues();
    movePlan.startPosition = movePlan.endPosition = position;
    if (teamLabel.empty()) teamLeader = this;

    const bool opensByField = label.empty() || lockCode == LockedWithoutKey;
    if (opensByField) ScheduleThink<&DoorMover::SpawnTriggerField>(StepSeconds);
    else ScheduleThink<&DoorMover::SyncTeamSpeeds>(StepSeconds);
    interactFlags |= InteractFlag::TakesUseButton;
}

void TurningDoor::ForceClosed() {
    Close();
    ReachedClosed();
    AngularMoveFinal();
}

// --- SlidingBridge

SlidingBridge::SlidingBridge(const MapKeys& keys) : DoorMover(keys) {
    Init(keys.Int("travel_inset"));
}

void SlidingBridge::Init(int32_t inset) {
    constexpr float staysUntilUsed = -1;

    kindId = Kind;
    EntityWorld::SetMoveDirection(eulerAngles, moveDirection);
    moveKind = MoveKind::Push;
    collisionKind = CollisionKind::Brush;
    SetBrushModel(*this, modelName);
    if (soundSet == 1 || soundSet == 2) {
        movePlan.startSound = SoundEventCatalogue::Entry(ThingSound::MachineStart);
        movePlan.endSound = SoundEventCatalogue::Entry(ThingSound::MachineStop);
    }
    SetEndsByDepth(inset);
    if (spawnOptions & DoorOption::StartsOpen) {
        std::swap(movePlan.startPosition, movePlan.endPosition);
        position = movePlan.startPosition;
    }
    movePlan.state = MoverState::AtRest;

    if (moveSpeed == 0) moveSpeed = 25;
    moveAcceleration = moveDeceleration = moveSpeed;
    if (waitTime == 0) waitTime = staysUntilUsed;
    if (waitTime == staysUntilUsed) spawnOptions |= DoorOption::Toggle;
    TakeMoveValues();
    answersUse = true;
    Collision().LinkEntity(*this);
}
