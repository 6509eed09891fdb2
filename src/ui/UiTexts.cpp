/*
 * Finds texts by table and key. A key without an entry is returned as the text itself, so a gap
 * shows on screen instead of failing.
 */
#include "ui/UiTexts.h"

#include "engine/Localization.h"
#include "game/Services.h"
#include "input/InputManager.h"

std::string TextOf(std::string_view table, std::string_view key) {
    const auto texts = engine::Localization::GetTable(table);
    const std::string* text = texts->GetEntry(key);
    return text ? *text : std::string(key);
}

std::string UiText(std::string_view key) {
    return TextOf("UiTexts", key);
}

std::string UiTextWithKey(std::string_view key, PlayerAction action) {
    constexpr std::string_view Placeholder = "{key}";
    std::string text = UiText(key);
    const std::string controls = "[" + Input().GetPromptText(Input().Button(action)) + "]";
    // Replaces every placeholder and goes on behind the inserted text, so that isn't searched
    // again.
    for (size_t at = 0; (at = text.find(Placeholder, at)) != text.npos; at += controls.size())
        text.replace(at, Placeholder.size(), controls);
    return text;
}
