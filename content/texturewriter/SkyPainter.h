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

// The colours of a time of day and of the air over a place.
struct SkyMood {
    const char* name;
    Vector3 towardSun;
    Color haze, zenith, ground;
    Color litCloud, darkCloud;
    Color glare;     // around the sun
    float cover = 0; // 0.15 is overcast, -0.15 cloudless
};

// Each chapter has its own; `_sun_from` of its levels agrees with `towardSun`.
inline constexpr SkyMood SkyMoods[] = {
    {"day",
     {0.5f, -0.35f, 0.5f},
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
    {"home", // the same evening from the other side of the bay
     {-0.72f, 0.62f, 0.26f},
     {0.93f, 0.55f, 0.33f},
     {0.16f, 0.19f, 0.36f},
     {0.24f, 0.18f, 0.18f},
     {1.00f, 0.66f, 0.45f},
     {0.34f, 0.27f, 0.37f},
     {1, 0.62f, 0.30f}},
    {"smoke",
     {-0.5f, 0.3f, 0.3f},
     {0.80f, 0.68f, 0.42f},
     {0.33f, 0.34f, 0.33f},
     {0.22f, 0.19f, 0.15f},
     {0.86f, 0.74f, 0.50f},
     {0.30f, 0.28f, 0.25f},
     {1, 0.82f, 0.45f},
     0.06f},
    {"heat",
     {0.4f, -0.45f, 0.6f},
     {0.94f, 0.86f, 0.68f},
     {0.16f, 0.42f, 0.70f},
     {0.60f, 0.50f, 0.36f},
     {1.00f, 0.97f, 0.90f},
     {0.80f, 0.76f, 0.70f},
     {1, 0.92f, 0.70f},
     -0.1f},
    {"ash",
     {-0.3f, -0.6f, 0.4f},
     {0.82f, 0.34f, 0.14f},
     {0.13f, 0.09f, 0.11f},
     {0.15f, 0.06f, 0.05f},
     {0.84f, 0.36f, 0.17f},
     {0.15f, 0.11f, 0.12f},
     {1, 0.45f, 0.2f},
     0.06f},
    {"frost",
     {-0.75f, -0.5f, 0.3f},
     {0.66f, 0.80f, 0.82f},
     {0.08f, 0.14f, 0.32f},
     {0.12f, 0.17f, 0.24f},
     {0.90f, 0.74f, 0.76f},
     {0.24f, 0.31f, 0.47f},
     {1, 0.82f, 0.74f}},
    {"glacier", // the clear morning after it
     {0.46f, -0.25f, 0.4f},
     {0.80f, 0.90f, 0.94f},
     {0.10f, 0.28f, 0.56f},
     {0.30f, 0.38f, 0.46f},
     {1.00f, 0.98f, 0.96f},
     {0.58f, 0.66f, 0.78f},
     {1, 0.92f, 0.82f},
     -0.05f},
    {"storm",
     {0.5f, 0.5f, 0.5f},
     {0.44f, 0.50f, 0.53f},
     {0.12f, 0.15f, 0.19f},
     {0.10f, 0.12f, 0.14f},
     {0.50f, 0.55f, 0.58f},
     {0.15f, 0.17f, 0.20f},
     {0.2f, 0.2f, 0.2f},
     0.12f},
    {"break", // the sun under the end of the storm
     {0.95f, 0.16f, 0.27f},
     {0.96f, 0.60f, 0.34f},
     {0.13f, 0.15f, 0.22f},
     {0.18f, 0.16f, 0.18f},
     {0.98f, 0.62f, 0.40f},
     {0.18f, 0.18f, 0.24f},
     {1, 0.66f, 0.34f},
     0.1f},
};

PaintedSky PaintSky(const SkyMood& mood);
