/*
 * Draws the readouts for money, health, companions and key items. Each keeps the values last given
 * to it and works out its place anew from the lower edge of the canvas, so the offsets there have
 * to be changed together if one readout is to move. The companions and key items are laid out from
 * left to right, and one that isn't shown takes up no room.
 */
#include "hud/elements/HudReadouts.h"

#include "assets/HudSpriteRegistry.h"
#include "combat/items/ItemTable.h"
#include "hud/elements/HudNumber.h"
#include "hud/HudController.h"
#include "hud/UiStyle.h"

#include <algorithm>

using engine::Painter;
using engine::Rect;

void HudNumberDisplay::Draw(Painter& painter, bool richStyle) const {
    const float top = painter.Canvas().Bottom() - UiStyle::Margin - 156;
    const Color colour = richStyle ? UiStyle::Readout : UiStyle::PlainReadout;
    constexpr int32_t Coin = 99;
    if (const engine::Sprite* coin = HudWidgets().sprites.Get(Coin, richStyle))
        painter.Draw(*coin, {UiStyle::Margin, top, 36, 36});
    // The negative slant lets the plain digits sink to the right, until the last stands 10 lower
    // than the place itself.
    HudNumber{{UiStyle::Margin + 50, top, 160, 36}, 36, colour, engine::TextAlign::Left, -10}.Draw(painter, value,
                                                                                                   richStyle);
}

void HudHealthDisplay::Set(int32_t newHealth, int32_t newMaximum) {
    health = newHealth;
    maximum = newMaximum;
}

void HudHealthDisplay::Draw(Painter& painter, bool richStyle) const {
    constexpr int32_t lowestShown = -99;
    constexpr float arm = 18, halfWidth = 6;
    // Where the blink clock has no colour for this health, the usual one serves for cross, number
    // and line alike.
    const Color colour = UiBlinkClock::ColourForValue(health).value_or(UiStyle::Readout);
    const Rect place{UiStyle::Margin, painter.Canvas().Bottom() - UiStyle::Margin - 80, 200, 64};
    UiStyle::DrawReadoutPlate(painter, false);
    const Vector2 cross{place.x + arm, place.Centre().y};
    painter.Fill(Rect::Around(cross, 2 * arm, 2 * halfWidth), colour);
    painter.Fill(Rect::Around(cross, 2 * halfWidth, 2 * arm), colour);
    HudNumber{{place.x + 52, place.y, place.width - 52, place.height},
              UiStyle::NumberText,
              colour,
              engine::TextAlign::Left,
              -10}
        .Draw(painter, std::max(health, lowestShown), richStyle);
    // how much of it is left, under the number
    const float part = maximum > 0 ? Mathf::Clamp01(static_cast<float>(health) / static_cast<float>(maximum)) : 0;
    const Rect line{place.x, place.Bottom() + 10, place.width, 6};
    painter.Fill(line, UiStyle::Plate);
    // With 30 of 120 a quarter of the line is filled. Health below 0 or a maximum of 0 leaves it
    // empty.
    painter.Fill(line.Part(0, 0, part, 1), colour);
}

void HudCompanionBars::Draw(Painter& painter, bool richStyle) const {
    constexpr int32_t fightSign = 42, waitSign = 43, emptiestGauge = 44, fullGauge = 54; // pictures
    constexpr float stepHealth = 20, size = 84;
    const Rect canvas = painter.Canvas();
    // Two gauges stand on either side of the middle; a single one stands to the left of it.
    Rect place{canvas.Centre().x - size, canvas.Bottom() - UiStyle::Margin - size, size, size};
    const auto draw = [&](int32_t number, Color colour) {
        if (const engine::Sprite* sprite = HudWidgets().sprites.Get(number, richStyle))
            painter.Draw(*sprite, place, colour);
    };
    for (const Bar& bar : bars) {
        if (!bar.isShown) continue;
        // A gauge picture stands for 20 points: 50 gives 2 steps and picture 46. Full health adds
        // far too many steps on purpose, and the limit below brings them back to 54, whatever the
        // maximum is.
        const int32_t steps = bar.health >= bar.maximum ? fullGauge : static_cast<int32_t>(bar.health / stepHealth);
        draw(std::min(emptiestGauge + steps, fullGauge), Color::White);
        const Color alarm = richStyle ? Color::Red : Color::White;
        // The sign lies over the gauge, so it is drawn after it: steady for a companion who was
        // sent, blinking for one who fights.
        if (bar.state == CompanionState::Sent) draw(fightSign, alarm);
        if (bar.state == CompanionState::Fights)
            draw(fightSign, UiBlinkClock::WithAlpha(alarm, UiBlinkClock::SlowBlink()));
        if (bar.state == CompanionState::Waits) draw(waitSign, richStyle ? UiStyle::Waiting : Color::White);
        place.x += size;
    }
}

void HudInventoryBar::SetInventory(const std::array<int32_t, 256>& counts) {
    // The counts are indexed by item, the flags by position in slots, which is also the order of
    // the pictures.
    for (size_t i = 0; i < slots.size(); ++i)
        isCarried[i] = counts[slots[i]] != 0;
}

void HudInventoryBar::Draw(Painter& painter, bool richStyle) const {
    constexpr float cell = 56;
    Rect place{UiStyle::Margin, painter.Canvas().Bottom() - UiStyle::Margin - 220, cell - 8, cell - 8};
    for (size_t i = 0; i < slots.size(); ++i) {
        if (!isCarried[i]) continue;
        const engine::Sprite* icon = HudWidgets().sprites.Get(ItemTable::GetByIndex(slots[i])->iconId, richStyle);
        if (icon) painter.Draw(*icon, Painter::Fit(*icon, place));
        // Moves on only after a carried item, so that the row has no gaps.
        place.x += cell;
    }
}
