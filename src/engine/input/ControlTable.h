#pragma once

#include "engine/input/InputDevice.h"

#include <span>

namespace engine {

// A control as a kind of device has it. `code` is what SDL calls it: a scancode, a mouse button, a gamepad button or
// axis.
struct ControlRow {
    int code = -1;
    std::string_view name;
    std::string_view displayName;
    bool isButton = true;
};

std::string_view DeviceFolder(DeviceKind kind); // `keyboard`
std::span<const ControlRow> ControlsOf(DeviceKind kind);

} // namespace engine
