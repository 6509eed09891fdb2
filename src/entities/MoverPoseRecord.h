#pragma once

#include "engine/SoundEventId.h"
#include "foundation/Vector.h"

#include <cstdint>

// Where a mover travels and how fast it is at the moment.
struct MoverPoseRecord {
    Vector3 startPosition, startAngles;
    Vector3 endPosition, endAngles;
    SoundEventId startSound, movingSound, endSound;
    float acceleration = 0;
    float speed = 0;
    float deceleration = 0;
    float distance = 0;
    float wait = 0;
    int32_t state = 0;
    Vector3 direction;
    float currentSpeed = 0, moveSpeedNow = 0, nextSpeed = 0;
    float remainingDistance = 0;
    float decelerationDistance = 0;
    int32_t finishAction = 0; // FinishAction
};
