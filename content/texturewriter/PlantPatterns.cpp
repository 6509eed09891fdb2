#include "texturewriter/PlantPatterns.h"

#include "texturewriter/Noise.h"
#include "texturewriter/Shading.h"
#include "texturewriter/TextureRecipe.h"

#include <algorithm>
#include <cmath>

namespace {

// From the shade within a plant (0) to its tips in the sun (1). Holes are green too, or edges would be dark from afar.
SurfacePoint Green(const TextureRecipe& recipe, float light, bool isThere) {
    const Colour shade = recipe.ColourOf("colour2", {0.1f, 0.2f, 0.06f, 1});
    Colour colour =
        Lerp(shade, recipe.ColourOf("colour", {0.4f, 0.5f, 0.2f, 1}), isThere ? std::max(light, -0.4f) : 0.6f);
    colour.a = isThere ? 1 : 0;
    return {.colour = colour, .wear = 0};
}

} // namespace

// Leaves grow in bunches, which are bright above and dark below, and thin out towards the rim.
SurfacePoint Crown(const TextureRecipe& recipe, float u, float v) {
    constexpr int count = 64;
    const auto bunch = [](float x, float y) { return CloudNoise(x, y, 7, 2, 231); };
    const int left = static_cast<int>(u * count), top = static_cast<int>(v * count);
    float nearest = -1, light = 0;
    for (int column = left - 1; column <= left + 1; ++column)
        for (int row = top - 1; row <= top + 1; ++row) {
            const float x = (static_cast<float>(column) + CellNoise(column, row, 233)) / count,
                        y = (static_cast<float>(row) + CellNoise(column, row, 235)) / count;
            const float near = CellNoise(column, row, 237), turn = FullTurn * CellNoise(column, row, 239);
            const float along = (u - x) * std::cos(turn) + (v - y) * std::sin(turn),
                        across = (v - y) * std::cos(turn) - (u - x) * std::sin(turn);
            if (near < nearest || std::hypot(along, 1.6f * across) * count > 1) continue;
            const float fromMiddle = 2 * std::hypot(x - 0.5f, y - 0.5f);
            if (fromMiddle > 0.94f ||
                std::min(0.76f - fromMiddle, 0.25f) + 1.3f * (bunch(x, y) - 0.5f) < 0.3f * (near - 0.6f))
                continue;
            nearest = near;
            light = 0.6f + 1.9f * (bunch(x, y + 0.025f) - bunch(x, y - 0.025f)) + 0.45f * (near - y);
        }
    return Green(recipe, light, nearest >= 0);
}

// Whorls of boughs that sweep down and out, with twigs that hang from them, and needles on these.
SurfacePoint Spruce(const TextureRecipe& recipe, float u, float v) {
    constexpr float whorls = 11;
    const float side = 2 * std::fabs(u - 0.5f), twigs = GrainNoise(u, v, 72, 12, 2, 241);
    const float slant = u < 0.5f ? v : -v; // needles point down and out
    const float needles = GrainNoise(u + 0.5f * slant, v, 190, 38, 2, 247), shade = CloudNoise(u, v, 34, 2, 249);
    const float down = whorls * (v - 0.16f * side * (1.3f - 0.6f * side)) + 0.9f * twigs + (u < 0.5f ? 0.4f : 0);
    const float whorl = std::floor(down), below = down - whorl;
    const float length = (0.78f + 0.2f * CellNoise(static_cast<int>(whorl), u < 0.5f, 243)) * (v - 0.01f);
    const float reach = length * (1 - 0.5f * below * below) - 0.1f * (needles - 0.3f);
    const bool isThere = side < reach && v < 0.86f + 0.09f * twigs + 0.06f * needles;
    return Green(recipe,
                 0.72f - 0.6f * below + 0.3f * side / std::max(v, 0.1f) + 0.4f * (twigs - 0.5f) +
                     1.7f * (needles - 0.5f) + 0.9f * (shade - 0.5f),
                 isThere);
}

SurfacePoint Frond(const TextureRecipe& recipe, float u, float v) {
    constexpr float leaflets = 13;
    const float side = 2 * std::fabs(u - 0.5f), down = leaflets * (v - 0.22f * side);
    const float leaflet = std::floor(down), own = CellNoise(static_cast<int>(leaflet), u < 0.5f, 245);
    const float length = (0.8f + 0.18f * own) * std::sqrt(std::max(1 - v * v, 0.0f)) * (1 - 0.4f * v);
    const float off = 2 * std::fabs(down - leaflet - 0.5f), out = side / std::max(length, 0.01f);
    const bool isRib = side < 0.05f * (1 - v);
    return Green(recipe, isRib ? 1.0f : 0.4f + 0.35f * own + 0.3f * out - 0.3f * off,
                 isRib || off < 1 - out * out * out);
}
