#pragma once

#include "foundation/Vector.h"

namespace engine {

// What the player does to a menu in one frame, on whatever device.
struct UiInput {
    int moveX = 0, moveY = 0; // a step to the right or left, down or up
    bool submit = false;      // of what is selected
    Vector2 pointer{};        // on the canvas
    bool hasPointer = false, pointerMoved = false, pointerPressed = false, pointerHeld = false;
    float scroll = 0; // notches of the mouse wheel, down is positive
};

// Keys and sticks that are held repeat their step.
class UiInputReader {
public:
    // With the canvas' scale: pixels in a unit.
    UiInput Read(float scale);

private:
    int Repeated(int direction, int& held, float& nextStep);

    Vector2 lastPointer{-1, -1};
    int heldX = 0, heldY = 0;
    float nextStepX = 0, nextStepY = 0; // real time
};

} // namespace engine
