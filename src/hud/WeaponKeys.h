#pragma once

#include "entities/ItemIndex.h"
#include "hud/UiTexts.h"
#include "input/InputManager.h"

#include <string>
#include <utility>

// What draws each weapon. Knife and quiet pistol share the key of the pipe and of the pistol.
inline constexpr std::pair<PlayerAction, int32_t> WeaponKeys[] = {
    {PlayerAction::Weapon1, 41}, {PlayerAction::Weapon2, 43}, {PlayerAction::Weapon3, 45}, {PlayerAction::Weapon4, 46},
    {PlayerAction::Weapon5, 47}, {PlayerAction::Weapon6, 48}, {PlayerAction::Weapon7, 49}, {PlayerAction::Weapon8, 50},
};

// With its key before it; a gamepad has none.
inline std::string WeaponNameWithKey(int32_t item, const std::string& name) {
    if (item == ItemIndex::Knife) item = ItemIndex::Pipe;
    for (const auto& [key, weapon] : WeaponKeys)
        if (weapon == item && !Input().UsesGamepad()) return ControlSigns(Input().Button(key)) + "  " + name;
    return name;
}
