#pragma once

#include "engine/input/InputActionMap.h"

#include <array>
#include <cstdint>

enum class PlayerAction : int32_t;
enum class UiAction : int32_t;

// The game's whole input: what the player does in a level, and what the menus listen to.
class GameInputActions {
public:
    GameInputActions();

    engine::InputActionMap& GetPlayerMap() { return player; }
    engine::InputActionMap& GetMenuMap() { return ui; }
    engine::InputAction& Get(PlayerAction action) const { return *player.Actions()[static_cast<size_t>(action)]; }
    engine::InputAction& Get(UiAction action) const { return *ui.Actions()[static_cast<size_t>(action)]; }

    std::array<engine::InputActionMap*, 2> Maps() { return {&player, &ui}; }
    void Enable();

private:
    engine::InputActionMap player{"Player"}, ui{"UI"};
};
