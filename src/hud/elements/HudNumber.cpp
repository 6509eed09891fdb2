/*
 * Draws a number of the HUD in one of two ways: the rich style hands it to the painter as one
 * text, the plain one lays out a picture for each character in cells of equal width.
 */
#include "hud/elements/HudNumber.h"

#include "hud/HudController.h"
#include "hud/UiStyle.h"

#include <algorithm>
#include <string>

void HudNumber::Draw(engine::Painter& painter, int32_t value) const {
    if (!Hud().IsRich()) return DrawDigits(painter, value);
    painter.Draw(std::to_string(value), place, UiStyle::OverGame(size, colour, align, engine::FontWeight::Bold));
}

void HudNumber::DrawDigits(engine::Painter& painter, int32_t value) const {
    // The clamp keeps the text to four characters, so that the unsigned subtraction below can't
    // wrap.
    constexpr int32_t cells = 4, smallest = -999, largest = 9999;
    const std::string digits = std::to_string(std::clamp(value, smallest, largest));
    const float cell = size * 0.62f, width = cell * static_cast<float>(digits.size());
    const float rest = place.width - width;
    const float start = align == engine::TextAlign::Left ? 0 : align == engine::TextAlign::Right ? rest : rest / 2;
    for (size_t i = 0; i < digits.size(); ++i) {
        // Short numbers use the last cells of the slope: with a slant of 10, 42 rises by 6.7 and
        // 10.
        const float rise = slant * static_cast<float>(cells - digits.size() + i) / (cells - 1);
        const engine::Rect box{place.x + start + cell * static_cast<float>(i), place.y - rise, cell, place.height};
        const std::string name = digits[i] == '-' ? "minus" : std::string("digit") + digits[i];
        if (const engine::Sprite* digit = Hud().pictures.Get(name, false))
            painter.Draw(*digit, engine::Rect::Around(box.Centre(), size * 0.8f, size * 0.8f), colour);
    }
}
