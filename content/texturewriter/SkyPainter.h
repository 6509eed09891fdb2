#pragma once

#include "engine/drawing/Picture.h"
#include "foundation/Vector.h"

#include <array>

// The six sides of a sky box (north, south, west, east, up, down; north is map +y, east +x) and the same sky as a
// panorama.
struct PaintedSky {
    std::array<engine::Picture, 6> faces;
    engine::Picture panorama;
};

// The colours of a time of day.
struct SkyMood {
    const char* name;
    Vector3 towardSun;
    Color haze, zenith, ground;
    Color litCloud, darkCloud;
    Color glare; // around the sun
};

inline constexpr SkyMood SkyMoods[] = {
    {"day",
     {0.45f, -0.6f, 0.5f},
     {0.80f, 0.80f, 0.76f},
     {0.30f, 0.48f, 0.68f},
     {0.42f, 0.40f, 0.36f},
     {0.98f, 0.95f, 0.90f},
     {0.62f, 0.64f, 0.69f},
     {1, 0.93f, 0.75f}},
    {"dusk",
     {-0.6f, -0.5f, 0.22f},
     {0.93f, 0.55f, 0.33f},
     {0.16f, 0.19f, 0.36f},
     {0.24f, 0.18f, 0.18f},
     {1.00f, 0.66f, 0.45f},
     {0.34f, 0.27f, 0.37f},
     {1, 0.62f, 0.30f}},
};

PaintedSky PaintSky(const SkyMood& mood);
