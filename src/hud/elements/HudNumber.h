#pragma once

#include "engine/ui/Painter.h"

#include <cstdint>

// How a number of the HUD stands on the screen.
struct HudNumber {
    engine::Rect place;
    float size = 76;
    Colour colour;
    engine::TextAlign align = engine::TextAlign::Left;
    float slant = 0; // of the plain style: how much the line of digits rises from the first cell to the last

    // In the rich visual style as a text; in the plain one digit by digit on a slanted line, from -999 to 9999.
    void Draw(engine::Painter& painter, int32_t value) const;

private:
    void DrawDigits(engine::Painter& painter, int32_t value) const;
};
