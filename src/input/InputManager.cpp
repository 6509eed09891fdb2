/*
 * Sorts the actions of both maps into axis and button states, follows which device is in use, and
 * lists actions for the controls pages and for shops. Pushes and device changes reach it through
 * two listeners and end in SetCurrentDevice, which also shows or hides the cursor.
 */
#include "input/InputManager.h"

#include "engine/input/InputSystem.h"
#include "engine/Routine.h"
#include "engine/Screen.h"
#include "input/PlayerAction.h"

using engine::DeviceKind;
using engine::InputSystem;

InputManager::InputManager() {
    for (const auto& action : actions.GetPlayerMap().Actions()) {
        // The axes must come first in the player's map: Axis uses the enum value as it is, and
        // Button subtracts the number of axes. With 2 axes, action 5 is playerButtons[3]. A deque
        // suits states that can be neither copied nor moved.
        if (action->Kind() == engine::ActionKind::Axis) axes.emplace_back(*action);
        else playerButtons.emplace_back(*action);
    }
    for (const auto& action : actions.GetMenuMap().Actions())
        uiButtons.emplace_back(*action);
    actions.Enable();

    controlListener =
        InputSystem::AnyControlPushed().Add([this](engine::InputControl& control) { OnAnyControlPushed(control); });
    deviceListener = InputSystem::DeviceChanged().Add(
        [this](engine::InputDevice& device, engine::DeviceChange change) { OnDeviceChange(device, change); });
}

InputManager::~InputManager() {
    // The listeners and the routine hold `this`, so they must end before it does.
    InputSystem::AnyControlPushed().Remove(controlListener);
    InputSystem::DeviceChanged().Remove(deviceListener);
    engine::Routines().StopAll(this);
}

ButtonState& InputManager::Button(PlayerAction action) {
    // For an axis the subtraction wraps round to a huge number, and at() throws instead of giving
    // a wrong button.
    return playerButtons.at(static_cast<size_t>(action) - axes.size());
}

Vector2 InputManager::GetPointerPosition() const {
    return InputSystem::PointerPosition();
}

engine::InputDevice& InputManager::GetCurrentDevice() {
    if (!currentDevice) currentDevice = &InputSystem::Keyboard(); // a gamepad may lie there unused
    return *currentDevice;
}

bool InputManager::UsesGamepad() {
    return GetCurrentDevice().Kind() == engine::DeviceKind::Gamepad;
}

void InputManager::SetCurrentDevice(engine::InputDevice& device) {
    engine::InputDevice& chosen = device.Kind() == DeviceKind::Mouse ? InputSystem::Keyboard() : device;
    if (&chosen == currentDevice) return;
    currentDevice = &chosen;
    bool locked = engine::Screen::CursorLocked();
    // Going back to the keyboard shows the cursor just when it isn't locked, so play with a locked
    // cursor stays without one.
    if (chosen.Kind() == DeviceKind::Gamepad) engine::Screen::ShowCursor(false, locked);
    else if (!locked) engine::Screen::ShowCursor(true, false);
}

void InputManager::OnAnyControlPushed(engine::InputControl& control) {
    if (&control.Device() != &GetCurrentDevice()) SetCurrentDevice(control.Device());
}

void InputManager::OnDeviceChange(engine::InputDevice& device, engine::DeviceChange change) {
    // Holds even if another device has come into use meanwhile.
    if (change == engine::DeviceChange::Reconnected && &device == lostDevice) return SetCurrentDevice(device);
    if (change != engine::DeviceChange::Removed || &device != &GetCurrentDevice()) return;
    lostDevice = &device;
    SetCurrentDevice(InputSystem::Keyboard());
    // Comes last, so that listeners already find the keyboard as the current device.
    deviceLost();
}

void InputManager::ForgetPresses() {
    for (std::deque<ButtonState>* buttons : {&playerButtons, &uiButtons})
        for (ButtonState& button : *buttons) {
            // A disabled action is passed over, or Enable below would turn it on.
            if (!button.PressedThisFrame() || !button.action.IsEnabled()) continue;
            button.action.Disable();
            button.action.Enable(); // it hears of a control that is down only after its release
        }
}

void InputManager::EnableMenuSoon() {
    // `this` is the owner by which the destructor stops the routine.
    engine::Routines().Start(EnableMenuInNextFrame(), this);
}

engine::Routine InputManager::EnableMenuInNextFrame() {
    co_await engine::EndOfFrame{};
    co_await engine::NextFrame{};
    actions.GetMenuMap().Enable();
}

namespace {

using enum ControlTab;
enum class Usable { Always, NotInShops };
using enum Usable;

struct Listing {
    PlayerAction action;
    ControlTab tab;
    Usable when;
};
constexpr Listing Listings[] = {
#define PLAYER_ACTION(name, kind, key, pad, tab, when) {PlayerAction::name, tab, when},
#include "input/PlayerActions.inc"
};

template <class Matches> std::vector<PlayerAction> Actions(const Matches& matches) {
    std::vector<PlayerAction> found;
    for (const Listing& listing : Listings)
        if (matches(listing)) found.push_back(listing.action);
    return found;
}

} // namespace

std::vector<PlayerAction> InputManager::ActionsOn(ControlTab tab) {
    return Actions([=](const Listing& listing) { return listing.tab == tab; });
}

std::vector<PlayerAction> InputManager::GamepadPageActions() {
    using enum PlayerAction;
    // Written by hand: a new action in the .inc file doesn't appear here by itself.
    return {Use,         Crouch,  Jump,    Run,       Attack,     Reload, NextWeapon,        PreviousWeapon, Inventory,
            WeaponWheel, Holster, Journal, TalkFirst, TalkSecond, Lamp,   SwitchVisualStyle, QuickSave,      QuickLoad};
}

std::vector<PlayerAction> InputManager::PlayOnlyActions() {
    return Actions([](const Listing& listing) { return listing.when == NotInShops; });
}
