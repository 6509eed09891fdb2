#pragma once

#include "foundation/Service.h"
#include "foundation/Vector.h"
#include "input/ActionState.h"
#include "input/GameInputActions.h"

#include <deque>
#include <functional>
#include <vector>

namespace engine {
enum class DeviceChange;
class Routine;
} // namespace engine

// Of the keyboard page.
enum class ControlTab { Nowhere, Moving, Dealing, Fighting, Other };

// What the player does, on whatever device: `Input().Button(PlayerAction::Jump).PressedThisFrame()`.
class InputManager {
public:
    // All actions are enabled from the start.
    InputManager();
    ~InputManager();
    InputManager(const InputManager&) = delete;
    InputManager& operator=(const InputManager&) = delete;

    GameInputActions& GetActions() { return actions; }
    ButtonState& Button(PlayerAction action);
    ButtonState& Button(UiAction action) { return uiButtons[static_cast<size_t>(action)]; }

    // -1 to 1, from the gamepad's sticks. Keys are buttons, and the mouse is read by itself.
    float Axis(PlayerAction action) const { return axes[static_cast<size_t>(action)].GetValue(); }
    // In pixels from the lower left corner.
    Vector2 GetPointerPosition() const;

    // The keyboard or the gamepad on which something was pressed last; prompts name its controls.
    engine::InputDevice& GetCurrentDevice();
    void SetCurrentDevice(engine::InputDevice& device);
    bool UsesGamepad();

    // What was pressed in this frame counts for the game only after its release: for presses that close a menu.
    void ForgetPresses();
    // Gives the menu its actions back in the next frame, so that the press which ends a rebinding isn't taken for
    // another one.
    void EnableMenuSoon();

    // Whether a menu takes what is pressed; the menus answer.
    std::function<bool()> isMenuOpen = [] { return false; };
    engine::Event<> deviceLost; // the one in use

    // The rows of the controls pages.
    static std::vector<PlayerAction> ActionsOn(ControlTab tab);
    static std::vector<PlayerAction> GamepadPageActions();
    // What has no use in a shop.
    static std::vector<PlayerAction> PlayOnlyActions();

    // The place of the binding that a row of the keyboard page or of the gamepad page changes; -1 when the action has
    // none there.
    static int FindBinding(const engine::InputAction& action, bool onGamepad);

    // The player's bindings. A file with a mistake is refused as a whole and kept under another name.
    void LoadBindingOverrides();
    bool SaveBindingOverrides();

private:
    void OnAnyControlPushed(engine::InputControl& control);
    void OnDeviceChange(engine::InputDevice& device, engine::DeviceChange change);
    engine::Routine EnableMenuInNextFrame();

    GameInputActions actions;
    std::deque<AxisState> axes; // the first actions of the player's map
    std::deque<ButtonState> playerButtons, uiButtons;
    engine::InputDevice* currentDevice = nullptr;
    engine::InputDevice* lostDevice = nullptr; // that was in use; when it comes back, it is again
    int controlListener = 0, deviceListener = 0;
};

inline InputManager& Input() {
    return The<InputManager>();
}
