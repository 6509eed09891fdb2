#pragma once

#include "engine/drawing/Picture.h"

#include <cstddef>

// A picture of the HUD: digits, gauges and signs. Things that can be carried are drawn from their models instead.
struct PaintedSprite {
    int number = 0;
    engine::Picture picture;
};

size_t HudSpriteCount();
PaintedSprite PaintHudSprite(size_t index);
// Large squares of few colours, as the plainer visual style shows the HUD.
engine::Picture MakeCoarse(const engine::Picture& picture);
