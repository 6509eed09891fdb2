/*
 * Keeps the devices, the mouse's state and the listeners in one object that is made on first use.
 * A change of a control enters through Feed, which may hand it to a waiting rebinding or drop it.
 * Otherwise SetValue stores it, tells the listeners of a fresh push and then passes it to the
 * actions. BeginFrame has to come before a frame's mouse events, since MoveMouse adds them up.
 */
#include "engine/input/InputSystem.h"

#include "engine/input/InputAction.h"
#include "engine/input/InputRebinding.h"
#include "engine/Time.h"

#include <cmath>

namespace engine {

namespace {

struct InputState {
    InputState() {
        // Keyboard() and Mouse() take these two by index, so they must stay first and in this
        // order.
        devices.push_back(std::make_unique<InputDevice>(DeviceKind::Keyboard, "keyboard"));
        devices.push_back(std::make_unique<InputDevice>(DeviceKind::Mouse, "mouse"));
    }

    // Held by pointer, so that references to a device stay valid when a new gamepad makes the
    // vector grow.
    std::vector<std::unique_ptr<InputDevice>> devices;
    InputDevice* gamepad = nullptr;
    Vector2 movement, pointer{-1, -1};
    Event<InputControl&> anyControlPushed;
    Event<InputDevice&, DeviceChange> deviceChanged;
};

std::unique_ptr<InputState> state;

InputState& State() {
    if (!state) state = std::make_unique<InputState>();
    return *state;
}

} // namespace

InputDevice& InputSystem::Keyboard() {
    return *State().devices[0];
}

InputDevice& InputSystem::Mouse() {
    return *State().devices[1];
}

InputDevice* InputSystem::CurrentGamepad() {
    // The one used last may be unplugged by now; then the first connected one stands in.
    if (State().gamepad && State().gamepad->IsConnected()) return State().gamepad;
    for (const auto& device : State().devices)
        if (device->Kind() == DeviceKind::Gamepad && device->IsConnected()) return device.get();
    return nullptr;
}

int InputSystem::GamepadCount() {
    int count = 0;
    for (const auto& device : State().devices)
        count += device->Kind() == DeviceKind::Gamepad && device->IsConnected();
    return count;
}

const std::vector<std::unique_ptr<InputDevice>>& InputSystem::Devices() {
    return State().devices;
}

Vector2 InputSystem::MouseMovement() {
    return State().movement;
}

Vector2 InputSystem::PointerPosition() {
    return State().pointer;
}

Event<InputControl&>& InputSystem::AnyControlPushed() {
    return State().anyControlPushed;
}

Event<InputDevice&, DeviceChange>& InputSystem::DeviceChanged() {
    return State().deviceChanged;
}

void InputSystem::BeginFrame() {
    State().movement = {};
}

void InputSystem::MoveMouse(Vector2 way) {
    State().movement = State().movement + way;
}

void InputSystem::PlacePointer(Vector2 position) {
    State().pointer = position;
}

void InputSystem::Feed(InputControl& control, float value) {
    bool pressed = value >= InputControl::PressPoint;
    // A trigger that a rebinding took at 0.6 stays silent until it falls below 0.5. The event that
    // ends the silence, say 0.4, is dropped as well; the next one counts again.
    if (control.swallowed) {
        control.swallowed = pressed;
        return;
    }
    // Whoever waits for a new binding gets all presses; releases still reach those who saw the press.
    if (InputRebinding* rebinding = InputRebinding::Running(); rebinding && control.value == 0) {
        if (!pressed || !control.IsButton()) return;
        control.swallowed = true;
        rebinding->Offer(control);
        return;
    }
    SetValue(control, value);
}

void InputSystem::SetValue(InputControl& control, float value) {
    if (value == control.value) return;
    // Sticks count to both sides: -0.6 is a push here, though IsPressed says no. Going from -0.6
    // straight to 0.7 is no new push.
    const auto isPushed = [&control] { return std::abs(control.value) >= InputControl::PressPoint; };
    const bool wasPushed = isPushed();
    control.value = value;
    if (control.Device().Kind() == DeviceKind::Gamepad) State().gamepad = &control.Device();
    if (isPushed() && !wasPushed) {
        if (control.IsButton()) control.pressFrame = Time::FrameCount();
        State().anyControlPushed(control);
    }
    InputAction::Hear(control);
}

InputDevice& InputSystem::ConnectGamepad(std::string_view name) {
    for (const auto& device : State().devices) {
        if (device->Kind() != DeviceKind::Gamepad || device->IsConnected() || device->Name() != name) continue;
        device->connected = true;
        State().deviceChanged(*device, DeviceChange::Reconnected);
        return *device;
    }
    State().devices.push_back(std::make_unique<InputDevice>(DeviceKind::Gamepad, std::string(name)));
    InputDevice& added = *State().devices.back();
    State().deviceChanged(added, DeviceChange::Added);
    return added;
}

void InputSystem::Release(InputDevice& device) {
    for (const auto& control : device.Controls()) {
        // A swallowed control still has the value 0, so SetValue does nothing for it; clearing the
        // mark lets its next press count.
        control->swallowed = false;
        SetValue(*control, 0);
    }
}

void InputSystem::Disconnect(InputDevice& device) {
    // Comes first, so that the actions hear the releases while the device is still connected, and
    // listeners to Removed find its controls at rest.
    Release(device);
    device.connected = false;
    State().deviceChanged(device, DeviceChange::Removed);
}

void InputSystem::ReleaseAll() {
    for (const auto& device : State().devices)
        Release(*device);
}

void InputSystem::Reset() {
    state.reset();
}

} // namespace engine
