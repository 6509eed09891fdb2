/*
 * Turns keys, items and controls into the words that the player reads. The lookups come down to
 * `TextOf`, which falls back to the key itself, so a text that is missing shows up by its key.
 * `Input()` says which device is in use, and that decides between variants of a text and how
 * controls are written.
 */
#include "hud/UiTexts.h"

#include "combat/items/ItemDef.h"
#include "engine/input/InputDevice.h"
#include "engine/Localization.h"
#include "foundation/Numbers.h"
#include "input/InputManager.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

std::string TextOf(std::string_view table, std::string_view key) {
    const auto texts = engine::Localization::GetTable(table);
    const std::string* text = texts->GetEntry(key);
    return text ? *text : std::string(key);
}

std::string UiText(std::string_view key) {
    return TextOf("UiTexts", key);
}

std::string UiTextForDevice(std::string_view key) {
    if (Input().UsesGamepad())
        if (const auto* text = engine::Localization::GetTable("UiTexts")->GetEntry(std::string(key) + "_GAMEPAD"))
            return *text;
    return UiText(key);
}

std::string PartOfGame(std::string_view map) {
    // The number goes first, then what stands before the name: `shop_amber_5`, `shop_amber`,
    // `amber`.
    map = map.substr(0, map.rfind('_'));
    return ToUpper(map.substr(map.rfind('_') + 1)); // from the start when there is no other
}

std::string ItemText(const ItemDef& item) {
    return TextOf("InventoryTexts", "ITEM_" + ToUpper(item.name));
}

std::string WeaponTextWithKey(const ItemDef& weapon) {
    const bool hasKey = weapon.key && !Input().UsesGamepad();
    return (hasKey ? ControlSigns(Input().Button(*weapon.key)) + "  " : "") + ItemText(weapon);
}

// A gamepad's buttons are signs already.
std::string ControlSigns(const ActionState& state, const engine::InputDevice* device) {
    std::string text = state.BuildPromptText(device);
    const bool isNamed = device && device->Kind() != engine::DeviceKind::Gamepad;
    // Without a device, for a gamepad or with nothing bound, the text goes out untagged.
    if (!isNamed || state.GetFirstControlName(device).empty()) return text;
    // Each control gets a tag of its own: `Q / E` becomes `<key=Q> / <key=E>`, the outer ends
    // being added below.
    ReplaceAll(text, " / ", "> / <key=");
    return "<key=" + text + ">";
}

std::string ControlSigns(const ActionState& state) {
    return ControlSigns(state, &Input().GetCurrentDevice());
}

std::string UiTextWithKey(std::string_view key, const ActionState& state) {
    std::string text = UiTextForDevice(key);
    ReplaceAll(text, "{key}", ControlSigns(state));
    return text;
}

std::string SideBySide(std::initializer_list<std::string> texts) {
    return fmt::format("{}", fmt::join(texts, "     "));
}
