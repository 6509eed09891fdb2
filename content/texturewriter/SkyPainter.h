#pragma once

#include "engine/drawing/Picture.h"

#include <array>

// The six sides of a sky box (north, south, west, east, up, down; north is map +y, east +x) and the same sky as a
// panorama.
struct PaintedSky {
    std::array<engine::Picture, 6> faces;
    engine::Picture panorama;
};

PaintedSky PaintDaySky();
