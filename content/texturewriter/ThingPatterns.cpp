/*
 * Works out colour, height, glow and wear for one point at a time of pictures that show a whole
 * thing, such as a crate or a shelf of books. The patterns turn u and v into distances from edges
 * and middles, make soft masks between 0 and 1 of them, and blend layer over layer, so a later
 * layer covers an earlier one. FrameAt supplies the border mask that several of them share, while
 * IsWritten and ShowsSymbol only decide for Lit where its glass bears a sign. Nothing is kept
 * between calls: a point depends on the recipe and its place alone.
 */
#include "texturewriter/ThingPatterns.h"

#include "texturewriter/Cells.h"
#include "texturewriter/MaterialPatterns.h"
#include "texturewriter/Noise.h"
#include "texturewriter/Shading.h"
#include "texturewriter/TextureRecipe.h"

#include <algorithm>
#include <cmath>
#include <tuple>
#include <utility>

struct Frame {
    float edge;  // distance from the border
    float inner; // 1 inside the frame, 0 on it
};

// The nearest of the four sides counts, so the corners belong to the frame as well. The step over
// 0.012 softens the inner border: with a width of 0.11, inner is 0 up to 0.11 and reaches 1 at
// 0.122.
static Frame FrameAt(float u, float v, float width) {
    float edge = std::min({u, 1 - u, v, 1 - v});
    return {edge, Smooth(width, width + 0.012f, edge)};
}

// Lays a frame and one diagonal brace over the boards that Planks paints, then puts a nail in each
// corner. The key "frame" sets only the frame's width; the brace and the nails stay where they
// are.
SurfacePoint Crate(const TextureRecipe& recipe, float u, float v) {
    Frame frame = FrameAt(u, v, recipe.Number("frame", 0.11f));
    SurfacePoint board = Planks(recipe, u, v);
    float diagonal = std::fabs(u - v);
    float brace = 1 - Smooth(0.055f, 0.065f, diagonal);
    // The larger of the two masks wins, so where the brace meets the frame they merge at one
    // height instead of adding up.
    float raised = std::max(1 - frame.inner, brace);
    // The grain runs along each board of the frame and along the brace.
    const bool isUpright = std::min(u, 1 - u) < std::min(v, 1 - v);
    // Zero along the middle of a frame board of the usual width 0.11, since half of that is 0.055.
    // The grain is thus centred on the board.
    const float outer = std::min(std::min(u, 1 - u), std::min(v, 1 - v)) - 0.055f;
    // The factor 0.7, about one over the root of two, turns u - v into the real distance across
    // the brace. Inside the frame this grain is worked out for every point, but it shows only
    // where raised is above 0. The brace and the four boards have different last numbers, so they
    // needn't share one grain.
    const float grain = frame.inner > 0.5f ? TimberTone((u - v) * 0.7f, (u + v) * 0.5f, 101)
                        : isUpright        ? TimberTone(outer, v, u < 0.5f ? 102 : 103)
                                           : TimberTone(outer, u, v < 0.5f ? 104 : 105);
    Colour rim = Scale(recipe.ColourOf("rim", recipe.ColourOf("colour", {0.5f, 0.35f, 0.2f, 1})), 1 + grain);
    SurfacePoint point = board;
    point.colour = Lerp(Scale(board.colour, 0.8f), rim, raised);
    point.height = board.height * 0.4f * (1 - raised) + raised * 0.95f;
    // The same 0.055 as above puts the nails in the middle of the frame boards, where two of them
    // meet.
    for (float x : {0.055f, 0.945f})
        for (float y : {0.055f, 0.945f}) {
            float nail = 1 - Smooth(0.012f, 0.02f, std::hypot(u - x, v - y));
            point.colour = Lerp(point.colour, {0.25f, 0.25f, 0.27f, 1}, nail);
            point.height += nail * 0.2f;
        }
    return point;
}

// Panels in a frame, two wide and some high, with a band across for a lock and a window if asked.
SurfacePoint Door(const TextureRecipe& recipe, float u, float v) {
    Frame frame = FrameAt(u, v, 0.05f);
    int rows = static_cast<int>(recipe.Number("rows", 2)), columns = static_cast<int>(recipe.Number("columns", 2));
    float x = (u - 0.05f) / 0.9f, y = (v - 0.05f) / 0.9f;
    // Points on the frame are clamped into the nearest panel. The limit is 0.999 and not 1 so that
    // the last panel isn't overrun: with two columns, 0.999 * 2 = 1.998 still lies in column 1.
    Cell panel = FindCell(std::clamp(x, 0.0f, 0.999f), std::clamp(y, 0.0f, 0.999f), columns, rows, 0);
    // Multiplying by inner keeps the outer frame from sinking, whatever panel its points were
    // clamped into.
    float sunk = Smooth(0.035f, 0.055f, panel.edge) * frame.inner;
    bool isWood = recipe.Number("wood", 0) != 0;
    // On wood each column gets its own grain, measured from the column's middle: with two columns
    // from u = 0.25 and u = 0.75.
    float grain = isWood
                      ? 0.5f + TimberTone(u - (static_cast<float>(panel.column) + 0.5f) / static_cast<float>(columns),
                                          v, 111 + panel.column)
                      : CloudNoise(u, v, 40, 2, 93);
    Colour colour = Scale(recipe.ColourOf("colour", {0.4f, 0.42f, 0.45f, 1}), 0.8f + grain * (isWood ? 0.5f : 0.2f));
    SurfacePoint point;
    // Without the key "panel" this starts from a colour that already has the grain in it, so both
    // tones multiply. At grain 0.5 without wood that is 0.9 * 0.9 = 0.81 of the recipe's colour.
    point.colour = Lerp(colour, Scale(recipe.ColourOf("panel", colour), 0.75f + grain * 0.3f), sunk);
    point.height = 0.85f - sunk * 0.4f + grain * 0.08f;
    float band = 1 - Smooth(0.03f, 0.036f, std::fabs(v - 0.5f));
    if (recipe.Has("band")) {
        point.colour = Lerp(point.colour, recipe.ColourOf("band", colour), band * frame.inner);
        point.height += band * 0.1f;
    }
    // The factors squeeze the circle into an upright oval: its full part reaches 0.02 / 1.6 =
    // 0.0125 sideways, and 0.02 / 0.7, about 0.029, up and down.
    float handle = 1 - Smooth(0.02f, 0.026f, std::hypot((u - 0.9f) * 1.6f, (v - 0.52f) * 0.7f));
    point.colour = Lerp(point.colour, recipe.ColourOf("handle", {0.75f, 0.65f, 0.35f, 1}), handle);
    point.height += handle * 0.3f;
    return point;
}

// Expects x and y from 0 to 1 with y growing downwards. If a recipe has several of these keys, the
// first one tested wins; with none of them the glass stays empty.
static bool ShowsSymbol(const TextureRecipe& recipe, float x, float y) {
    if (recipe.Has("arrow")) { // 1: up, 2: right, 3: down, 4: left
        // Turns the point instead of the arrow, a quarter at a time. For 2 it turns once: the
        // point (0.84, 0.5) at the right becomes (0.5, 0.16), the tip of the upward arrow. The
        // pair holds copies, so writing x doesn't spoil the new y.
        for (int turns = static_cast<int>(recipe.Number("arrow", 1)); turns > 1; --turns)
            std::tie(x, y) = std::pair(y, 1 - x);
        // The head widens from its tip at 0.16 to (0.52 - 0.16) * 0.7, about 0.25, on each side,
        // where the shaft of 0.09 takes over.
        const bool isHead = y > 0.16f && y < 0.52f && std::fabs(x - 0.5f) < (y - 0.16f) * 0.7f;
        return isHead || (y >= 0.52f && y < 0.84f && std::fabs(x - 0.5f) < 0.09f);
    }
    const auto isInBox = [&](float left, float top, float right, float bottom) {
        return x >= left && x < right && y >= top && y < bottom;
    };
    // A disc with a gap between 0.23 and 0.28, which leaves a rim around it, and an upright slot
    // cut from its middle.
    if (recipe.Has("coin")) {
        const float radius = std::hypot(x - 0.5f, y - 0.5f);
        return radius < 0.36f && (radius < 0.23f || radius > 0.28f) && !isInBox(0.46f, 0.37f, 0.54f, 0.63f);
    }
    if (recipe.Has("bed"))
        return isInBox(0.12f, 0.28f, 0.19f, 0.76f) || isInBox(0.12f, 0.54f, 0.88f, 0.66f) ||
               isInBox(0.81f, 0.54f, 0.88f, 0.76f) || isInBox(0.24f, 0.42f, 0.44f, 0.51f);
    return false;
}

// Whether a sign or screen shows something at this point.
static bool IsWritten(const TextureRecipe& recipe, float x, float y) {
    // The keys are tested in a fixed order and the first one present decides alone. Casting to int
    // finds the cell only because Lit hands over x and y that are never negative.
    const auto seed = static_cast<uint32_t>(recipe.Number("seed", 0)) + 101;
    if (recipe.Has("text")) // rows of words, as they look from afar
        return CellNoise(static_cast<int>(x * 24), static_cast<int>(y * 12), seed) > 0.45f &&
               std::fmod(y * 12, 1.0f) > 0.4f;
    // All bars stand on 0.9 and grow upwards. Noise of 1 puts the top at 0.9 - 0.75 = 0.15, and
    // the first 0.3 of each tenth is the gap.
    if (recipe.Has("bars"))
        return y > 0.9f - 0.75f * CellNoise(static_cast<int>(x * 10), 1, seed) && y < 0.9f &&
               std::fmod(x * 10, 1.0f) > 0.3f;
    if (recipe.Has("wave")) {
        // The key's number is how many waves fit across. Noise along x changes their height, so
        // they don't all look alike.
        const float wave =
            0.5f + 0.3f * std::sin(x * recipe.Number("wave", 3) * FullTurn) * SmoothNoise(x, 0.5f, 5, seed);
        return std::fabs(y - wave) < 0.02f || std::fmod(x * 8, 1.0f) < 0.05f || std::fmod(y * 6, 1.0f) < 0.04f;
    }
    if (recipe.Has("plan")) { // walls of rooms
        // Each cell decides only about the walls at its left and its top, with a seed for each;
        // the walls on its other sides belong to its neighbours.
        const float column = x * 6, row = y * 6;
        const bool hasSide = CellNoise(static_cast<int>(column), static_cast<int>(row), seed) > 0.4f;
        const bool hasTop = CellNoise(static_cast<int>(column), static_cast<int>(row), seed + 1) > 0.4f;
        return (hasSide && std::fmod(column, 1.0f) < 0.12f) || (hasTop && std::fmod(row, 1.0f) < 0.12f);
    }
    return ShowsSymbol(recipe, x, y);
}

// Something bright behind bars or glass: lamps, windows, screens and signs.
SurfacePoint Lit(const TextureRecipe& recipe, float u, float v) {
    float width = recipe.Number("frame", 0.1f);
    Frame frame = FrameAt(u, v, width);
    int columns = static_cast<int>(recipe.Number("columns", 1)), rows = static_cast<int>(recipe.Number("rows", 1));
    // Stretches the part inside the frame to 0 to 1. This needs a width below 0.5, or the divisor
    // is no longer positive.
    float x = std::clamp((u - width) / (1 - 2 * width), 0.0f, 0.999f);
    float y = std::clamp((v - width) / (1 - 2 * width), 0.0f, 0.999f);
    Cell pane = FindCell(x, y, columns, rows, 0);
    // 1 on the panes, 0 on the frame and on the bars between panes. Colour, height, glow and wear
    // all follow this one mask.
    float glass = Smooth(0.012f, 0.022f, pane.edge) * frame.inner;
    // 1 in the centre and less towards the corners: with the usual 0.7 a corner gets 1 - 0.707 *
    // 0.7, about 0.5.
    float middle = 1 - std::hypot(u - 0.5f, v - 0.5f) * recipe.Number("falloff", 0.7f);
    float lines = 1 - recipe.Number("lines", 0) * (0.5f + 0.5f * std::sin(v * FullTurn * 32));
    float text = IsWritten(recipe, x, y) ? 1.0f : 0.0f;
    Colour light = recipe.ColourOf("colour", {1, 0.95f, 0.8f, 1});
    // Writing takes its colour without the dimming of middle and lines, so it stands out even when
    // "textcolour" is missing and it has the colour of the light.
    Colour lit = Lerp(Scale(light, (0.65f + middle * 0.4f) * lines), recipe.ColourOf("textcolour", light), text);
    SurfacePoint point;
    point.colour = Lerp(recipe.ColourOf("rim", {0.25f, 0.25f, 0.27f, 1}), lit, glass);
    point.height = 0.9f - glass * 0.5f;
    point.glow = glass * Clamp01(recipe.Number("glow", 1) * (text > 0 ? 1 : middle * lines));
    point.wear = 1 - glass;
    return point;
}

// A round button that glows, in a steel ring on a plate with four screws.
SurfacePoint Button(const TextureRecipe& recipe, float u, float v) {
    constexpr float plateEdge = 0.05f, screw = 0.045f, ring = 0.39f, button = 0.29f;
    const float x = u - 0.5f, y = v - 0.5f, radius = std::hypot(x, y);
    const float brush = GrainNoise(u, v, 3, 48, 2, 261);
    const Colour steel = recipe.ColourOf("rim", {0.3f, 0.33f, 0.35f, 1}),
                 light = recipe.ColourOf("colour", {1, 0.3f, 0.2f, 1});
    SurfacePoint point;
    point.colour = Scale(steel, 0.85f + 0.3f * brush);
    point.height = 0.4f * Smooth(0, plateEdge, std::min({u, 1 - u, v, 1 - v}));
    // Taking x and y without their signs folds the four corners into one, so a single distance
    // serves all four screws.
    const float toScrew = std::hypot(std::fabs(x) - 0.39f, std::fabs(y) - 0.39f);
    if (toScrew < screw) {
        // Here the signs are needed: copysign finds the real middle of this screw, so the slots
        // all slant the same way instead of mirroring each other.
        const bool isSlot = std::fabs(x + y - std::copysign(0.39f, x) - std::copysign(0.39f, y)) < 0.012f;
        point.colour = Scale(steel, isSlot ? 0.4f : 1.5f);
        point.height = isSlot ? 0.4f : 0.6f;
    }
    // The edges are given from large to small, which turns the step round: 1 up to 0.37 and 0 from
    // 0.39. The collar fills the whole disc, and the button later covers its middle.
    const float collar = Smooth(ring, ring - 0.02f, radius);
    point.colour = Lerp(point.colour, Scale(steel, 1.9f), collar);
    point.height += 0.5f * collar;
    const float pressed = Smooth(button + 0.01f, button - 0.01f, radius);
    // Height of a half ball over the button: 1 in the middle, about 0.87 halfway out and 0 at its
    // edge. Outside, the root would be of a negative number but for the max.
    const float dome = std::sqrt(std::max(1 - radius * radius / (button * button), 0.0f));
    const float shine = Oval(x + 0.08f, y + 0.1f, 0.1f, 0.07f, 0.8f);
    // First darkens the collar between 0.33 and 0.29 as a shadow around the button, then lays the
    // button over it.
    point.colour = Lerp(Scale(point.colour, 1 - 0.6f * Smooth(button + 0.04f, button, radius)),
                        Lerp(Scale(light, 0.55f + 0.5f * dome), {1, 0.9f, 0.8f, 1}, 0.5f * shine), pressed);
    point.height = Lerp(point.height, 0.6f + 0.6f * dome, pressed);
    point.glow = pressed * recipe.Number("glow", 0.8f) * dome;
    point.wear = 1 - pressed;
    return point;
}

// Coloured glass in lead: a rose of three rings, and a lattice around it.
SurfacePoint Stained(const TextureRecipe& recipe, float u, float v) {
    constexpr Colour panes[] = {{0.52f, 0.07f, 0.05f, 1},
                                {0.07f, 0.17f, 0.48f, 1},
                                {0.78f, 0.47f, 0.12f, 1},
                                {0.09f, 0.30f, 0.24f, 1},
                                {0.26f, 0.11f, 0.34f, 1}};
    constexpr float width = 0.66f; // of a usual window, whose height is 1
    constexpr float rings[] = {0.05f, 0.15f, 0.25f};
    // Narrowing x to the window's real proportions keeps the rings round on the wall. The rose has
    // its middle at v = 0.31.
    const float x = (u - 0.5f) * width, y = v - 0.31f;
    const float radius = std::hypot(x, y);
    // Distance to the nearest lead found so far. The rings come first, then each cut may lower it,
    // so it is complete only after the pane has been chosen.
    float toLead = 1;
    for (float ring : rings)
        toLead = std::min(toLead, std::fabs(radius - ring));

    auto cut = [&](float place, float length) { // into pieces of that length; the number of the one at this place
        const float piece = std::floor(place);
        // The distance to the nearer cut is counted in pieces, and the length turns it into window
        // units, so lead is equally thick around large and small pieces.
        toLead = std::min(toLead, std::min(place - piece, piece + 1 - place) * length);
        return static_cast<int>(piece);
    };
    // Stays so for the round pane in the middle, inside the first ring.
    int pane = 2;
    if (radius >= rings[2]) {
        constexpr float size = 0.09f;
        // Sums and differences of x and y give slanting rows. The 32 keeps both numbers positive:
        // the smallest is (-0.33 - 0.69) / 0.09 + 32, about 20.7.
        const int row = cut((x + y) / size + 32, size), column = cut((x - y) / size + 32, size);
        const float sort = CellNoise(column, row, 151);
        pane = sort < 0.5f ? 1 : static_cast<int>(sort * 9.99f) - 5; // blue for the most part
    } else if (radius >= rings[0]) {
        const int petals = radius < rings[1] ? 8 : 16;
        const auto share = 1 / static_cast<float>(petals);
        const float turn = std::atan2(y, x) / FullTurn + 0.5f;
        // The length of a piece is its arc at this radius, so it grows outwards. Panes 0 and 1
        // take turns, and since 8 and 16 are even, they do so across the seam where turn jumps
        // from 1 to 0 as well.
        pane = (cut(turn / share, share * FullTurn * radius) + petals / 8) % 2;
    }

    const float glass = Smooth(0.003f, 0.007f, toLead) * FrameAt(u, v, recipe.Number("frame", 0.05f)).inner;
    const float tone = 0.75f + 0.5f * CloudNoise(u, v, 20, 3, 153);
    SurfacePoint point;
    point.colour = Lerp(recipe.ColourOf("rim", {0.17f, 0.16f, 0.15f, 1}), Scale(panes[pane], tone), glass);
    point.height = 0.9f - glass * 0.5f;
    point.glow = glass * Clamp01(recipe.Number("glow", 0.8f) * tone);
    point.wear = 1 - glass;
    return point;
}

// Rows of gauges, lamps and keys on a metal front.
SurfacePoint Console(const TextureRecipe& recipe, float u, float v) {
    const auto seed = static_cast<uint32_t>(recipe.Number("seed", 0)) + 131;
    const int columns = static_cast<int>(recipe.Number("columns", 4)),
              rows = static_cast<int>(recipe.Number("rows", 4));
    const Frame frame = FrameAt(u, v, 0.06f);
    const Cell cell = FindCell(std::clamp((u - 0.08f) / 0.84f, 0.0f, 0.999f),
                               std::clamp((v - 0.08f) / 0.84f, 0.0f, 0.999f), columns, rows, 0);
    const auto most = static_cast<float>(std::max(columns, rows)); // or round things would be stretched
    // Measures both ways in the shorter side of a cell. With four columns and two rows, x runs to
    // 0.5 either way and y to 1, so a radius of 0.4 is a true circle.
    const float x = (cell.u - 0.5f) * most / static_cast<float>(columns),
                y = (cell.v - 0.5f) * most / static_cast<float>(rows);
    const float radius = std::hypot(x, y);
    // One number per cell chooses what it holds: nothing below 0.12, a gauge below 0.4, a lamp
    // below 0.72 and a key above. Points beside the thing keep the bare metal.
    const float sort = CellNoise(cell.column, cell.row, seed);
    SurfacePoint point;
    point.colour =
        Scale(recipe.ColourOf("colour", {0.4f, 0.43f, 0.45f, 1}), 0.85f + CloudNoise(u, v, 12, 3, 133) * 0.25f);
    point.height = 0.9f - frame.inner * 0.2f;
    if (frame.inner < 0.5f || sort < 0.12f) return point;
    if (sort < 0.4f && radius < 0.4f) { // a gauge with its needle
        // At 0 the needle points straight up, and it swings up to 1.5 radians to either side. The
        // second condition cuts off the half behind the pivot.
        const float turn = CellNoise(cell.column, cell.row, seed + 1) * 3 - 1.5f;
        const bool isNeedle =
            std::fabs(x * std::cos(turn) + y * std::sin(turn)) < 0.04f && x * std::sin(turn) - y * std::cos(turn) > 0;
        point.colour = radius > 0.34f ? Colour{0.1f, 0.1f, 0.11f, 1}
                       : isNeedle     ? Colour{0.7f, 0.1f, 0.08f, 1}
                                      : Colour{0.88f, 0.86f, 0.78f, 1};
        point.height = radius > 0.34f ? 1.0f : 0.6f;
    } else if (sort >= 0.4f && sort < 0.72f && radius < 0.24f) { // a lamp
        constexpr Colour lamps[] = {{0.95f, 0.25f, 0.15f, 1}, {0.3f, 0.9f, 0.4f, 1}, {0.98f, 0.72f, 0.2f, 1}};
        const float light = 1.1f - radius * 2;
        // The factor 2.99 instead of 3 keeps the index at 2 even for noise of 1.
        point.colour = Scale(lamps[static_cast<int>(CellNoise(cell.column, cell.row, seed + 2) * 2.99f)], light);
        point.glow = recipe.Number("glow", 0.8f) * light;
        point.wear = 0;
    } else if (sort >= 0.72f && std::fabs(x) < 0.3f && std::fabs(y) < 0.3f) { // a key
        point.colour = recipe.ColourOf("keys", {0.16f, 0.17f, 0.18f, 1});
        point.height = 1;
    }
    return point;
}

// Settles first whether the point is wood, then which book it could belong to, then whether that
// book is there and tall enough, and only then paints a spine.
SurfacePoint Books(const TextureRecipe& recipe, float u, float v) {
    constexpr int shelves = 5, slots = 34;
    constexpr float board = 0.91f;
    const Cell shelf = FindCell(u, v, 1, shelves, 0);
    const Colour wood = recipe.ColourOf("colour", {0.35f, 0.22f, 0.12f, 1});
    if (shelf.v > board || FrameAt(u, v, 0.03f).inner < 0.5f)
        return {.colour = Scale(wood, 0.8f + CloudNoise(u * 0.1f, v, 32, 3, 113) * 0.4f), .height = 0.9f};

    // Some lean on their neighbours, and here and there one is missing.
    const float up = board - shelf.v, group = CellNoise(static_cast<int>(u * 8), shelf.row, 119);
    // The shift grows with the height above the board, so a book's foot stays put while its top
    // moves. It is the same for an eighth of the shelf, so neighbours lean together.
    const float leant = u + (group > 0.75f ? 0.012f * up : 0);
    // A leaning book may pass u = 1, so the place wraps round to the first slot. The middle of the
    // shelf stands in for v, so the height within the shelf plays no part in finding the book.
    const Cell book =
        FindCell(leant - std::floor(leant), (static_cast<float>(shelf.row) + 0.5f) / shelves, slots, shelves, 0, 0.9f);
    const auto own = [&](uint32_t seed) { return CellNoise(book.column, shelf.row, seed); };
    // Between 0.52 and 0.84 of the shelf, always less than the 0.91 below the next board. The
    // share of group makes books that stand together similar in height.
    const float size = 0.52f + 0.14f * group + 0.18f * own(111);
    if (up > size || own(121) < 0.05f) return {.colour = Scale(wood, 0.2f)};

    constexpr Colour covers[] = {{0.36f, 0.12f, 0.09f, 1}, {0.13f, 0.19f, 0.28f, 1}, {0.14f, 0.23f, 0.15f, 1},
                                 {0.42f, 0.28f, 0.15f, 1}, {0.26f, 0.16f, 0.11f, 1}, {0.52f, 0.45f, 0.33f, 1}};
    // Rounds the spine: 1 along its middle, 0 at both sides, where the colour below falls to a
    // quarter and makes the dark gap between books.
    const float round = std::sqrt(std::max(1 - 4 * (book.u - 0.5f) * (book.u - 0.5f), 0.0f));
    const float worn = 0.75f + 0.5f * CloudNoise(u, v, 48, 2, 123);
    // Counted in heights of this book, so label and gilt lines move with its size.
    const float high = up / size;
    const auto band = [&](float at, float half) { return std::fabs(high - at) < half; };
    // A label reaches from 0.63 to 0.81, between the gilt lines at 0.6 and 0.84; these are there
    // without a label, too.
    const bool isLabel = own(125) > 0.45f && band(0.72f, 0.09f),
               isGilt = band(0.86f, 0.012f) || band(0.14f, 0.012f) || band(0.6f, 0.01f) || band(0.84f, 0.012f);
    Colour colour = covers[static_cast<int>(own(117) * 5.99f)];
    if (isLabel) colour = Scale(colour, 0.5f);
    if (isGilt || (isLabel && band(0.72f, 0.02f))) colour = {0.72f, 0.58f, 0.3f, 1};
    return {.colour = Scale(colour, (0.25f + 0.95f * round) * worn), .height = 0.3f + 0.4f * round};
}
