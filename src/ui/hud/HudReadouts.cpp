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
    const float top = painter.Canvas().Bottom() - UiStyle::Margin - 148;
    const Color colour = richStyle ? UiStyle::Readout : UiBlinkClock::palette[8];
    painter.Draw("$", {UiStyle::Margin, top, 24, 32}, UiStyle::OverGame(UiStyle::Text, UiStyle::Dim));
    HudNumber{{UiStyle::Margin + 24, top, 160, 32}, 32, colour, engine::TextAlign::Left, -10}.Draw(painter, value,
                                                                                                   richStyle);
}

void HudHealthDisplay::Set(int32_t newHealth, int32_t newMaximum) {
    health = newHealth;
    maximum = newMaximum;
}

void HudHealthDisplay::Draw(Painter& painter, bool richStyle) const {
    constexpr int32_t LowestShown = -99;
    constexpr float Arm = 15, HalfWidth = 5;
    const Color colour = UiBlinkClock::ColourForValue(health).value_or(UiStyle::Readout);
    const Rect place{UiStyle::Margin, painter.Canvas().Bottom() - UiStyle::Margin - 64, 180, 64};
    const Vector2 cross{place.x + Arm, place.Centre().y};
    painter.Fill(Rect::Around(cross, 2 * Arm, 2 * HalfWidth), colour);
    painter.Fill(Rect::Around(cross, 2 * HalfWidth, 2 * Arm), colour);
    HudNumber{{place.x + 44, place.y, place.width - 44, place.height},
              UiStyle::NumberText,
              colour,
              engine::TextAlign::Left,
              -10}
        .Draw(painter, std::max(health, LowestShown), richStyle);
    // how much of it is left, under the number
    const float part = maximum > 0 ? Mathf::Clamp01(static_cast<float>(health) / static_cast<float>(maximum)) : 0;
    const Rect line{place.x, place.Bottom() + 8, place.width, 4};
    painter.Fill(line, UiStyle::Plate);
    painter.Fill(line.Part(0, 0, part, 1), colour);
}

void HudCompanionBars::Draw(Painter& painter, bool richStyle) const {
    constexpr float StepHealth = 20, Width = 150, Gap = 24;
    constexpr int32_t Steps = 11;
    const Rect canvas = painter.Canvas();
    float left = canvas.Centre().x - Width - Gap / 2;
    for (const Bar& bar : bars) {
        const Rect place{left, canvas.Bottom() - UiStyle::Margin - 10, Width, 10};
        left += Width + Gap;
        if (!bar.isShown) continue;
        const int32_t filled =
            bar.health >= bar.maximum ? Steps : std::clamp(static_cast<int32_t>(bar.health / StepHealth) + 1, 1, Steps);
        for (int32_t step = 0; step < Steps; ++step) {
            const float from = static_cast<float>(step) / Steps, to = static_cast<float>(step + 1) / Steps;
            const Rect cell = place.Part(from, 0, to, 1);
            painter.Fill({cell.x, cell.y, cell.width - 2, cell.height},
                         step < filled ? UiStyle::Readout : UiStyle::Plate);
        }
        const Rect mark{place.x, place.y - 30, place.width, 26};
        const Color alarm = richStyle ? Color::Red : Color::White;
        const auto draw = [&](const char* sign, Color colour) {
            painter.Draw(sign, mark,
                         UiStyle::OverGame(UiStyle::Text, colour, engine::TextAlign::Centre, engine::FontWeight::Bold));
        };
        if (bar.state == CompanionState::Sent) draw("!", alarm);
        if (bar.state == CompanionState::Fights) draw("!", UiBlinkClock::WithAlpha(alarm, UiBlinkClock::SlowBlink()));
        if (bar.state == CompanionState::Waits) draw("...", UiStyle::Plain);
    }
}

void HudInventoryBar::SetInventory(const std::array<int32_t, 256>& counts) {
    for (size_t i = 0; i < slots.size(); ++i)
        isCarried[i] = counts[slots[i]] != 0;
}

void HudInventoryBar::Draw(Painter& painter, bool richStyle) const {
    constexpr float Cell = 48;
    Rect place{UiStyle::Margin, painter.Canvas().Bottom() - UiStyle::Margin - 208, Cell - 8, Cell - 8};
    for (size_t i = 0; i < slots.size(); ++i) {
        if (!isCarried[i]) continue;
        const engine::Sprite* icon = HudWidgets().sprites.Get(ItemTable::GetByIndex(slots[i])->iconId, richStyle);
        if (icon) painter.Draw(*icon, Painter::Fit(*icon, place));
        place.x += Cell;
    }
}
