/*
 * Holds the control options with their defaults, comparable as a whole, and lets other code read
 * the current ones through ControlOptions without changing them.
 */
#pragma once

#include "foundation/Service.h"

#include <cstdint>

struct ControlSettings {
    bool mouseLook = true;
    float mouseSensitivity = 1.0f;
    float stickSpeedX = 4.0f;
    float stickSpeedY = 4.0f;
    bool invertLook = false;
    int32_t gamepadLayout = 0;
    bool aimAssist = true; // of the gamepad

    friend bool operator==(const ControlSettings&, const ControlSettings&) = default;
};

inline const ControlSettings& ControlOptions() {
    return The<const ControlSettings>();
}
