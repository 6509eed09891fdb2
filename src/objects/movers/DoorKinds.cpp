#include "objects/movers/DoorKinds.h"

#include "assets/sounds/SoundEventCatalogue.h"
#include "assets/sounds/ThingSounds.h"
#include "entities/GameState.h"
#include "entities/MapKeys.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityModels.h"
#include "world/EntityWorld.h"

#include <cmath>
#include <utility>

// --- SlidingDoor

SlidingDoor::SlidingDoor(const MapKeys& keys) : DoorMover(keys) {
    kindId = Kind;
    SelectSounds();
    EntityWorld::SetMoveDirection(eulerAngles, moveDirection);
    moveKind = MoveKind::Push;
    collisionKind = CollisionKind::Brush;
    if (spawnOptions & SlidingDoorOption::SeeThrough) renderFlags |= RenderFlag::LetsShotsThrough;
    SetBrushModel(*this, modelName);
    answersUse = true;
    SetDefaults();

    SetEndsByDepth(keys.Int("travel_inset", 8));
    if (spawnOptions & DoorOption::StartsOpen) {
        std::swap(movePlan.startPosition, movePlan.endPosition);
        position = movePlan.startPosition;
    }
    movePlan.state = MoverState::AtRest;
    if (health != 0) {
        damageMode = DamageMode::Takes;
        maxHealth = std::trunc(health);
    }
    TakeMoveValues();
    if (teamLabel.empty()) teamLeader = this;
    Collision().LinkEntity(*this);

    const bool opensByField = health == 0 && label.empty();
    if (opensByField) ScheduleThink<&DoorMover::SpawnTriggerField>(StepSeconds);
    else ScheduleThink<&DoorMover::SyncTeamSpeeds>(StepSeconds);
    if (!(spawnOptions & SlidingDoorOption::OpensByContact)) interactFlags |= InteractFlag::TakesUseButton;
}

// --- TurningDoor

// Its ends are angles.
TurningDoor::TurningDoor(const MapKeys& keys) : DoorMover(keys) {
    kindId = Kind;
    eulerAngles = ZeroVector;
    moveDirection = {0, 1, 0};
    if (spawnOptions & TurningDoorOption::PitchAxis) moveDirection = {1, 0, 0};
    if (spawnOptions & TurningDoorOption::RollAxis) moveDirection = {0, 0, 1};
    if (spawnOptions & TurningDoorOption::Reverse) moveDirection = -moveDirection;
    movePlan.distance = static_cast<float>(keys.Int("turns_by", 90));
    movePlan.endAngles = moveDirection * movePlan.distance;

    moveKind = MoveKind::Push;
    collisionKind = CollisionKind::Brush;
    if (spawnOptions & TurningDoorOption::SeeThrough) renderFlags |= RenderFlag::LetsShotsThrough;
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
    movePlan.state = MoverState::AtRest;
    TakeMoveValues();
    movePlan.startPosition = movePlan.endPosition = position;
    if (teamLabel.empty()) teamLeader = this;

    const bool opensByField = label.empty() || lockCode == LockedWithoutKey;
    if (opensByField) ScheduleThink<&DoorMover::SpawnTriggerField>(StepSeconds);
    else ScheduleThink<&DoorMover::SyncTeamSpeeds>(StepSeconds);
    interactFlags |= InteractFlag::TakesUseButton;
    Collision().LinkEntity(*this);
}

void TurningDoor::ForceClosed() {
    Close();
    ReachedClosed();
    SetAreaPortals(true); // its leaf is home a little later
    AngularMoveFinal();
}

// --- SlidingBridge

SlidingBridge::SlidingBridge(const MapKeys& keys) : DoorMover(keys) {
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
    SetEndsByDepth(keys.Int("travel_inset"));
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
