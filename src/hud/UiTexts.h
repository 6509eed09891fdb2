#pragma once

#include <initializer_list>
#include <string>
#include <string_view>

class ActionState;
struct ItemDef;

namespace engine {
class InputDevice;
}

// The interface's text for a key in the language in use, or the key itself when there is none.
std::string UiText(std::string_view key);
// The same, or what a gamepad's player reads in its place: the text of `KEY_GAMEPAD`, where there is one.
std::string UiTextForDevice(std::string_view key);
// The same of another table, such as `InventoryTexts`.
std::string TextOf(std::string_view table, std::string_view key);
// `AMBER` of `shop_amber_5`, the key of its name.
std::string PartOfGame(std::string_view map);
// What an item is called, and a weapon with its key before it; a gamepad has none.
std::string ItemText(const ItemDef& item);
std::string WeaponTextWithKey(const ItemDef& weapon);
// The controls of a device that do an action, as signs.
std::string ControlSigns(const ActionState& state, const engine::InputDevice* device);
// Those of the device in use.
std::string ControlSigns(const ActionState& state);
// The device's text with `{key}` in it replaced by the controls that do an action.
std::string UiTextWithKey(std::string_view key, const ActionState& state);
// In one line, with gaps between them.
std::string SideBySide(std::initializer_list<std::string> texts);
