#pragma once

#include "engine/Event.h"
#include "engine/input/InputDevice.h"
#include "foundation/Vector.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

enum class DeviceChange { Added, Removed, Reconnected };

// All devices and what happens on them. Real and written events take the same road: one Feed for each change of a
// control, in the order of their happening, so that a press shorter than a frame reaches everybody. What a frame's
// events did is complete before its updates run.
class InputSystem {
public:
    // There always is a keyboard and a mouse, also without a window.
    static InputDevice& Keyboard();
    static InputDevice& Mouse();
    // The gamepad used last; none when none is connected.
    static InputDevice* CurrentGamepad();
    static int GamepadCount();
    // Lost gamepads stay among the devices: a returned one is the same object again.
    static const std::vector<std::unique_ptr<InputDevice>>& Devices();

    // The mouse's way in this frame, and its place in pixels from the lower left corner; (-1, -1) before it has any.
    static Vector2 MouseMovement();
    static Vector2 PointerPosition();

    // A button, or a stick half way to any side.
    static Event<InputControl&>& AnyControlPushed();
    static Event<InputDevice&, DeviceChange>& DeviceChanged();

    // For whoever brings events.
    static void BeginFrame();
    static void Feed(InputControl& control, float value);
    static void MoveMouse(Vector2 way);
    static void PlacePointer(Vector2 position);
    static InputDevice& ConnectGamepad(std::string_view name);
    static void Disconnect(InputDevice& device);
    // Lets go of everything that is held, since nobody will hear of its release.
    static void ReleaseAll();

    // Back to an untouched keyboard and mouse, without listeners.
    static void Reset();

private:
    static void SetValue(InputControl& control, float value);
    static void Release(InputDevice& device);
};

} // namespace engine
