/*
 * Gathers keyboard, gamepad and mouse into one UiInput for menus. Each axis is reduced by
 * Direction to a step of -1, 0 or 1, which Repeated then thins out while it is held. The reader
 * keeps the held directions, the times of the next steps and the last pointer place between calls,
 * so Read belongs once in a frame: a second call would find neither a new step nor a moved
 * pointer.
 */
#include "engine/ui/UiInput.h"

#include "engine/Application.h"
#include "engine/input/InputSystem.h"
#include "engine/Screen.h"
#include "engine/Time.h"

#include <algorithm>

namespace engine {

namespace {

// Also what was tapped for less than a frame.
bool IsHeld(InputDevice& device, std::string_view control) {
    return device.Find(control)->IsPressed() || device.Find(control)->WasPressedThisFrame();
}

bool WasPressed(InputDevice& device, std::string_view control) {
    return device.Find(control)->WasPressedThisFrame();
}

// -1, 0 or 1.
int Direction(std::string_view negative, std::string_view positive, std::string_view stick) {
    InputDevice& keyboard = InputSystem::Keyboard();
    int direction =
        IsHeld(keyboard, std::string(positive) + "Arrow") - IsHeld(keyboard, std::string(negative) + "Arrow");
    // The gamepad counts only while the arrow keys give 0, which two opposite keys held together
    // also do; the stick in turn waits for the cross to give 0.
    if (InputDevice* gamepad = InputSystem::CurrentGamepad(); gamepad && direction == 0) {
        direction =
            IsHeld(*gamepad, "dpad/" + std::string(positive)) - IsHeld(*gamepad, "dpad/" + std::string(negative));
        const float push = gamepad->Find(stick)->Value();
        if (direction == 0) direction = (push >= InputControl::PressPoint) - (push <= -InputControl::PressPoint);
    }
    return direction;
}

} // namespace

int UiInputReader::Repeated(int direction, int& held, float& nextStep) {
    constexpr float firstPause = 0.5f, pause = 0.1f;
    const float now = Time::UnscaledNow();
    const bool isNew = direction != held;
    held = direction;
    // A direction held from 10.0 s steps at once, then from 10.5 and 10.6 on. Letting go sets held
    // to 0, so the next press counts as new and steps without a pause.
    if (direction == 0 || (!isNew && now < nextStep)) return 0;
    nextStep = now + (isNew ? firstPause : pause);
    return direction;
}

UiInput UiInputReader::Read(float scale) {
    UiInput input;
    input.moveX = Repeated(Direction("left", "right", "leftStick/x"), heldX, nextStepX);
    // Negated because up is 1 for Direction, while moveY grows downward.
    input.moveY = Repeated(-Direction("down", "up", "leftStick/y"), heldY, nextStepY);

    InputDevice& keyboard = InputSystem::Keyboard();
    InputDevice* gamepad = InputSystem::CurrentGamepad();
    constexpr const char* submitKeys[] = {"space", "enter", "numpadEnter"};
    input.submit = std::ranges::any_of(submitKeys, [&](const char* key) { return WasPressed(keyboard, key); }) ||
                   (gamepad && WasPressed(*gamepad, "south"));

    InputDevice& mouse = InputSystem::Mouse();
    const Vector2 pixels = InputSystem::PointerPosition();
    input.hasPointer = Screen::CursorVisible() && pixels.x >= 0;
    // Flips y to count from the top: with a height of 1080 and a scale of 2, a pixel y of 1000
    // becomes 40.
    input.pointer = Vector2{pixels.x, static_cast<float>(Screen::Height()) - pixels.y} / scale;
    // Over a window that lies behind others it is on its way elsewhere.
    input.pointerMoved =
        input.hasPointer && Application::IsFocused() && (pixels.x != lastPointer.x || pixels.y != lastPointer.y);
    // Kept even without focus or cursor, so that what the pointer did meanwhile isn't taken for a
    // movement later.
    lastPointer = pixels;
    input.pointerPressed = input.hasPointer && WasPressed(mouse, "left");
    input.pointerHeld = input.hasPointer && IsHeld(mouse, "left");
    input.scroll = static_cast<float>(WasPressed(mouse, "wheelDown") - WasPressed(mouse, "wheelUp"));
    return input;
}

} // namespace engine
