/*
 * Turns map keys into the starting state of three kinds of door, whose later behaviour lies in
 * DoorMover. Each constructor settles the ends of the move, its speed and its wait, starts in
 * AtRest and links the door for collision. The sliding and the turning door also put off a think
 * by one step, which either lays a field around the team or only matches its speeds.
 */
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

static constexpr float UsualSpeed = 100, UsualWait = 3;
static constexpr int32_t UsualDamage = 2;

// --- SlidingDoor

SlidingDoor::SlidingDoor(const MapKeys& keys) : DoorMover(keys) {
    kindId = Kind;
    SelectSounds(keys.Int("sound_set"));
    const Vector3 direction = EntityWorld::TakeDirection(eulerAngles);
    moveKind = MoveKind::Push;
    collisionKind = CollisionKind::Brush;
    if (spawnOptions & SlidingDoorOption::SeeThrough) drawn.flags |= DrawFlag::LetsShotsThrough;
    SetBrushModel(*this, model.name);
    answersUse = true;
    if (damage == 0) damage = UsualDamage;

    PlanSpeed(keys, UsualSpeed, UsualWait);
    // A key left out gives an inset of 8 but a written 0 gives 0, so the text is looked at first.
    SetEndsByDepth(direction, keys.Text("travel_inset").empty() ? 8 : keys.Int("travel_inset")); // 0: all the way
    // From here on AtRest means open, and IsShut asks for FarEnd instead. The ends must be set
    // before they can trade places.
    if (spawnOptions & DoorOption::StartsOpen) {
        std::swap(movePlan.startPosition, movePlan.endPosition);
        position = movePlan.startPosition;
    }
    movePlan.state = MoverState::AtRest;
    if (health != 0) {
        damageMode = DamageMode::Takes;
        maxHealth = std::trunc(health);
    }
    // A door without a team leads itself, so Blocked and Die, which go through the leader, work
    // for it too.
    if (team.label.empty()) team.leader = this;
    Collision().LinkEntity(*this);

    const bool opensByField = health == 0 && label.empty();
    if (opensByField) ScheduleThink<&DoorMover::SpawnTriggerField>(StepSeconds);
    else ScheduleThink<&DoorMover::SyncTeamSpeeds>(StepSeconds);
    if (!(spawnOptions & SlidingDoorOption::OpensByContact)) interaction.flags |= InteractFlag::TakesUseButton;
}

// --- TurningDoor

// Its ends are angles.
TurningDoor::TurningDoor(const MapKeys& keys) : DoorMover(keys) {
    kindId = Kind;
    eulerAngles = ZeroVector;
    Vector3 axis{0, 1, 0};
    if (spawnOptions & TurningDoorOption::PitchAxis) axis = {1, 0, 0};
    // Roll wins when both options are set. Reverse comes last to work on whichever axis was
    // chosen: with the usual 90 degrees, {0, 90, 0} becomes {0, -90, 0}.
    if (spawnOptions & TurningDoorOption::RollAxis) axis = {0, 0, 1};
    if (spawnOptions & TurningDoorOption::Reverse) axis = -axis;
    movePlan.distance = static_cast<float>(keys.Int("turns_by", 90));
    movePlan.endAngles = axis * movePlan.distance;

    moveKind = MoveKind::Push;
    collisionKind = CollisionKind::Brush;
    if (spawnOptions & TurningDoorOption::SeeThrough) drawn.flags |= DrawFlag::LetsShotsThrough;
    SetBrushModel(*this, model.name);
    answersUse = true;
    if (damage == 0) damage = UsualDamage;
    PlanSpeed(keys, UsualSpeed, UsualWait);
    SelectSounds(keys.Int("sound_set"));
    if (spawnOptions & DoorOption::StartsOpen) {
        std::swap(movePlan.startAngles, movePlan.endAngles);
        eulerAngles = movePlan.startAngles;
    }
    if (health != 0) {
        damageMode = DamageMode::Takes;
        maxHealth = health;
    }
    movePlan.state = MoverState::AtRest;
    movePlan.startPosition = movePlan.endPosition = position;
    if (team.label.empty()) team.leader = this;

    // Unlike a sliding door, one with health can have a field as well, and so can a labelled one
    // that is locked without a key.
    const bool opensByField = label.empty() || interaction.lockCode == Interaction::LockedWithoutKey;
    if (opensByField) ScheduleThink<&DoorMover::SpawnTriggerField>(StepSeconds);
    else ScheduleThink<&DoorMover::SyncTeamSpeeds>(StepSeconds);
    interaction.flags |= InteractFlag::TakesUseButton;
    Collision().LinkEntity(*this);
}

// Close comes first because it sets the finish action. ReachedClosed then puts the state to
// AtRest, for which RemainingTurn aims at startAngles, so AngularMoveFinal swings the leaf home in
// a single step.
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
    const Vector3 direction = EntityWorld::TakeDirection(eulerAngles);
    moveKind = MoveKind::Push;
    collisionKind = CollisionKind::Brush;
    SetBrushModel(*this, model.name);
    const int32_t soundSet = keys.Int("sound_set");
    if (soundSet == MachineSound || soundSet == 2) {
        movePlan.startSound = SoundEventCatalogue::Entry(ThingSound::MachineStart);
        movePlan.endSound = SoundEventCatalogue::Entry(ThingSound::MachineStop);
    }
    SetEndsByDepth(direction, keys.Int("travel_inset"));
    if (spawnOptions & DoorOption::StartsOpen) {
        std::swap(movePlan.startPosition, movePlan.endPosition);
        position = movePlan.startPosition;
    }
    movePlan.state = MoverState::AtRest;

    PlanSpeed(keys, 25, staysUntilUsed);
    movePlan.acceleration = movePlan.deceleration = movePlan.speed;
    // With a wait of -1 it would never come back by itself, so Toggle lets the next use send it.
    if (waitTime == staysUntilUsed) spawnOptions |= DoorOption::Toggle;
    answersUse = true;
    Collision().LinkEntity(*this);
}
