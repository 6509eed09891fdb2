#pragma once

#include "foundation/Vector.h"

#include <string_view>

class TextureRecipe;

// What a surface is like at one point, before light falls on it.
struct SurfacePoint {
    Colour colour;    // alpha 0 is a hole
    float height = 0; // 0 to 1
    float glow = 0;
    float wear = 1; // how much dirt and scratches it takes
};

// A pattern answers for any point of the picture (0 to 1, v downwards).
using SurfacePattern = SurfacePoint (*)(const TextureRecipe& recipe, float u, float v);

// None for a pattern that there isn't.
SurfacePattern FindPattern(std::string_view name);
