#pragma once

#include "engine/input/InputAction.h"

#include <string>

// Remembers what an action told, so that everybody who asks in a frame gets the same answer.
class ActionState {
public:
    explicit ActionState(engine::InputAction& action) : action(action) {}
    ActionState(const ActionState&) = delete;
    ActionState& operator=(const ActionState&) = delete;

    engine::InputAction& action;

    // Names the controls that do it on this device, the mouse being part of the keyboard: the names of keys, or the
    // signs of gamepad buttons. Says so when there is none.
    std::string BuildPromptText(const engine::InputDevice* device) const;
    // The plain name of the first such control; empty when there is none.
    std::string GetFirstControlName(const engine::InputDevice* device) const;
};

class ButtonState : public ActionState {
public:
    explicit ButtonState(engine::InputAction& action);

    bool PressedThisFrame() const;
    bool ReleasedThisFrame() const;
    bool IsHeld() const { return isHeld; }

private:
    void OnPerformed(const engine::ActionChange& change);

    int pressFrame = -1, releaseFrame = -1;
    bool isHeld = false;
};

class AxisState : public ActionState {
public:
    explicit AxisState(engine::InputAction& action);

    float GetValue() const { return value; }

private:
    float value = 0;
};
