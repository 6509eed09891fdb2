#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class InputDevice;

// One key, button or axis of a device. Buttons are 0 or 1, triggers between them, sticks -1 to 1.
class InputControl {
public:
    // From here on a control counts as pressed.
    static constexpr float PressPoint = 0.5f;

    InputControl(InputDevice& device, std::string_view path, std::string_view displayName, bool isButton);

    InputDevice& Device() const { return device; }
    // `keyboard/w`, `gamepad/dpad/up`: the same for all devices of a kind.
    const std::string& Path() const { return path; }
    // The last part of the path.
    const std::string& Name() const { return name; }
    const std::string& DisplayName() const { return displayName; }
    void SetDisplayName(std::string text) { displayName = std::move(text); }
    bool IsButton() const { return isButton; }

    float Value() const { return value; }
    bool IsPressed() const { return value >= PressPoint; }
    bool WasPressedThisFrame() const;

private:
    friend class InputSystem;

    InputDevice& device;
    std::string path, name, displayName;
    bool isButton;
    float value = 0;
    int pressFrame = 0;
    bool swallowed = false; // held since somebody else took its press
};

enum class DeviceKind { Keyboard, Mouse, Gamepad };

class InputDevice {
public:
    InputDevice(DeviceKind kind, std::string name);
    InputDevice(const InputDevice&) = delete;
    InputDevice& operator=(const InputDevice&) = delete;

    DeviceKind Kind() const { return kind; }
    // The model for a gamepad, such as `xbox`.
    const std::string& Name() const { return name; }
    bool IsConnected() const { return connected; }

    const std::vector<std::unique_ptr<InputControl>>& Controls() const { return controls; }
    // By the path without the device: `w`, `dpad/up`. None when the device has no such control.
    InputControl* Find(std::string_view control) const;

private:
    friend class InputSystem;

    DeviceKind kind;
    std::string name;
    std::vector<std::unique_ptr<InputControl>> controls;
    bool connected = true;
};

} // namespace engine
