/*
 * Paints a texture from a recipe: its colours, normals, glow where there is any, and a plain
 * version in large squares. The pattern first fills a grid of surface points, whose borders are
 * then smoothed. After that, each point gets its normal, shade and weathering from the heights
 * around it, so the grid must be complete and smooth by then. The plain version is made last, out
 * of the finished colours.
 */
#include "texturewriter/TexturePainter.h"

#include "texturewriter/Noise.h"
#include "texturewriter/SurfacePattern.h"
#include "texturewriter/TextureRecipe.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int Size = 512;
// 2 at this size. Distances elsewhere are given for a picture of 256 points and multiplied by
// this, so a larger Size keeps its look.
constexpr int Fineness = Size / 256; // points across what patterns and shadows are measured in

// The points of the picture, which wraps round: a neighbour beyond one edge is taken from the
// opposite one, so shadows and normals continue across a seam.
class Grid {
public:
    SurfacePoint& At(int x, int y) { return points[static_cast<size_t>(Wrap(y) * Size + Wrap(x))]; }
    const SurfacePoint& At(int x, int y) const { return const_cast<Grid*>(this)->At(x, y); }

    // How far a point lies below its surroundings.
    float Hollow(int x, int y, int reach) const {
        // A reach of 7 thus looks 14 points away. The result is positive in a hollow and negative
        // on a ridge: a point at 0 amid eight at 1 gives 8/9.
        reach *= Fineness;
        float around = 0;
        for (int dy = -1; dy <= 1; ++dy)
            for (int dx = -1; dx <= 1; ++dx)
                around += At(x + dx * reach, y + dy * reach).height;
        return around / 9 - At(x, y).height;
    }
    Vector3 Normal(int x, int y, float strength) const {
        // With twice the points, neighbours differ half as much on the same slope; this makes up
        // for it.
        strength *= Fineness;
        float dx = At(x + 1, y).height - At(x - 1, y).height;
        float dy = At(x, y + 1).height - At(x, y - 1).height;
        return Normalized(Vector3{-dx * strength, -dy * strength, 1});
    }

private:
    // Adding Size first matters, as the remainder of a negative number is negative in C++: -1
    // becomes 511. It holds down to -Size, far beyond the reaches used here.
    static int Wrap(int i) { return (i + Size) % Size; }

    std::vector<SurfacePoint> points = std::vector<SurfacePoint>(static_cast<size_t>(Size * Size));
};

// Dirt gathers in hollows and runs down, edges are worn bright, and metal rusts.
Colour Weather(const TextureRecipe& recipe, const Grid& grid, int x, int y) {
    const SurfacePoint& point = grid.At(x, y);
    float u = static_cast<float>(x) / Size, v = static_cast<float>(y) / Size;
    Colour colour = point.colour;
    float hollow = grid.Hollow(x, y, 3) + grid.Hollow(x, y, 7) * 0.5f;

    float stain = CloudNoise(u, v, 5, 4, 201);
    float dirt = recipe.Number("dirt", 0.35f) * point.wear;
    // Noise lays the stains and hollows deepen them. With the default dirt and a wear of 1, the
    // dirt colour takes at most 0.35 * 0.7, about a quarter.
    float gathered = Clamp01((stain - 0.45f) * 1.8f + hollow * 0.3f) * dirt;
    colour = Lerp(colour, recipe.ColourOf("dirtcolour", {0.13f, 0.11f, 0.09f, 1}), gathered * 0.7f);

    if (float rust = recipe.Number("rust", 0) * point.wear; rust > 0) {
        // Rust starts where the noise passes 0.62 less a quarter of the rust, so at 1 it starts
        // from 0.37, and earlier in hollows.
        float eaten = Clamp01((CloudNoise(u, v, 8, 5, 211) - 0.62f + rust * 0.25f + hollow) * 6) * rust;
        colour = Lerp(colour, {0.37f, 0.23f, 0.14f, 1}, eaten * (0.6f + CloudNoise(u, v, 48, 2, 213) * 0.4f));
    }
    float worn = Clamp01(-hollow * 4) * recipe.Number("edges", 0.3f) * point.wear;
    colour = Lerp(colour, {0.85f, 0.83f, 0.8f, 1}, worn * 0.5f);
    // The colours mixed in are opaque and would have begun to close the holes.
    colour.a = point.colour.a;
    return colour;
}

// Few colours in large squares.
engine::Picture MakePlain(const engine::Picture& source) {
    constexpr int block = 4 * Fineness;
    constexpr float levels = 32;
    constexpr int sharpness = 4; // points of the picture across a square, or filtering would blur it
    constexpr int size = Size / block * sharpness;
    engine::Picture result = engine::Picture::Empty(size, size);
    for (int y = 0; y < Size; y += block) {
        for (int x = 0; x < Size; x += block) {
            float sum[4] = {};
            for (int dy = 0; dy < block; ++dy)
                for (int dx = 0; dx < block; ++dx)
                    for (int c = 0; c < 4; ++c)
                        sum[c] += source.At(x + dx, y + dy)[c];
            // Brightness in steps; in steps of each channel dark colours would change their hue.
            const float brightest = std::max({sum[0], sum[1], sum[2], 1.0f}) / (block * block * 255);
            // Scales the three channels by one factor. If the brightest averages 100 of 255, or
            // 12.5 steps of 32, it goes to 13 and the others grow by the same 3.6 %. The 1 in the
            // maximum keeps a black square from dividing by zero.
            const float step = std::round(brightest * levels) / levels / brightest / (block * block * 255);
            // Alpha becomes all or nothing: a square is solid if its average alpha is above 127.
            Colour colour{sum[0] * step, sum[1] * step, sum[2] * step, sum[3] > block * block * 127 ? 1.0f : 0.0f};
            for (int dy = 0; dy < sharpness; ++dy)
                for (int dx = 0; dx < sharpness; ++dx)
                    result.Put(x / block * sharpness + dx, y / block * sharpness + dy, colour);
        }
    }
    return result;
}

// A share of 0 gives a, and 1 gives b. The values must stay in the order of SurfacePoint's fields.
SurfacePoint Mixed(const SurfacePoint& a, const SurfacePoint& b, float share) {
    return {Lerp(a.colour, b.colour, share), a.height + (b.height - a.height) * share,
            a.glow + (b.glow - a.glow) * share, a.wear + (b.wear - a.wear) * share};
}

// Points on a border in the pattern become the middle of four places within them, or it would be jagged.
Grid SmoothBorders(SurfacePattern pattern, const TextureRecipe& recipe, const Grid& sharp) {
    const auto differ = [](const SurfacePoint& a, const SurfacePoint& b) {
        const float colour = std::max({std::fabs(a.colour.r - b.colour.r), std::fabs(a.colour.g - b.colour.g),
                                       std::fabs(a.colour.b - b.colour.b), std::fabs(a.colour.a - b.colour.a)});
        return colour > 0.04f || std::fabs(a.height - b.height) > 0.08f;
    };
    // Comparisons use the sharp grid throughout, so a point already smoothed doesn't change
    // whether the next counts as a border.
    Grid smooth = sharp;
    for (int y = 0; y < Size; ++y)
        for (int x = 0; x < Size; ++x) {
            const SurfacePoint& point = sharp.At(x, y);
            if (!differ(point, sharp.At(x + 1, y)) && !differ(point, sharp.At(x, y + 1)) &&
                !differ(point, sharp.At(x - 1, y)) && !differ(point, sharp.At(x, y - 1)))
                continue;
            // No two places share a column or a row, so a nearly upright or level border passes
            // them one after another, in four steps.
            constexpr float places[][2] = {{0.125f, 0.375f}, {0.625f, 0.125f}, {0.875f, 0.625f}, {0.375f, 0.875f}};
            float share = 1;
            for (const auto& [aside, down] : places) {
                const SurfacePoint place =
                    pattern(recipe, (static_cast<float>(x) + aside) / Size, (static_cast<float>(y) + down) / Size);
                // A running average: shares of 1, 1/2, 1/3 and 1/4 leave each place with a
                // quarter. The first replaces the sharp point entirely.
                smooth.At(x, y) = Mixed(smooth.At(x, y), place, 1 / share++);
            }
        }
    return smooth;
}

} // namespace

PaintedTexture PaintTexture(const TextureRecipe& recipe) {
    SurfacePattern pattern = FindPattern(recipe.pattern);
    // The pattern is called below, so Fail must not return.
    if (!pattern) recipe.Fail("there is no pattern " + recipe.pattern);
    Grid grid;
    bool glows = false;
    for (int y = 0; y < Size; ++y)
        for (int x = 0; x < Size; ++x) {
            grid.At(x, y) =
                pattern(recipe, (static_cast<float>(x) + 0.5f) / Size, (static_cast<float>(y) + 0.5f) / Size);
            glows |= grid.At(x, y).glow > 0;
        }
    grid = SmoothBorders(pattern, recipe, grid);

    const engine::Picture empty = engine::Picture::Empty(Size, Size);
    // Without a glowing point the glow picture stays a default one, and the loop below must not
    // write to it.
    PaintedTexture result{
        empty, {}, glows ? empty : engine::Picture{}, empty, recipe.pattern == "liquid" || recipe.pattern == "lava"};
    // Light comes from the upper left, as y runs downward.
    const Vector3 light = Normalized(Vector3{-0.4f, -0.55f, 0.75f});
    float depth = recipe.Number("depth", 3);
    const float haze = recipe.Number("haze", 0); // of the air before what is far away
    const Colour hazeColour = recipe.ColourOf("hazecolour", {1, 1, 1, 1});
    for (int y = 0; y < Size; ++y) {
        for (int x = 0; x < Size; ++x) {
            Vector3 normal = grid.Normal(x, y, depth);
            // Flat ground comes out at about 1 and so keeps its colour; a slope facing the light
            // reaches 1.2 at most, and the darkest stops at 0.62.
            float shade = std::max(0.45f + Dot(normal, light) * 0.75f - Clamp01(grid.Hollow(x, y, 4)) * 0.3f, 0.62f);
            float glow = Clamp01(grid.At(x, y).glow);
            Colour colour = Weather(recipe, grid, x, y);
            // Moves the shade towards 1: 0.62 with half a glow becomes 0.81.
            float lit = shade + (1 - shade) * glow; // what glows has no shadows
            result.colours.Put(x, y,
                               Lerp({colour.r * lit, colour.g * lit, colour.b * lit, colour.a}, hazeColour, haze));
            // Brings -1 to 1 into 0 to 1, so flat ground is stored as (0.5, 0.5, 1).
            result.normals.Put(x, y, {normal.x * 0.5f + 0.5f, normal.y * 0.5f + 0.5f, normal.z * 0.5f + 0.5f, 1});
            if (glows) result.glow.Put(x, y, {colour.r * glow, colour.g * glow, colour.b * glow, glow});
        }
    }
    result.plain = MakePlain(result.colours);
    return result;
}
