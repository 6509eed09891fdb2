/*
 * Translates SDL's events into calls of InputSystem. Handle picks the device and a code, and Feed
 * looks the code up in the control table of that kind; codes without a row are dropped. Gamepads
 * go through a map from SDL's instance number to the device, filled when one is plugged in and
 * emptied when it goes. Key names are read from the keyboard layout at the start and after each
 * change of it.
 */
#include "engine/input/SdlInput.h"

#include "engine/input/ControlTable.h"
#include "engine/input/InputSystem.h"
#include "engine/Screen.h"
#include "engine/Window.h"
#include "foundation/Log.h"

#include <algorithm>
#include <cstdlib>
#include <map>
#include <SDL.h>

namespace engine {

namespace {

// The gamepads that SDL has open, by its number for each.
std::map<SDL_JoystickID, InputDevice*> gamepads;

// Relies on the device holding its controls in the order of the table's rows: row i belongs to
// control i.
void Feed(InputDevice& device, int code, float value) {
    auto rows = ControlsOf(device.Kind());
    for (size_t i = 0; i < rows.size(); ++i)
        if (rows[i].code == code) return InputSystem::Feed(*device.Controls()[i], value);
}

void FeedGamepad(SDL_JoystickID id, int code, float value) {
    if (auto found = gamepads.find(id); found != gamepads.end()) Feed(*found->second, code, value);
}

std::string_view ModelName(SDL_GameController* controller) {
    switch (SDL_GameControllerGetType(controller)) {
    case SDL_CONTROLLER_TYPE_PS3: return "playstation3";
    case SDL_CONTROLLER_TYPE_PS4: return "playstation4";
    case SDL_CONTROLLER_TYPE_PS5: return "playstation5";
    case SDL_CONTROLLER_TYPE_NINTENDO_SWITCH_PRO: return "switchpro";
    default: return "xbox";
    }
}

void OpenGamepad(int index) {
    SDL_GameController* controller = SDL_GameControllerOpen(index);
    if (!controller) {
        LogWarning("a gamepad can't be opened: {}", SDL_GetError());
        return;
    }
    // The index only counts the gamepads plugged in at the moment, while the instance number stays
    // with this one until it is removed. Later events carry that number, so it is the key.
    SDL_JoystickID id = SDL_JoystickInstanceID(SDL_GameControllerGetJoystick(controller));
    if (gamepads.contains(id)) return;
    gamepads[id] = &InputSystem::ConnectGamepad(ModelName(controller));
}

void CloseGamepad(SDL_JoystickID id) {
    // A gamepad that couldn't be opened has no entry, and its removal is ignored.
    auto found = gamepads.find(id);
    if (found == gamepads.end()) return;
    SDL_GameControllerClose(SDL_GameControllerFromInstanceID(id));
    InputSystem::Disconnect(*found->second);
    gamepads.erase(found);
}

// Sticks report down as positive, the game counts up.
float AxisValue(const SDL_ControllerAxisEvent& event) {
    // SDL's range is lopsided: -32768 / 32767 falls just short of -1 on the far side and is cut to
    // -1, while 32767 gives exactly 1.
    float value = std::max(event.value / 32767.0f, -1.0f);
    bool vertical = event.axis == SDL_CONTROLLER_AXIS_LEFTY || event.axis == SDL_CONTROLLER_AXIS_RIGHTY;
    return vertical ? -value : value;
}

// SDL makes capitals of English letters only. The others of Europe stand 32 places before the small ones, too.
SDL_Keycode CapitalOf(SDL_Keycode letter) {
    const auto isBetween = [letter](SDL_Keycode first, SDL_Keycode last) { return letter >= first && letter <= last; };
    // 0xe9 (é) becomes 0xc9 (É). 0xf7 is the division sign in the midst of the letters and stays
    // as it is.
    const bool isSmall =
        (isBetween(0xe0, 0xfe) && letter != 0xf7) || isBetween(0x3b1, 0x3c9) || isBetween(0x430, 0x44f);
    return isSmall ? letter - 32 : letter;
}

// Each notch is a press and a release.
void TurnWheel(int notches) {
    // For -3 notches wheelDown is pressed and released three times. Without the release between
    // them the second press would bring an unchanged value, which InputSystem ignores. With 0
    // notches nothing is fed.
    InputControl& control = *InputSystem::Mouse().Find(notches > 0 ? "wheelUp" : "wheelDown");
    for (int i = 0; i < std::abs(notches); ++i) {
        InputSystem::Feed(control, 1);
        InputSystem::Feed(control, 0);
    }
}

} // namespace

SdlInput::SdlInput(const Window& window) : window(window) {
    // The hint has to be set before the gamepad events that it shapes, so it precedes the start of
    // the subsystem.
    SDL_SetHint(SDL_HINT_GAMECONTROLLER_USE_BUTTON_LABELS, "0"); // buttons are called by their place
    if (SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER) != 0) LogWarning("no gamepads: {}", SDL_GetError());
    NameKeys();
}

SdlInput::~SdlInput() {
    for (auto [id, device] : gamepads)
        SDL_GameControllerClose(SDL_GameControllerFromInstanceID(id));
    gamepads.clear();
    SDL_QuitSubSystem(SDL_INIT_GAMECONTROLLER);
}

// Letters stand elsewhere on other keyboards: prompts show what is printed on the key.
void SdlInput::NameKeys() {
    auto rows = ControlsOf(DeviceKind::Keyboard);
    for (size_t i = 0; i < rows.size(); ++i) {
        // Tests the table's name, not the one shown now: a key renamed to a letter of two bytes is
        // still found at the next change of layout. Longer names such as those of words stay, and
        // so does the number pad.
        if (rows[i].displayName.size() != 1 || rows[i].name.starts_with("numpad")) continue;
        std::string printed =
            SDL_GetKeyName(CapitalOf(SDL_GetKeyFromScancode(static_cast<SDL_Scancode>(rows[i].code))));
        if (!printed.empty()) InputSystem::Keyboard().Controls()[i]->SetDisplayName(printed);
    }
}

static void PlacePointer(Vector2 share) {
    InputSystem::PlacePointer(
        {share.x * static_cast<float>(Screen::Width()), share.y * static_cast<float>(Screen::Height())});
}

void SdlInput::Handle(const SDL_Event& event) {
    switch (event.type) {
    case SDL_KEYDOWN:
    case SDL_KEYUP:
        // Repeats are dropped because after ReleaseAll a key still held down would otherwise count
        // as pressed anew.
        if (!event.key.repeat)
            Feed(InputSystem::Keyboard(), event.key.keysym.scancode, event.type == SDL_KEYDOWN ? 1 : 0);
        break;
    case SDL_KEYMAPCHANGED: NameKeys(); break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        Feed(InputSystem::Mouse(), event.button.button, event.type == SDL_MOUSEBUTTONDOWN ? 1 : 0);
        break;
    case SDL_MOUSEWHEEL: TurnWheel(event.wheel.y); break;
    case SDL_MOUSEMOTION:
        // SDL counts downwards, the game upwards: a move up by 5 arrives as yrel -5 and is passed
        // on as 5.
        InputSystem::MoveMouse({static_cast<float>(event.motion.xrel), static_cast<float>(-event.motion.yrel)});
        PlacePointer(window.ToShare(event.motion.x, event.motion.y));
        break;
    // Here `which` is an index among the plugged-in gamepads; in the other gamepad events it is
    // the instance number.
    case SDL_CONTROLLERDEVICEADDED: OpenGamepad(event.cdevice.which); break;
    case SDL_CONTROLLERDEVICEREMOVED: CloseGamepad(event.cdevice.which); break;
    case SDL_CONTROLLERBUTTONDOWN:
    case SDL_CONTROLLERBUTTONUP:
        FeedGamepad(event.cbutton.which, event.cbutton.button, event.type == SDL_CONTROLLERBUTTONDOWN ? 1 : 0);
        break;
    case SDL_CONTROLLERAXISMOTION:
        // Axes are numbered from 0 like buttons, so they are moved behind the last button: axis 0
        // gets the code SDL_CONTROLLER_BUTTON_MAX.
        FeedGamepad(event.caxis.which, SDL_CONTROLLER_BUTTON_MAX + event.caxis.axis, AxisValue(event.caxis));
        break;
    default: break;
    }
}

} // namespace engine
