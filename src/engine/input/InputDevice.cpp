/*
 * Builds a device's controls from the table of its kind, in the order of the rows, so that a row's
 * index finds its control as well. Lookups compare paths without the device's folder.
 */
#include "engine/input/InputDevice.h"

#include "engine/input/ControlTable.h"
#include "engine/Time.h"

#include <fmt/format.h>

namespace engine {

// For a path without a slash rfind gives npos, and npos + 1 is 0: the whole path becomes the name.
InputControl::InputControl(InputDevice& device, std::string_view path, std::string_view displayName, bool isButton)
    : device(device), path(path), name(path.substr(path.rfind('/') + 1)), displayName(displayName), isButton(isButton) {
}

bool InputControl::WasPressedThisFrame() const {
    return pressFrame == Time::FrameCount();
}

InputDevice::InputDevice(DeviceKind kind, std::string name) : kind(kind), name(std::move(name)) {
    for (const ControlRow& row : ControlsOf(kind))
        controls.push_back(std::make_unique<InputControl>(*this, fmt::format("{}/{}", DeviceFolder(kind), row.name),
                                                          row.displayName, row.isButton));
}

InputControl* InputDevice::Find(std::string_view control) const {
    // Skips the folder and its slash: of `gamepad/dpad/up` 8 characters go, and `dpad/up` is
    // compared.
    size_t folder = DeviceFolder(kind).size() + 1;
    for (const auto& candidate : controls)
        if (std::string_view(candidate->Path()).substr(folder) == control) return candidate.get();
    return nullptr;
}

} // namespace engine
