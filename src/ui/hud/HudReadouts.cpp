/*
 * Draws the lasting readouts in the lower part of the screen: a number beside a coin, the health,
 * a gauge for each companion on show, and the items carried. Set and SetInventory store what the
 * Draw methods read later, and drawing changes none of it. Each readout works out its place from
 * the canvas and the margin. richStyle goes along to the sprite registry and also picks some of
 * the colours.
 */
#include "ui/hud/HudReadouts.h"

#include "assets/HudSpriteRegistry.h"
#include "combat/items/ItemTable.h"
#include "game/Services.h"
#include "ui/hud/HudNumber.h"
#include "ui/HudController.h"
#include "ui/UiStyle.h"

#include <algorithm>

using engine::Painter;
using engine::Rect;

void HudNumberDisplay::Draw(Painter& painter, bool richStyle) const {
    const float top = painter.Canvas().Bottom() - UiStyle::Margin - 156;
    const Color colour = richStyle ? UiStyle::Readout : UiBlinkClock::palette[8];
    constexpr int32_t Coin = 99;
    if (const engine::Sprite* coin = HudWidgets().sprites.Get(Coin, richStyle))
        painter.Draw(*coin, {UiStyle::Margin, top, 36, 36});
    HudNumber{{UiStyle::Margin + 50, top, 160, 36}, 36, colour, engine::TextAlign::Left, -10}.Draw(painter, value,
                                                                                                   richStyle);
}

void HudHealthDisplay::Set(int32_t newHealth, int32_t newMaximum) {
    health = newHealth;
    maximum = newMaximum;
}

// The number may pass the maximum or fall below zero, the bar can't: 150 of 100 fills it and -20
// empties it. A maximum of 0 gives an empty bar instead of a division by zero. A health of -150 is
// written as -99.
void HudHealthDisplay::Draw(Painter& painter, bool richStyle) const {
    constexpr int32_t LowestShown = -99;
    constexpr float Arm = 18, HalfWidth = 6;
    const Color colour = UiBlinkClock::ColourForValue(health).value_or(UiStyle::Readout);
    const Rect place{UiStyle::Margin, painter.Canvas().Bottom() - UiStyle::Margin - 80, 200, 64};
    UiStyle::DrawReadoutPlate(painter, false);
    const Vector2 cross{place.x + Arm, place.Centre().y};
    painter.Fill(Rect::Around(cross, 2 * Arm, 2 * HalfWidth), colour);
    painter.Fill(Rect::Around(cross, 2 * HalfWidth, 2 * Arm), colour);
    HudNumber{{place.x + 52, place.y, place.width - 52, place.height},
              UiStyle::NumberText,
              colour,
              engine::TextAlign::Left,
              -10}
        .Draw(painter, std::max(health, LowestShown), richStyle);
    // how much of it is left, under the number
    const float part = maximum > 0 ? Mathf::Clamp01(static_cast<float>(health) / static_cast<float>(maximum)) : 0;
    const Rect line{place.x, place.Bottom() + 10, place.width, 6};
    painter.Fill(line, UiStyle::Plate);
    painter.Fill(line.Part(0, 0, part, 1), colour);
}

void HudCompanionBars::Draw(Painter& painter, bool richStyle) const {
    constexpr int32_t FightSign = 42, WaitSign = 43, EmptiestGauge = 44, FullGauge = 54; // pictures
    constexpr float StepHealth = 20, Size = 84;
    const Rect canvas = painter.Canvas();
    Rect place{canvas.Centre().x - Size, canvas.Bottom() - UiStyle::Margin - Size, Size, Size};
    const auto draw = [&](int32_t number, Color colour) {
        if (const engine::Sprite* sprite = HudWidgets().sprites.Get(number, richStyle))
            painter.Draw(*sprite, place, colour);
    };
    for (const Bar& bar : bars) {
        if (!bar.isShown) continue;
        // Each full 20 points is one picture further: 130 of 200 gives 6, so picture 50. At the
        // maximum, steps is set so high that the min below lands on 54, even if that maximum is
        // only 100.
        const int32_t steps = bar.health >= bar.maximum ? FullGauge : static_cast<int32_t>(bar.health / StepHealth);
        draw(std::min(EmptiestGauge + steps, FullGauge), Color::White);
        const Color alarm = richStyle ? Color::Red : Color::White;
        // The signs lie over the gauge, so they are drawn after it: steady when sent, blinking in
        // a fight.
        if (bar.state == CompanionState::Sent) draw(FightSign, alarm);
        if (bar.state == CompanionState::Fights)
            draw(FightSign, UiBlinkClock::WithAlpha(alarm, UiBlinkClock::SlowBlink()));
        if (bar.state == CompanionState::Waits) draw(WaitSign, richStyle ? UiBlinkClock::palette[19] : Color::White);
        // draw sees place by reference, so it moves on only when this companion is done. Hidden
        // bars take no room.
        place.x += Size;
    }
}

// counts goes by item index, isCarried by slot. The values in slots link the two, so they must lie
// within 0 to 255.
void HudInventoryBar::SetInventory(const std::array<int32_t, 256>& counts) {
    for (size_t i = 0; i < slots.size(); ++i)
        isCarried[i] = counts[slots[i]] != 0;
}

void HudInventoryBar::Draw(Painter& painter, bool richStyle) const {
    constexpr float Cell = 56;
    Rect place{UiStyle::Margin, painter.Canvas().Bottom() - UiStyle::Margin - 220, Cell - 8, Cell - 8};
    for (size_t i = 0; i < slots.size(); ++i) {
        if (!isCarried[i]) continue;
        const engine::Sprite* icon = HudWidgets().sprites.Get(ItemTable::GetByIndex(slots[i])->iconId, richStyle);
        if (icon) painter.Draw(*icon, Painter::Fit(*icon, place));
        // Items that aren't carried leave no gap, but a carried one without a sprite still takes
        // up its cell.
        place.x += Cell;
    }
}
