/*
 * Lists the controls of keyboards, mice and gamepads and finds one by a path such as `mouse/left`.
 * Each row joins SDL's code with the name used in paths and a name for display. DeviceFolder and
 * ControlsOf give the folder and the table for a kind of device; FindControl uses both, taking the
 * part before the first slash as the folder and looking up the rest in that table. Nothing here
 * changes at run time, so no order of calls is needed.
 */
#include "engine/input/ControlTable.h"

#include <algorithm>
#include <SDL_gamecontroller.h>
#include <SDL_mouse.h>
#include <SDL_scancode.h>

namespace engine {

namespace {

// SDL scancodes stand for places on the keyboard, named after the US layout: on a French keyboard
// `q` is the key that prints A. Names have to differ within the table, as FindControl takes the
// first that fits, but display names may repeat: `enter` and `numpadEnter` both show "Enter",
// `slash` and `numpadDivide` both show "/". Saved binding overrides hold these names in their
// paths, so after a renaming the old path is refused when they are loaded.
constexpr ControlRow Keys[] = {
    {SDL_SCANCODE_A, "a", "A"},
    {SDL_SCANCODE_B, "b", "B"},
    {SDL_SCANCODE_C, "c", "C"},
    {SDL_SCANCODE_D, "d", "D"},
    {SDL_SCANCODE_E, "e", "E"},
    {SDL_SCANCODE_F, "f", "F"},
    {SDL_SCANCODE_G, "g", "G"},
    {SDL_SCANCODE_H, "h", "H"},
    {SDL_SCANCODE_I, "i", "I"},
    {SDL_SCANCODE_J, "j", "J"},
    {SDL_SCANCODE_K, "k", "K"},
    {SDL_SCANCODE_L, "l", "L"},
    {SDL_SCANCODE_M, "m", "M"},
    {SDL_SCANCODE_N, "n", "N"},
    {SDL_SCANCODE_O, "o", "O"},
    {SDL_SCANCODE_P, "p", "P"},
    {SDL_SCANCODE_Q, "q", "Q"},
    {SDL_SCANCODE_R, "r", "R"},
    {SDL_SCANCODE_S, "s", "S"},
    {SDL_SCANCODE_T, "t", "T"},
    {SDL_SCANCODE_U, "u", "U"},
    {SDL_SCANCODE_V, "v", "V"},
    {SDL_SCANCODE_W, "w", "W"},
    {SDL_SCANCODE_X, "x", "X"},
    {SDL_SCANCODE_Y, "y", "Y"},
    {SDL_SCANCODE_Z, "z", "Z"},
    {SDL_SCANCODE_1, "1", "1"},
    {SDL_SCANCODE_2, "2", "2"},
    {SDL_SCANCODE_3, "3", "3"},
    {SDL_SCANCODE_4, "4", "4"},
    {SDL_SCANCODE_5, "5", "5"},
    {SDL_SCANCODE_6, "6", "6"},
    {SDL_SCANCODE_7, "7", "7"},
    {SDL_SCANCODE_8, "8", "8"},
    {SDL_SCANCODE_9, "9", "9"},
    {SDL_SCANCODE_0, "0", "0"},
    {SDL_SCANCODE_RETURN, "enter", "Enter"},
    {SDL_SCANCODE_ESCAPE, "escape", "Escape"},
    {SDL_SCANCODE_BACKSPACE, "backspace", "Backspace"},
    {SDL_SCANCODE_TAB, "tab", "Tab"},
    {SDL_SCANCODE_SPACE, "space", "Space"},
    {SDL_SCANCODE_MINUS, "minus", "-"},
    {SDL_SCANCODE_EQUALS, "equals", "="},
    {SDL_SCANCODE_LEFTBRACKET, "leftBracket", "["},
    {SDL_SCANCODE_RIGHTBRACKET, "rightBracket", "]"},
    {SDL_SCANCODE_BACKSLASH, "backslash", "\\"},
    {SDL_SCANCODE_SEMICOLON, "semicolon", ";"},
    {SDL_SCANCODE_APOSTROPHE, "quote", "'"},
    {SDL_SCANCODE_GRAVE, "backquote", "`"},
    {SDL_SCANCODE_COMMA, "comma", ","},
    {SDL_SCANCODE_PERIOD, "period", "."},
    {SDL_SCANCODE_SLASH, "slash", "/"},
    {SDL_SCANCODE_NONUSBACKSLASH, "oem102", "<"},
    {SDL_SCANCODE_CAPSLOCK, "capsLock", "Caps Lock"},
    {SDL_SCANCODE_NUMLOCKCLEAR, "numLock", "Num Lock"},
    {SDL_SCANCODE_SCROLLLOCK, "scrollLock", "Scroll Lock"},
    {SDL_SCANCODE_PRINTSCREEN, "printScreen", "Print Screen"},
    {SDL_SCANCODE_PAUSE, "pause", "Pause"},
    {SDL_SCANCODE_INSERT, "insert", "Insert"},
    {SDL_SCANCODE_DELETE, "delete", "Delete"},
    {SDL_SCANCODE_HOME, "home", "Home"},
    {SDL_SCANCODE_END, "end", "End"},
    {SDL_SCANCODE_PAGEUP, "pageUp", "Page Up"},
    {SDL_SCANCODE_PAGEDOWN, "pageDown", "Page Down"},
    {SDL_SCANCODE_LEFT, "leftArrow", "Left"},
    {SDL_SCANCODE_RIGHT, "rightArrow", "Right"},
    {SDL_SCANCODE_UP, "upArrow", "Up"},
    {SDL_SCANCODE_DOWN, "downArrow", "Down"},
    {SDL_SCANCODE_LSHIFT, "leftShift", "Left Shift"},
    {SDL_SCANCODE_RSHIFT, "rightShift", "Right Shift"},
    {SDL_SCANCODE_LCTRL, "leftCtrl", "Left Control"},
    {SDL_SCANCODE_RCTRL, "rightCtrl", "Right Control"},
    {SDL_SCANCODE_LALT, "leftAlt", "Left Alt"},
    {SDL_SCANCODE_RALT, "rightAlt", "Right Alt"},
    {SDL_SCANCODE_LGUI, "leftMeta", "Left Meta"},
    {SDL_SCANCODE_RGUI, "rightMeta", "Right Meta"},
    {SDL_SCANCODE_APPLICATION, "contextMenu", "Menu"},
    {SDL_SCANCODE_F1, "f1", "F1"},
    {SDL_SCANCODE_F2, "f2", "F2"},
    {SDL_SCANCODE_F3, "f3", "F3"},
    {SDL_SCANCODE_F4, "f4", "F4"},
    {SDL_SCANCODE_F5, "f5", "F5"},
    {SDL_SCANCODE_F6, "f6", "F6"},
    {SDL_SCANCODE_F7, "f7", "F7"},
    {SDL_SCANCODE_F8, "f8", "F8"},
    {SDL_SCANCODE_F9, "f9", "F9"},
    {SDL_SCANCODE_F10, "f10", "F10"},
    {SDL_SCANCODE_F11, "f11", "F11"},
    {SDL_SCANCODE_F12, "f12", "F12"},
    {SDL_SCANCODE_KP_0, "numpad0", "Numpad 0"},
    {SDL_SCANCODE_KP_1, "numpad1", "Numpad 1"},
    {SDL_SCANCODE_KP_2, "numpad2", "Numpad 2"},
    {SDL_SCANCODE_KP_3, "numpad3", "Numpad 3"},
    {SDL_SCANCODE_KP_4, "numpad4", "Numpad 4"},
    {SDL_SCANCODE_KP_5, "numpad5", "Numpad 5"},
    {SDL_SCANCODE_KP_6, "numpad6", "Numpad 6"},
    {SDL_SCANCODE_KP_7, "numpad7", "Numpad 7"},
    {SDL_SCANCODE_KP_8, "numpad8", "Numpad 8"},
    {SDL_SCANCODE_KP_9, "numpad9", "Numpad 9"},
    {SDL_SCANCODE_KP_ENTER, "numpadEnter", "Enter"},
    {SDL_SCANCODE_KP_DIVIDE, "numpadDivide", "/"},
    {SDL_SCANCODE_KP_MULTIPLY, "numpadMultiply", "*"},
    {SDL_SCANCODE_KP_PLUS, "numpadPlus", "+"},
    {SDL_SCANCODE_KP_MINUS, "numpadMinus", "-"},
    {SDL_SCANCODE_KP_PERIOD, "numpadPeriod", "Numpad ."},
};

// A notch of the wheel is a press and a release of one of its two directions.
constexpr ControlRow MouseControls[] = {
    {SDL_BUTTON_LEFT, "left", "Left"}, {SDL_BUTTON_RIGHT, "right", "Right"},  {SDL_BUTTON_MIDDLE, "middle", "Middle"},
    {SDL_BUTTON_X1, "back", "Back"},   {SDL_BUTTON_X2, "forward", "Forward"}, {-1, "wheelUp", "Up"},
    {-1, "wheelDown", "Down"},
};

// Axes have codes of their own after the buttons.
constexpr int Axis(int axis) {
    // SDL counts buttons and axes from 0 separately: SDL_CONTROLLER_BUTTON_A and
    // SDL_CONTROLLER_AXIS_LEFTX are both 0. The shift keeps their codes apart within one table. A
    // code below SDL_CONTROLLER_BUTTON_MAX is thus a button, and for the others subtracting that
    // constant gives back SDL's axis.
    return SDL_CONTROLLER_BUTTON_MAX + axis;
}
// The four face buttons go by their place, so `south` is the one SDL calls A. Both triggers are
// axes to SDL and get shifted codes, yet they keep `isButton` at its default of true; only the
// four stick rows set it to false. A name may hold a slash of its own, as `dpad/up` does, because
// paths are split at the first slash only.
constexpr ControlRow GamepadControls[] = {
    {SDL_CONTROLLER_BUTTON_A, "south", "South"},
    {SDL_CONTROLLER_BUTTON_B, "east", "East"},
    {SDL_CONTROLLER_BUTTON_X, "west", "West"},
    {SDL_CONTROLLER_BUTTON_Y, "north", "North"},
    {SDL_CONTROLLER_BUTTON_BACK, "select", "Select"},
    {SDL_CONTROLLER_BUTTON_START, "start", "Start"},
    {SDL_CONTROLLER_BUTTON_LEFTSTICK, "leftStickPress", "Left Stick Press"},
    {SDL_CONTROLLER_BUTTON_RIGHTSTICK, "rightStickPress", "Right Stick Press"},
    {SDL_CONTROLLER_BUTTON_LEFTSHOULDER, "leftShoulder", "Left Shoulder"},
    {SDL_CONTROLLER_BUTTON_RIGHTSHOULDER, "rightShoulder", "Right Shoulder"},
    {SDL_CONTROLLER_BUTTON_DPAD_UP, "dpad/up", "D-Pad Up"},
    {SDL_CONTROLLER_BUTTON_DPAD_DOWN, "dpad/down", "D-Pad Down"},
    {SDL_CONTROLLER_BUTTON_DPAD_LEFT, "dpad/left", "D-Pad Left"},
    {SDL_CONTROLLER_BUTTON_DPAD_RIGHT, "dpad/right", "D-Pad Right"},
    {Axis(SDL_CONTROLLER_AXIS_TRIGGERLEFT), "leftTrigger", "Left Trigger"},
    {Axis(SDL_CONTROLLER_AXIS_TRIGGERRIGHT), "rightTrigger", "Right Trigger"},
    {Axis(SDL_CONTROLLER_AXIS_LEFTX), "leftStick/x", "Left Stick X", false},
    {Axis(SDL_CONTROLLER_AXIS_LEFTY), "leftStick/y", "Left Stick Y", false},
    {Axis(SDL_CONTROLLER_AXIS_RIGHTX), "rightStick/x", "Right Stick X", false},
    {Axis(SDL_CONTROLLER_AXIS_RIGHTY), "rightStick/y", "Right Stick Y", false},
};

} // namespace

// The number of the kind picks the entry, so this order has to be that of DeviceKind. A new kind
// needs an entry here, a table in ControlsOf and a place in FindControl's list.
std::string_view DeviceFolder(DeviceKind kind) {
    constexpr std::string_view folders[] = {"keyboard", "mouse", "gamepad"};
    // The array is local, but the views point at string literals, so the result stays valid after
    // the return.
    return folders[static_cast<int>(kind)];
}

std::span<const ControlRow> ControlsOf(DeviceKind kind) {
    if (kind == DeviceKind::Keyboard) return Keys;
    // Both wheel rows have the code -1, since SDL reports the wheel as an event of its own and not
    // as a button. A search of this table by code therefore can't tell `wheelUp` from `wheelDown`;
    // they have to be found by name.
    if (kind == DeviceKind::Mouse) return MouseControls;
    // Whatever is neither keyboard nor mouse ends up here, without a check.
    return GamepadControls;
}

// Letters have to match exactly, so `Keyboard/a` finds nothing, and neither does a path that
// starts with a slash, as its folder is empty.
std::optional<NamedControl> FindControl(std::string_view path) {
    // Without a slash the whole path counts as the folder.
    const size_t slash = std::min(path.find('/'), path.size());
    for (DeviceKind device : {DeviceKind::Keyboard, DeviceKind::Mouse, DeviceKind::Gamepad}) {
        if (path.substr(0, slash) != DeviceFolder(device)) continue;
        const auto controls = ControlsOf(device);
        // In `gamepad/dpad/up` the slash is at 7 and the name is what starts at 8, `dpad/up`. For
        // a bare `mouse` the slash counts as 5, and min holds the start at 5 instead of 6, where
        // substr would throw. The name is then empty, and no row has an empty name.
        const auto row = std::ranges::find(controls, path.substr(std::min(slash + 1, path.size())), &ControlRow::name);
        // The span is local, but the row lies in a static table, so callers may keep the pointer.
        if (row != controls.end()) return NamedControl{device, &*row};
    }
    // Reached by an unknown folder as well as by a name that its device lacks, such as `mouse/a`.
    return {};
}

} // namespace engine
