#pragma once

#include "engine/drawing/Picture.h"
#include "foundation/Vector.h"

#include <array>
#include <filesystem>
#include <string>
#include <vector>

// The six sides of a sky box (north, south, west, east, up, down; north is map +y, east +x) and the same sky as a
// panorama. The first texel of the air tells its colour and, by its alpha, how much of it lies before the land; the
// second where the sun stands, from -1 to 1 on each axis; the third the colour of its path on water.
struct PaintedSky {
    std::array<engine::Picture, 6> faces;
    engine::Picture panorama, air;
};

// The colours of a time of day and of the air over a place.
struct SkyMood {
    std::string name;
    Vector3 towardSun{0, 0, 1};
    Colour haze, zenith;
    Colour litCloud, darkCloud;
    Colour glare;    // around the sun
    float cover = 0; // 0.15 is overcast, -0.15 cloudless
    float air = 0;   // how much of it lies before the land: 1 would hide what is 1000 units away
    float northernLights = 0;
    std::string inputs; // all that it was read from
};

// From a text that explains itself.
std::vector<SkyMood> ReadSkies(const std::filesystem::path& file);

PaintedSky PaintSky(const SkyMood& mood);
