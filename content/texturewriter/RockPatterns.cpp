/*
 * Works out the colour and height of one point of split rock or of cracked ice. Both patterns
 * first push the point aside by noise, so that straight facet edges become uneven, and then go
 * through three levels of facets, each with twice the columns and rows of the one before and a
 * smaller share. The light and cracks gathered there change a colour mixed from two, and the
 * height comes from the same values or the same noise.
 */
#include "texturewriter/RockPatterns.h"

#include "texturewriter/Cells.h"
#include "texturewriter/Noise.h"
#include "texturewriter/Shading.h"
#include "texturewriter/TextureRecipe.h"

#include <algorithm>
#include <cmath>

// Rock that has split into slabs, and these into smaller ones; in beds of different colour where it has `layers`.
SurfacePoint Rock(const TextureRecipe& recipe, float u, float v) {
    // These count the coarsest level. Shifting by the level turns 3 by 4 into 6 by 8 and then 12
    // by 16.
    const int columns = static_cast<int>(recipe.Number("columns", 3)),
              rows = static_cast<int>(recipe.Number("rows", 4));
    const float fine = CloudNoise(u, v, 64, 2, 37) - 0.5f, rough = CloudNoise(u, v, 9, 4, 39) - 0.5f;
    const float aside = u + 0.08f * (CloudNoise(u, v, 6, 4, 401) - 0.5f),
                down = v + 0.06f * (CloudNoise(u, v, 6, 4, 403) - 0.5f);
    SurfacePoint point;
    float light = 0, shade = 0, share = 0.36f, crevice = 0; // of the largest little: one would see them again and again
    for (int level = 0; level < 3; ++level, share *= 0.85f) {
        // Levels are 10 seeds apart, which leaves room for seed + 5, the noise that decides where
        // cracks open.
        const uint32_t seed = 405 + 10 * static_cast<uint32_t>(level);
        const Facet facet = FindFacet(aside, down, columns << level, rows << level, seed);
        const float open =
            Smooth(0.5f, 0.7f, CloudNoise(u, v, 4 << level, 2, seed + 5)); // else they have grown together
        light += share * facet.light;
        shade += share * facet.below;
        const float width = 0.03f * static_cast<float>(1 + level) * (1 + open);
        // Finer cracks need more opening: at level 2, open must pass 0.6, since anything negative
        // loses to the 0 that crevice starts from. Taking the largest keeps crossing cracks from
        // adding up.
        crevice =
            std::max(crevice, share * (open - 0.3f * static_cast<float>(level)) * (1 - Smooth(0, width, facet.edge)));
    }
    const Colour colour = recipe.ColourOf("colour", {0.5f, 0.47f, 0.42f, 1}),
                 other = recipe.ColourOf("colour2", colour);
    point.colour = Lerp(colour, other, Smooth(0.35f, 0.7f, CloudNoise(u, v, 3, 4, 43)));
    float tone =
        1 + recipe.Number("relief", 0.45f) * (light - 0.6f * shade) - 0.4f * crevice + 0.14f * fine + 0.2f * rough;
    if (const float layers = recipe.Number("layers", 0); layers > 0) {
        const float bent = v + 0.11f * (CloudNoise(u, v, 3, 4, 57) - 0.5f);
        // Wrapping keeps the bent height within 0 to 1: -0.02 becomes 0.98 and falls into the
        // lowest bed.
        const Cell bed = FindCell(u, bent - std::floor(bent), 1, static_cast<int>(recipe.Number("beds", 9)), 0, 1.2f);
        const float own = CellNoise(bed.row, 3, 59);
        point.colour = Lerp(point.colour, Lerp(colour, other, own), std::min(1.5f * layers, 1.0f));
        // Each juts out over the one below it: its brow is in the light, and throws a shadow.
        const float brow = Smooth(0.22f, 0.02f, bed.v), below = Smooth(0.8f, 1, bed.v);
        tone += layers * (0.35f * (own - 0.5f) + 0.3f * brow - 0.4f * below);
        point.height += layers * (0.5f * own + 0.4f * (1 - bed.v));
    }
    point.colour = Scale(point.colour, tone);
    // Added rather than set, because the beds may have raised the height already.
    point.height += 0.4f * light + 0.5f * rough + 0.06f * fine - 0.5f * crevice;
    return point;
}

// Deep and clear, with the white planes along which it has cracked, and frost here and there.
SurfacePoint Ice(const TextureRecipe& recipe, float u, float v) {
    const float aside = u + 0.16f * (CloudNoise(u, v, 4, 5, 421) - 0.5f),
                down = v + 0.16f * (CloudNoise(u, v, 4, 5, 423) - 0.5f);
    const Colour clear = recipe.ColourOf("colour", {0.5f, 0.75f, 0.88f, 1}), deep = recipe.ColourOf("colour2", clear),
                 white = recipe.ColourOf("frost", {0.92f, 0.97f, 1, 1});
    SurfacePoint point;
    float light = 0, crack = 0, share = 0.6f;
    for (int level = 0; level < 3; ++level, share *= 0.7f) {
        const uint32_t seed = 425 + 10 * static_cast<uint32_t>(level);
        const Facet facet = FindFacet(aside, down, 2 << level, 3 << level, seed);
        const float open = Smooth(0.45f, 0.7f, CloudNoise(u, v, 3 << level, 3, seed + 5));
        light += share * facet.light;
        // A thin line with a wide pale seam around it. With open at 1, the first level gives 0.6 *
        // 1.3 = 0.78 on the edge itself, and about 0.2 at a distance of 0.1, where just the
        // exponential is left.
        crack = std::max(crack,
                         share * open * (0.7f * (1 - Smooth(0, 0.03f, facet.edge)) + 0.6f * std::exp(-6 * facet.edge)));
    }
    const float cloud = CloudNoise(u, v, 3, 5, 441), fine = CloudNoise(u, v, 48, 3, 449);
    point.colour = Lerp(deep, clear, Smooth(0.2f, 0.8f, cloud + 0.22f * light));
    const float frost = Smooth(0.5f, 0.85f, CloudNoise(u, v, 4, 7, 443)) * recipe.Number("frosted", 0.7f);
    // The cap leaves at least 15 % of the ice colour under the thickest frost.
    point.colour = Lerp(point.colour, white, std::clamp(crack + frost, 0.0f, 0.85f));
    point.colour = Scale(point.colour, 0.95f + 0.1f * fine);
    point.height = 0.5f * cloud + 0.2f * frost * fine;
    // Weather multiplies dirt, rust and worn edges by this, so ice gets none of them.
    point.wear = 0;
    return point;
}
