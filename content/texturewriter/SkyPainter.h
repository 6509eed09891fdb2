#pragma once

#include "engine/drawing/Picture.h"
#include "foundation/Vector.h"

#include <array>

// The six sides of a sky box (north, south, west, east, up, down; north is map +y, east +x) and the same sky as a
// panorama. The first texel of the air tells its colour and, by its alpha, how much of it lies before the land; the
// second where the sun stands, from -1 to 1 on each axis; the third the colour of its path on water.
struct PaintedSky {
    std::array<engine::Picture, 6> faces;
    engine::Picture panorama, air;
};

// The colours of a time of day and of the air over a place.
struct SkyMood {
    const char* name;
    Vector3 towardSun;
    Colour haze, zenith;
    Colour litCloud, darkCloud;
    Colour glare;    // around the sun
    float cover = 0; // 0.15 is overcast, -0.15 cloudless
    float air = 0;   // how much of it lies before the land: 1 would hide what is 1000 units away
    float northernLights = 0;
};

// Each chapter has its own; `_sun_from` of its levels agrees with `towardSun`.
inline constexpr SkyMood SkyMoods[] = {
    {.name = "day",
     .towardSun = {0.5f, -0.35f, 0.5f},
     .haze = {0.80f, 0.80f, 0.76f},
     .zenith = {0.30f, 0.48f, 0.68f},
     .litCloud = {0.98f, 0.95f, 0.90f},
     .darkCloud = {0.62f, 0.64f, 0.69f},
     .glare = {1, 0.93f, 0.75f},
     .air = 0.15f},
    // an afternoon late in the year
    {.name = "autumn",
     .towardSun = {-0.58f, -0.55f, 0.52f},
     .haze = {0.90f, 0.84f, 0.72f},
     .zenith = {0.17f, 0.38f, 0.70f},
     .litCloud = {1.00f, 0.96f, 0.88f},
     .darkCloud = {0.62f, 0.64f, 0.72f},
     .glare = {1, 0.88f, 0.62f},
     .cover = -0.04f,
     .air = 0.09f},
    {.name = "dusk",
     .towardSun = {-0.6f, -0.5f, 0.22f},
     .haze = {0.93f, 0.55f, 0.33f},
     .zenith = {0.16f, 0.19f, 0.36f},
     .litCloud = {1.00f, 0.66f, 0.45f},
     .darkCloud = {0.34f, 0.27f, 0.37f},
     .glare = {1, 0.62f, 0.30f},
     .air = 0.04f},
    // the same evening from the other side of the bay, when the storm has washed the air
    {.name = "home",
     .towardSun = {-0.72f, 0.62f, 0.26f},
     .haze = {1.00f, 0.72f, 0.44f},
     .zenith = {0.20f, 0.34f, 0.52f},
     .litCloud = {1.00f, 0.80f, 0.60f},
     .darkCloud = {0.50f, 0.38f, 0.46f},
     .glare = {1, 0.72f, 0.36f},
     .cover = -0.05f,
     .air = 0.06f},
    {.name = "smoke",
     .towardSun = {-0.5f, 0.3f, 0.3f},
     .haze = {0.80f, 0.68f, 0.42f},
     .zenith = {0.33f, 0.34f, 0.33f},
     .litCloud = {0.86f, 0.74f, 0.50f},
     .darkCloud = {0.30f, 0.28f, 0.25f},
     .glare = {1, 0.82f, 0.45f},
     .cover = 0.06f,
     .air = 0.5f},
    {.name = "heat",
     .towardSun = {0.4f, -0.45f, 0.6f},
     .haze = {0.94f, 0.86f, 0.68f},
     .zenith = {0.16f, 0.42f, 0.70f},
     .litCloud = {1.00f, 0.97f, 0.90f},
     .darkCloud = {0.80f, 0.76f, 0.70f},
     .glare = {1, 0.92f, 0.70f},
     .cover = -0.1f,
     .air = 0.42f},
    {.name = "ash",
     .towardSun = {-0.3f, -0.6f, 0.4f},
     .haze = {0.82f, 0.34f, 0.14f},
     .zenith = {0.13f, 0.09f, 0.11f},
     .litCloud = {0.84f, 0.36f, 0.17f},
     .darkCloud = {0.15f, 0.11f, 0.12f},
     .glare = {1, 0.45f, 0.2f},
     .cover = 0.06f,
     .air = 0.25f},
    {.name = "frost",
     .towardSun = {-0.75f, -0.5f, 0.3f},
     .haze = {0.66f, 0.80f, 0.82f},
     .zenith = {0.08f, 0.14f, 0.32f},
     .litCloud = {0.90f, 0.74f, 0.76f},
     .darkCloud = {0.24f, 0.31f, 0.47f},
     .glare = {1, 0.82f, 0.74f},
     .cover = -0.1f,
     .air = 0.3f,
     .northernLights = 1},
    // the clear morning after it
    {.name = "glacier",
     .towardSun = {0.46f, -0.25f, 0.4f},
     .haze = {0.80f, 0.90f, 0.94f},
     .zenith = {0.10f, 0.28f, 0.56f},
     .litCloud = {1.00f, 0.98f, 0.96f},
     .darkCloud = {0.58f, 0.66f, 0.78f},
     .glare = {1, 0.92f, 0.82f},
     .cover = -0.05f,
     .air = 0.15f},
    {.name = "storm",
     .towardSun = {0.5f, 0.5f, 0.5f},
     .haze = {0.44f, 0.50f, 0.53f},
     .zenith = {0.12f, 0.15f, 0.19f},
     .litCloud = {0.50f, 0.55f, 0.58f},
     .darkCloud = {0.15f, 0.17f, 0.20f},
     .glare = {0.2f, 0.2f, 0.2f},
     .cover = 0.12f,
     .air = 0.45f},
    // the sun under the end of the storm
    {.name = "break",
     .towardSun = {0.95f, 0.16f, 0.27f},
     .haze = {0.96f, 0.60f, 0.34f},
     .zenith = {0.13f, 0.15f, 0.22f},
     .litCloud = {0.98f, 0.62f, 0.40f},
     .darkCloud = {0.18f, 0.18f, 0.24f},
     .glare = {1, 0.66f, 0.34f},
     .cover = 0.1f,
     .air = 0.2f},
};

PaintedSky PaintSky(const SkyMood& mood);
