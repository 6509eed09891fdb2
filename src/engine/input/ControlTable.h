#pragma once

#include "engine/input/InputDevice.h"

#include <optional>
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

struct NamedControl {
    DeviceKind device;
    const ControlRow* row;
};
// By its path, such as `gamepad/dpad/up`; none when no device has it.
std::optional<NamedControl> FindControl(std::string_view path);

} // namespace engine
