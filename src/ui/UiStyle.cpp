/*
 * Draws the pieces that menus and HUD share: selection bar, tab signs, readout plate and panel.
 * The functions keep nothing between calls; places are in canvas units, and what is drawn later
 * lies over what came before.
 */
#include "ui/UiStyle.h"

#include "engine/input/InputDevice.h"
#include "engine/ui/Painter.h"
#include "game/Services.h"
#include "input/InputManager.h"
#include "ui/UiTexts.h"

engine::Rect UiStyle::ColumnOf(engine::Rect canvas) {
    // Measured from the centre: a canvas 1920 wide puts the column at 160, one 2560 wide at 480.
    constexpr float Shift = 800, Width = 1040; // on wide screens it doesn't move to the edge
    return {canvas.Centre().x - Shift, 0, Width, canvas.height};
}

void UiStyle::DrawSelected(engine::Painter& painter, engine::Rect place) {
    constexpr float BarWidth = 5;
    painter.Fill(place, UiBlinkClock::WithAlpha(Accent, 0.38f), UiBlinkClock::WithAlpha(Accent, 0));
    painter.Fill({place.x, place.y, BarWidth, place.height}, Accent);
}

void UiStyle::DrawTabSigns(engine::Painter& painter, engine::Rect tabs) {
    constexpr float Width = 70;
    // Only a gamepad gets signs. They stand outside the tabs, 70 units on either side, so the
    // caller must leave that room.
    if (Input().GetCurrentDevice().Kind() != engine::DeviceKind::Gamepad) return;
    painter.Draw(ControlSigns(Input().Button(UiAction::HintA)), {tabs.x - Width, tabs.y, Width, tabs.height},
                 {.size = SmallText, .align = engine::TextAlign::Centre});
    painter.Draw(ControlSigns(Input().Button(UiAction::HintB)), {tabs.Right(), tabs.y, Width, tabs.height},
                 {.size = SmallText, .align = engine::TextAlign::Centre});
}

void UiStyle::DrawReadoutPlate(engine::Painter& painter, bool isOnRight) {
    constexpr float Width = 600, Height = 112;
    constexpr Color Dark{0, 0, 0, 0.5f}, Clear{0, 0, 0, 0};
    const engine::Rect canvas = painter.Canvas();
    // On a canvas 1080 high the plate begins at 1080 - 48 - 96 = 936 and ends at 1048.
    const engine::Rect plate{isOnRight ? canvas.Right() - Width : 0, canvas.Bottom() - Margin - 96, Width, Height};
    // The colours change places with the side, so the dark end is at the edge of the screen.
    painter.Fill(plate, isOnRight ? Clear : Dark, isOnRight ? Dark : Clear);
}

void UiStyle::DrawPanel(engine::Painter& painter, engine::Rect place) {
    constexpr float EdgeHeight = 3;
    painter.FillDown(place, {0.085f, 0.075f, 0.065f, 0.95f}, {0.035f, 0.032f, 0.03f, 0.95f});
    painter.Fill({place.x, place.y, place.width, EdgeHeight}, Accent);
}
