#pragma once

#include "engine/SoundEventId.h"
#include "foundation/Vector.h"

#include <cstdint>

// Where a mover is between its ends. A door that starts open is shut at its far end. Numbers stay, since saves store
// them, here and below.
enum class MoverState : int32_t { FarEnd = 0, AtRest = 1, GoingOut = 2, ComingBack = 3 };

// What a mover does on arrival.
enum class FinishAction : int32_t {
    None = 0,
    DoorOpened = 1,
    DoorClosed = 2,
    SwitchAtRest = 3,
    SwitchOut = 4,
    PathPoint = 5,
};

// Between which ends a mover travels, how fast, and how far it has come.
struct MovePlan {
    Vector3 startPosition, startAngles; // where it is at rest
    Vector3 endPosition, endAngles;
    SoundEventId startSound, movingSound, endSound;
    float speed = 0;
    float acceleration = 0, deceleration = 0; // speed gained and lost with each think
    float distance = 0;
    float wait = 0;
    MoverState state = MoverState::FarEnd; // lifts know no other
    FinishAction finishAction = FinishAction::None;
    Vector3 direction;
    float remainingDistance = 0;
    float speedNow = 0; // of one that speeds up and brakes
};
