/*
 * Turns the names of controls and gamepads into what the prompts show. ControlText puts the
 * display name into lower case and tries three tables in turn, and GlyphSet looks up the device's
 * name. Both fall back on something usable, so an unknown control or gamepad needs no row.
 */
#include "input/ControlNames.h"

#include "engine/input/InputDevice.h"
#include "foundation/Numbers.h"

#include <algorithm>

namespace {

struct NameRow {
    // A row with a capital letter here would never be found, since the name sought has none.
    std::string_view displayName; // in lower case
    std::string_view replacement;
};

constexpr NameRow FixedNames[] = {
    {"numpad 0", "Num 0"},
    {"numpad 1", "Num 1"},
    {"numpad 2", "Num 2"},
    {"numpad 3", "Num 3"},
    {"numpad 4", "Num 4"},
    {"numpad 5", "Num 5"},
    {"numpad 6", "Num 6"},
    {"numpad 7", "Num 7"},
    {"numpad 8", "Num 8"},
    {"numpad 9", "Num 9"},
    {",", "Comma"},
    {".", "Period"},
    {";", "Semicolon"},
    {"'", "Quote"},
    {"[", "Left Bracket"},
    {"]", "Right Bracket"},
    {"\\", "Backslash"},
    {"=", "Equals"},
    {"`", "Backquote"},
    {"left shift", "Left Shift"},
    {"right shift", "Right Shift"},
    {"left control", "Left Ctrl"},
    {"right control", "Right Ctrl"},
    {"left alt", "Left Alt"},
    {"right alt", "Right Alt"},
    {"page up", "Page Up"},
    {"page down", "Page Down"},
    {"caps lock", "Caps Lock"},
    {"num lock", "Num Lock"},
    {"scroll lock", "Scroll Lock"},
    {"print screen", "Print Screen"},
    {"back", "Mouse Back"},
    {"forward", "Mouse Forward"},
};

// Display names that two controls share: the control's own name tells them apart.
struct SharedNameRow {
    std::string_view displayName;
    std::string_view replacement; // for a key of the number pad, or an arrow key
    std::string_view otherReplacement;
};

constexpr SharedNameRow NumpadNames[] = {
    {"enter", "Num Enter", "Enter"},
    {"/", "Num Slash", "Slash"},
    {"-", "Num Minus", "Minus"},
};

constexpr SharedNameRow ArrowNames[] = {
    {"left", "Left Arrow", "Left Mouse Button"},
    {"right", "Right Arrow", "Right Mouse Button"},
    {"up", "Up Arrow", "Mouse Wheel Up"},
    {"down", "Down Arrow", "Mouse Wheel Down"},
};

struct GlyphSetRow {
    std::string_view deviceName, glyphSet;
};

constexpr std::string_view DefaultGlyphSet = "_letters";
constexpr GlyphSetRow DeviceGlyphSuffixes[] = {
    {"playstation3", "_shapes"}, {"playstation4", "_shapes"}, {"playstation5", "_shapes"},
    {"switchpro", "_swapped"},   {"xbox", DefaultGlyphSet},
};

// Serves both kinds of row, as each has a displayName. The first match wins; nullptr when there is
// none.
template <class Row> const Row* FindRow(const Row* begin, const Row* end, std::string_view name) {
    const Row* found = std::find_if(begin, end, [&](const Row& row) { return row.displayName == name; });
    return found == end ? nullptr : found;
}

} // namespace

std::string ControlText(const engine::InputControl& control) {
    std::string name = ToLower(control.DisplayName());
    if (auto* row = FindRow(std::begin(FixedNames), std::end(FixedNames), name)) return std::string(row->replacement);
    // For `enter`, a control whose own name starts with `numpad` becomes `Num Enter`, and another
    // one `Enter`.
    if (auto* row = FindRow(std::begin(NumpadNames), std::end(NumpadNames), name))
        return std::string(control.Name().starts_with("numpad") ? row->replacement : row->otherReplacement);
    // For `left`, a control whose own name ends in `Arrow`, with the capital, becomes `Left
    // Arrow`; another one is taken for the mouse and becomes `Left Mouse Button`.
    if (auto* row = FindRow(std::begin(ArrowNames), std::end(ArrowNames), name))
        return std::string(control.Name().ends_with("Arrow") ? row->replacement : row->otherReplacement);
    // Not `name`, which has lost its capitals.
    return control.DisplayName();
}

std::string_view GlyphSet(const engine::InputDevice& gamepad) {
    // The device name must match exactly, capitals included. The views returned point to literals,
    // so a caller may keep them.
    for (const GlyphSetRow& row : DeviceGlyphSuffixes)
        if (row.deviceName == gamepad.Name()) return row.glyphSet;
    return DefaultGlyphSet;
}
