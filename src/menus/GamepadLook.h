#pragma once

#include "foundation/Vector.h"

class PlayerEntity;

// How the right stick of a gamepad turns the view: the finer the less it is pushed, faster once it has been held at its
// rim, and with some help to aim.
class GamepadLook {
public:
    // The turn of this frame, in degrees to the right and up.
    Vector2 Turn(const PlayerEntity& player, float seconds);

private:
    float rimTime = 0; // how long it has been held there, in seconds
};
