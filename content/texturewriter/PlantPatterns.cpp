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

// Of one leaf: whether it covers a point, and how much brighter than the rest that is. Its tip is at 1 along it.
struct BladePoint {
    bool isThere;
    float light;
};

// Pointed at both ends, with a rib along which it is folded.
BladePoint Blade(float along, float across) {
    const float half = 0.62f * (1 - along * along) * (1 - 0.35f * along);
    const float light = std::fabs(across) < 0.07f ? 0.2f : across > 0 ? 0.1f : -0.12f;
    return {std::fabs(across) < half, light};
}

// Like a hand with five points, and a rib in each.
BladePoint PointedLeaf(float along, float across) {
    constexpr float fifth = FullTurn / 6;
    const float out = std::hypot(along, across), turn = std::atan2(across, along) / fifth;
    const float off = std::fabs(turn - std::round(turn)), stalk = std::fabs(turn) > 2.5f ? 0.3f : 1.0f;
    const float reach = stalk * (1 - 1.05f * off) * (1 - 0.08f * turn * turn);
    return {out < reach, (off < 0.07f ? 0.22f : 0.0f) - 0.25f * off};
}

struct LeafPoint : BladePoint {
    float x, y, chance; // where the leaf hangs, and a number of its own
};

// Of `count` leaves across the picture the one on top, of those that grow.
template <class Shape, class Grows>
LeafPoint NearestLeaf(float u, float v, int count, const Shape& shape, const Grows& grows) {
    const auto cells = static_cast<float>(count);
    const int left = static_cast<int>(u * cells), top = static_cast<int>(v * cells);
    LeafPoint found{{false, 0}, 0, 0, -1};
    for (int column = left - 1; column <= left + 1; ++column)
        for (int row = top - 1; row <= top + 1; ++row) {
            const float chance = CellNoise(column, row, 237);
            if (chance < found.chance) continue;
            const float x = (static_cast<float>(column) + CellNoise(column, row, 233)) / cells,
                        y = (static_cast<float>(row) + CellNoise(column, row, 235)) / cells;
            const float turn = FullTurn * (0.25f + 0.7f * (CellNoise(column, row, 239) - 0.5f)); // tips hang
            const float along = (u - x) * std::cos(turn) + (v - y) * std::sin(turn),
                        across = (v - y) * std::cos(turn) - (u - x) * std::sin(turn);
            const BladePoint blade = shape(along * cells, across * cells);
            if (blade.isThere && grows(x, y, chance)) found = {blade, x, y, chance};
        }
    return found;
}

} // namespace

// Leaves grow in bunches, which are bright above and dark below, and thin out towards the rim. Between them one sees
// into the shade.
SurfacePoint Crown(const TextureRecipe& recipe, float u, float v) {
    constexpr int count = 58;
    const auto bunch = [](float x, float y) { return CloudNoise(x, y, 9, 2, 231); };
    const auto density = [&](float x, float y) {
        return std::min(0.92f - 2 * std::hypot(x - 0.5f, y - 0.5f), 0.36f) + 1.1f * (bunch(x, y) - 0.5f);
    };
    const auto relief = [&](float x, float y) { return bunch(x, y + 0.02f) - bunch(x, y - 0.02f); };
    const LeafPoint leaf = NearestLeaf(u, v, count, Blade, [&](float x, float y, float chance) {
        return 2 * std::hypot(x - 0.5f, y - 0.5f) < 0.87f && density(x, y) > 0.24f * chance;
    });
    const bool isDeep = std::hypot(u - 0.5f, v - 0.5f) < 0.36f && density(u, v) > 0.22f;
    if (!leaf.isThere) return Green(recipe, -0.1f + 0.8f * relief(u, v), isDeep);
    return Green(recipe, 0.42f + 1.1f * relief(leaf.x, leaf.y) + 0.5f * leaf.chance + leaf.light - 0.2f * leaf.y, true);
}

// A plant that climbs a wall from its lower edge: tendrils that spread, and leaves with points along them.
SurfacePoint Climber(const TextureRecipe& recipe, float u, float v) {
    constexpr int count = 64, tendrils = 9;
    const auto offTendril = [](float x, float y) { // how far the nearest one is; more where it ends
        float nearest = 1;
        for (int i = 0; i < tendrils; ++i) {
            const float up = 1 - y, own = CellNoise(i, 3, 259);
            const float spread = (static_cast<float>(i) + 0.5f) / tendrils - 0.5f;
            const float top = 0.98f - 0.3f * own - 1.2f * spread * spread;
            const float bend = 0.3f * up * (CloudNoise(own, y, 4, 2, 253) - 0.5f);
            const float way = 0.5f + 0.9f * spread * std::pow(up, 0.55f) + bend;
            if (up < top) nearest = std::min(nearest, std::fabs(x - way) + 0.012f / (0.15f + 3 * (top - up)));
        }
        return nearest;
    };
    const LeafPoint leaf = NearestLeaf(u, v, count, PointedLeaf, [&](float x, float y, float chance) {
        const float room = 0.055f * (0.5f + CloudNoise(x, y, 8, 2, 255));
        return offTendril(x, y) < room && x > 0.03f && x < 0.97f && y > 0.03f && y < 0.98f && chance > 0.12f;
    });
    if (!leaf.isThere) return Green(recipe, -0.3f, offTendril(u, v) < 0.009f);
    const float deep = CloudNoise(leaf.x, leaf.y, 7, 2, 257) - 0.5f;
    return Green(recipe, 0.35f + 0.55f * leaf.chance + 1.0f * deep + leaf.light, true);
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

// A fan of boughs that hang from the middle of the upper edge. Each is a feather of needles with a rib; between those
// in front one sees darker ones, and only their tips are apart.
SurfacePoint Boughs(const TextureRecipe& recipe, float u, float v) {
    constexpr float boughs = 5;
    const float fan = 2 * (u - 0.5f) / std::max(v, 0.02f); // -1 to 1 where the picture is a triangle
    SurfacePoint found = Green(recipe, -0.1f, v < 0.5f && std::fabs(fan) < 0.9f);
    for (const int layer : {1, 0}) {
        const float across =
            boughs * (fan + 1) / 2 + 0.5f * static_cast<float>(layer) + 0.22f * (CloudNoise(u, v, 5, 2, 261) - 0.5f);
        const auto bough = static_cast<int>(std::floor(across));
        const float off = 2 * (across - std::floor(across)) - 1, own = CellNoise(bough, layer, 263);
        const float length = 0.98f - 0.26f * own - 0.06f * static_cast<float>(layer), along = v / length;
        const float out = std::fabs(off) * v; // needles lean towards the tip
        const float needles = GrainNoise(0.5f + 0.8f * out, v - 0.5f * out + 0.3f * own, 14, 96, 2, 265);
        const float width = 2.1f * std::pow(std::max(1 - along, 0.0f), 0.75f);
        if (std::fabs(off) > width * (0.4f + 0.8f * needles) || std::fabs(fan) > 1) continue;
        const float rib = Smooth(0.1f, 0.02f, out);
        found = Green(recipe,
                      0.25f + 0.45f * along + 1.2f * (needles - 0.5f) + 0.2f * rib - 0.25f * std::fabs(off) -
                          0.38f * static_cast<float>(layer) + 0.25f * (own - 0.5f),
                      true);
    }
    return found;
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
