/*
 * Gives menus and readouts their common look: warning colours, colour tags, the menu column and
 * the plates, bars and signs drawn on it. The functions keep no state of their own and draw with
 * the painter they are given.
 */
#include "hud/UiStyle.h"

#include "engine/ui/Painter.h"
#include "hud/Blink.h"
#include "hud/UiTexts.h"
#include "input/InputManager.h"
#include "input/UiAction.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>

// Above the low mark the colour is steady, down to half of it the blink is slow, and below that
// fast. With a mark of 40, 41 is steady, 21 blinks slowly and 20 fast.
Colour UiStyle::WarningColour(int32_t count, int32_t low) {
    if (count > low) return Readout;
    return Colour::Red.WithAlpha(count > low / 2 ? Blink::Slow() : Blink::Fast());
}

std::string UiStyle::ColourTag(Colour colour) {
    // Clamping keeps each channel at two hex digits; 0.5 becomes 128, or 80.
    const auto byte = [](float channel) { return static_cast<int>(std::lround(Clamp01(channel) * 255)); };
    return fmt::format("<color=#{:02X}{:02X}{:02X}>", byte(colour.r), byte(colour.g), byte(colour.b));
}

engine::Rect UiStyle::ColumnOf(engine::Rect canvas) {
    constexpr float shift = 800, width = 1040; // on wide screens it doesn't move to the edge
    return {std::max(canvas.Centre().x - shift, Margin), 0, width, canvas.height};
}

void UiStyle::DrawSelected(engine::Painter& painter, engine::Rect place) {
    constexpr float barWidth = 5;
    painter.Fill(place, Accent.WithAlpha(0.38f), Accent.WithAlpha(0));
    painter.Fill({place.x, place.y, barWidth, place.height}, Accent);
}

void UiStyle::DrawTabSigns(engine::Painter& painter, engine::Rect tabs) {
    constexpr float width = 70;
    if (!Input().UsesGamepad()) return;
    // On narrow canvases the sign is held at the left edge rather than cut off.
    painter.Draw(ControlSigns(Input().Button(UiAction::PreviousTab)),
                 {std::max(tabs.x - width, 0.0f), tabs.y, width, tabs.height},
                 {.size = SmallText, .align = engine::TextAlign::Centre});
    painter.Draw(ControlSigns(Input().Button(UiAction::NextTab)), {tabs.Right(), tabs.y, width, tabs.height},
                 {.size = SmallText, .align = engine::TextAlign::Centre});
}

void UiStyle::DrawReadoutPlate(engine::Painter& painter, bool isOnRight) {
    constexpr float width = 440, edge = 160, height = 112;
    constexpr Colour dark{0, 0, 0, 0.72f}, clear{0, 0, 0, 0}; // lava behind it is darker than the numbers
    const engine::Rect canvas = painter.Canvas();
    const engine::Rect plate{isOnRight ? canvas.Right() - width : 0, canvas.Bottom() - Margin - 96, width, height};
    painter.Fill(plate, dark);
    // The soft edge lies on the inner side, towards the middle of the screen, and its gradient
    // runs from left to right, so the colours swap with the side.
    if (isOnRight) painter.Fill({plate.x - edge, plate.y, edge, height}, clear, dark);
    else painter.Fill({plate.Right(), plate.y, edge, height}, dark, clear);
}

void UiStyle::DrawPanel(engine::Painter& painter, engine::Rect place) {
    constexpr float edgeHeight = 3;
    painter.FillDown(place, {0.085f, 0.075f, 0.065f, 0.95f}, {0.035f, 0.032f, 0.03f, 0.95f});
    painter.Fill({place.x, place.y, place.width, edgeHeight}, Accent);
}
