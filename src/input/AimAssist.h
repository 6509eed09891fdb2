#pragma once

#include "entities/EntityRef.h"

class PlayerEntity;

// Turns a gamepad player's view after the character he has his sights on.
class AimAssist {
public:
    // The turn of this frame, in degrees of yaw.
    float Update(const PlayerEntity& player, float seconds);

private:
    EntityRef target;
};
