/*
 * Works out what a material looks like at one place u, v of its picture: a colour and, depending
 * on the pattern, height, glow and wear. The patterns read numbers and colours from the recipe by
 * name, with fallbacks for those it leaves out, and combine noise, cells and soft steps. Nothing
 * is kept here between calls, so neighbouring points fit together only because they arrive at the
 * same cells and seeds. Plaster builds on Plain and Stripes on Blocks, while several patterns pass
 * their finished point to AddWornEdge, which needs v to run down the picture.
 */
#include "texturewriter/MaterialPatterns.h"

#include "texturewriter/Cells.h"
#include "texturewriter/Noise.h"
#include "texturewriter/Shading.h"
#include "texturewriter/TextureRecipe.h"

#include <algorithm>
#include <cmath>
#include <utility>

// The uppermost twelfth of a material is what models show along their edges.
static void AddWornEdge(SurfacePoint& point, const TextureRecipe& recipe, float u, float v) {
    if (!recipe.Has("edge") || v >= 1.0f / 12) return;
    // Even where the noise is 0 a third of the edge colour shows; from about 0.72 on it covers the
    // material wholly.
    const float bare = Clamp01(0.35f + 0.9f * CloudNoise(u, v, 12, 3, 235));
    point.colour = Lerp(point.colour, Scale(recipe.ColourOf("edge", point.colour), 0.9f), bare);
}

// How chisels and trowels have left a surface: sides of two sizes, each -1 to 1 as it faces the light.
static float Hewn(float u, float v, int columns, int rows) {
    // Shifts the place by up to 0.04 either way, so that the sides do not meet in straight lines.
    const float aside = u + 0.08f * (CloudNoise(u, v, 8, 4, 481) - 0.5f),
                down = v + 0.08f * (CloudNoise(u, v, 8, 4, 483) - 0.5f);
    // The weights add up to 1, which keeps the sum within -1 to 1 as long as both facets are. The
    // second set is twice as fine.
    return 0.6f * FindFacet(aside, down, columns, rows, 485).light +
           0.4f * FindFacet(aside, down, 2 * columns, 2 * rows, 487).light;
}

// How far a point of a stone lies from its edge, whose corners are rounded off by so much of it.
static float ToRoundedEdge(const Cell& cell, float rounding, int columns, int rows) {
    const float x = std::min(cell.u, 1 - cell.u), y = std::min(cell.v, 1 - cell.v);
    // Near a corner the distance is taken from a quarter circle. With rounding 0.2 a point at x =
    // y = 0.1 gets 0.2 - 0.141 = 0.059 instead of 0.1, and the corner itself gets -0.083, which is
    // outside the stone.
    const float inside =
        x < rounding && y < rounding ? rounding - std::hypot(rounding - x, rounding - y) : std::min(x, y);
    // Turns a fraction of a stone into a fraction of the picture, the measure that gap and bevel
    // are given in.
    return inside / static_cast<float>(std::max(columns, rows));
}

// Bricks, blocks, tiles and plates. Each stone has a tone and a height of its own.
SurfacePoint Blocks(const TextureRecipe& recipe, float u, float v) {
    int columns = static_cast<int>(recipe.Number("columns", 2)), rows = static_cast<int>(recipe.Number("rows", 4));
    float ragged = recipe.Number("ragged", 0.004f);
    float wobble = (CloudNoise(u, v, 16, 2, 5) - 0.5f) * 2 * ragged;
    Cell cell = FindCell(u, v, columns, rows, recipe.Number("shift", 0.5f), recipe.Number("uneven", 0));
    float gap = recipe.Number("gap", 0.012f), bevel = recipe.Number("bevel", 0.02f);
    // 0 in the joint and 1 on the stone. With the fallbacks the slope runs from 0.012 to 0.032 of
    // the picture, moved about by wobble so that edges are not ruled.
    float body = Smooth(gap, gap + bevel, cell.edge + wobble);
    if (const float rounding = recipe.Number("round", 0); rounding > 0) {
        // Gives the edge the profile of a quarter circle instead of a slope: halfway up the bevel
        // steep is 0.5 and body already 0.87. The clamp keeps the root real.
        const float steep = 1 - Clamp01((ToRoundedEdge(cell, rounding, columns, rows) + wobble - gap) / bevel);
        body = std::sqrt(1 - steep * steep);
    }
    // Taken from the number of the cell, so it is the same all over one stone. Colour and height
    // both use it: paler stones also stand out a little more.
    float tone = CellNoise(cell.column, cell.row, 3) - 0.5f;

    Colour stone = recipe.ColourOf("colour", {0.5f, 0.5f, 0.5f, 1});
    if (recipe.Has("colour2") && (cell.column + cell.row) % 2 != 0) stone = recipe.ColourOf("colour2", stone);
    const float grain = CloudNoise(u, v, 64, 2, 7) - 0.5f, pits = Smooth(0.66f, 0.76f, CloudNoise(u, v, 40, 3, 8));
    const float rough = recipe.Number("rough", 0.15f);
    const float hewn = recipe.Number("hewn", 0) * Hewn(u, v, 6, 9);
    const float strokes = GrainNoise(v, u, 26, 7, 3, 11) - 0.5f; // as a broad brush leaves them
    const float vary = recipe.Number("vary", 0.2f),
                warmth = 0.5f * vary * (CellNoise(cell.column, cell.row, 12) - 0.5f);
    // Lightens the top of a stone and darkens its foot, as light from above would. With vary 0.2
    // that is 0.05 either way; beyond 0.3 vary has no more effect here.
    const float fromAbove = 0.5f * std::min(vary, 0.3f) * (0.5f - cell.v);
    stone = Scale(stone, 1 + tone * vary + fromAbove + hewn + (0.5f * grain + 0.7f * strokes - 0.3f * pits) * rough);
    stone.r *= 1 + warmth;
    stone.b *= 1 - warmth;
    SurfacePoint point;
    // The stone's colour is complete at a body of 0.4, before the full height is reached, so most
    // of the bevel looks like stone and not like mortar.
    point.colour = Lerp(Scale(recipe.ColourOf("gapcolour", {0.2f, 0.2f, 0.2f, 1}), 1 + grain * 0.5f), stone,
                        Smooth(0.05f, 0.4f, body));
    point.height =
        body * (0.75f + tone * 0.15f) + (0.8f * CloudNoise(u, v, 16, 3, 9) + 0.15f * grain - 0.2f * pits) * rough;

    if (float rivet = recipe.Number("rivets", 0); rivet > 0) {
        float inset = 0.1f;
        // Folding the stone onto its corner lets one test place four rivets, a tenth of its width
        // and height in from the sides. Dividing by columns and rows separately measures in the
        // picture, so heads stay round on stones that are not square.
        float x = std::min(cell.u, 1 - cell.u), y = std::min(cell.v, 1 - cell.v);
        float distance = std::hypot((x - inset) / static_cast<float>(columns), (y - inset) / static_cast<float>(rows));
        float head = 1 - Smooth(rivet * 0.5f, rivet, distance);
        point.height += head * 0.5f;
        point.colour = Lerp(point.colour, Scale(stone, 1.25f), head * 0.6f);
    }
    return point;
}

// Rings that end in arches, fibres, and perhaps a knot that they flow round.
float TimberTone(float across, float v, int own) {
    // Fixed numbers for one board. Whoever calls must give the same own all over a board and
    // another one for the next, or their grain would be alike.
    const auto dice = [own](uint32_t seed) { return CellNoise(own, 5, seed); };
    const float knotUp = v - 0.15f - 0.7f * dice(501), aside = across - 0.03f * (dice(503) - 0.5f);
    // Fewer than half of the boards have a knot. It fades by a factor of e for 0.011 across or
    // 0.02 along, so it is longer in the direction of the grain.
    const float knot = dice(505) < 0.45f ? std::exp(-std::hypot(aside / 0.011f, knotUp / 0.02f)) : 0;
    const float heart = 0.05f * (dice(507) - 0.5f) + 0.02f * (SmoothNoise(dice(509), v, 3, 511) - 0.5f);
    const float wander =
        2.5f * SmoothNoise(dice(513), v, 4, 515) + 1.2f * GrainNoise(across + dice(517), v, 8, 5, 2, 519);
    // Counts rings outwards from the heart, at first 48 to a picture's width and closer towards
    // the sides. Wander shifts the count along the board, which draws the arches, and a knot adds
    // up to 3, which bends the lines round it.
    const float rings = 48 * std::fabs(across - heart) * (1 + 2 * std::fabs(across)) + 2.2f * wander + 3 * knot;
    const float ring = rings - std::floor(rings); // slowly darker, then light again at once
    const float fibres = GrainNoise(across + dice(521), v, 110, 6, 2, 523) - 0.5f;
    // The last fifth of a ring fades back to 0. Without that the tone would jump from -0.1 to 0.1
    // where the next ring begins.
    return 0.2f * (0.5f - ring * ring) * Smooth(1, 0.8f, ring) + 0.24f * fibres - 0.5f * knot;
}

// Boards side by side, with grain along them.
SurfacePoint Planks(const TextureRecipe& recipe, float u, float v) {
    // From here on boards stand upright whatever the recipe says; u and v are swapped back before
    // the worn edge is added.
    if (recipe.Number("lying", 0) != 0) std::swap(u, v);
    const int count = static_cast<int>(recipe.Number("count", 4));
    const Cell cell = FindCell(u, v, count, 1, 0);
    const float side = std::min(cell.u, 1 - cell.u) / static_cast<float>(count);
    const float body = Smooth(0.001f, 0.005f, side);
    float tone = CellNoise(cell.column, 7, 1) - 0.5f, joint = 1;
    int own = cell.column;
    if (recipe.Number("joints", 1) != 0) {
        // With noise from 0 to 1 the first joint lies between 0.08 and 0.42 and the second 0.25 to
        // 0.45 further on, so at most at 0.87. The inserted board therefore stays within the
        // picture.
        const float first = 0.08f + 0.34f * CellNoise(cell.column, 1, 13), second = first + 0.35f + 0.2f * tone;
        joint = std::min(std::fabs(v - first), std::fabs(v - second));
        if (v > first && v < second) { // another board; the one around it goes on in the next picture
            // Columns are numbered below count, so adding it gives a number that no other board in
            // the picture has, and with it another tone, grain and knot.
            own += count;
            tone = CellNoise(own, 7, 1) - 0.5f;
        }
    }
    const float grain = TimberTone((cell.u - 0.5f) / static_cast<float>(count), v, own);
    const float vary = recipe.Number("vary", 0.25f), warmth = 0.45f * vary * (CellNoise(own, 9, 1) - 0.5f);
    // One long side of the board catches the light and the other lies in shade, by 0.12 at most.
    const float rim = 0.12f * (Smooth(0.012f, 0.004f, cell.u / static_cast<float>(count)) -
                               Smooth(0.012f, 0.004f, (1 - cell.u) / static_cast<float>(count)));
    const Colour wood = recipe.ColourOf("colour", {0.45f, 0.3f, 0.18f, 1});
    SurfacePoint point;
    point.colour = Scale(wood, 1.02f + grain + tone * vary + rim);
    point.colour.r *= 1 + warmth;
    point.colour.b *= 1 - warmth;
    point.colour = Lerp(Scale(wood, 0.42f), point.colour, body * Smooth(0.001f, 0.004f, joint));
    point.height = 0.6f * body + 0.25f * grain;
    if (joint < 0.003f) point.height -= 0.4f;
    // Both side and joint are distances without a sign, so this one test sets nails near both
    // edges of the board, above and below a joint. Without joints, joint stays 1 and no nail
    // appears.
    const float nail = Oval(side - 0.02f, joint - 0.018f, 0.004f, 0.004f, 0.5f);
    point.colour = Scale(point.colour, 1 - 0.6f * nail);
    point.height -= 0.2f * nail;
    // AddWornEdge looks for the top of the picture itself, not for the end of a board.
    if (recipe.Number("lying", 0) != 0) std::swap(u, v);
    AddWornEdge(point, recipe, u, v);
    return point;
}

// How far a point lies from the edge between the two plates next to it, in widths of a plate. They repeat.
static float ToCrack(float u, float v, int plates, uint32_t seed) {
    const float x = u * static_cast<float>(plates), y = v * static_cast<float>(plates);
    const int column = static_cast<int>(std::floor(x)), row = static_cast<int>(std::floor(y));
    // A remainder in C++ keeps the sign: -1 % 4 is -1, and only adding 4 makes it plate 3. Callers
    // bend their coordinates, so u and v may lie outside 0 to 1.
    const auto wrap = [plates](int i) { return (i % plates + plates) % plates; };
    float nearest = 9, second = 9;
    for (int j = row - 1; j <= row + 1; ++j)
        for (int i = column - 1; i <= column + 1; ++i) {
            const float aside = 0.15f + 0.7f * CellNoise(wrap(i), wrap(j), seed),
                        up = 0.15f + 0.7f * CellNoise(wrap(i), wrap(j), seed + 1);
            const float away = std::hypot(static_cast<float>(i) + aside - x, static_cast<float>(j) + up - y);
            // Must come before nearest changes. With nearest 0.5 and second 0.8, a new centre at
            // 0.3 first moves 0.5 into second and then takes its place; the other way round, the
            // old nearest would be lost.
            second = std::min(second, std::max(nearest, away));
            nearest = std::min(nearest, away);
        }
    // 0 where two centres are equally far away, which is the line between their plates.
    return second - nearest;
}

struct Pebble {
    float height = 0; // 0 between them, 1 on top of a round one
    float tone = 0;
};

// The stone that lies at this point, of those scattered over so many cells across.
static Pebble FindPebble(float u, float v, int cells) {
    // The cast cuts towards 0 and the wrap below adds cells only once, so u and v must not be
    // negative. At least one cell is needed.
    const float x = u * static_cast<float>(cells), y = v * static_cast<float>(cells);
    const int column = static_cast<int>(x), row = static_cast<int>(y);
    Pebble found;
    for (int i = column - 1; i <= column + 1; ++i)
        for (int j = row - 1; j <= row + 1; ++j) {
            const int a = (i + cells) % cells, b = (j + cells) % cells;
            // Runs from -0.25 to 0.4 and leaves a cell without a stone when not above 0, which is
            // more than a third of them. At 0.4 a stone reaches no further than the neighbouring
            // cells, so looking at nine is enough.
            const float size = CellNoise(a, b, 273) * 0.65f - 0.25f;
            const float aside = static_cast<float>(i) + 0.2f + 0.6f * CellNoise(a, b, 275) - x,
                        up = static_cast<float>(j) + 0.2f + 0.6f * CellNoise(a, b, 277) - y;
            // A dome that falls to 0 at the stone's outline. The factor 1.8 presses it to about
            // three quarters of its width in height.
            const float height = size > 0 ? 1 - (aside * aside + 1.8f * up * up) / (size * size) : 0;
            // Where stones overlap the higher one is seen, and its tone goes with it.
            if (height > found.height) found = {height, CellNoise(a, b, 279)};
        }
    return found;
}

// Cast between boards, whose marks it keeps, as it does the holes of the rods that held them. Water has run down it.
SurfacePoint Concrete(const TextureRecipe& recipe, float u, float v) {
    const int rows = static_cast<int>(recipe.Number("rows", 2)), boards = static_cast<int>(recipe.Number("boards", 6));
    const Cell cell = FindCell(u, v, 1, rows, 0);
    const float across = cell.v * static_cast<float>(boards);
    const int board = static_cast<int>(across);
    const float inBoard = across - static_cast<float>(board), toMark = std::min(inBoard, 1 - inBoard);
    const float fine = CloudNoise(u, v, 110, 2, 7) - 0.5f, cloud = CloudNoise(u, v, 5, 5, 9) - 0.5f;
    // The number of the board is part of the seed, so the grain breaks off at a mark instead of
    // running across it.
    const float grain = GrainNoise(v, u, 56, 4, 3, 463 + static_cast<uint32_t>(board)) - 0.5f; // of the wood
    const float tone = CellNoise(board, cell.row, 461) - 0.5f;
    const float pit =
        Smooth(0.1f, 0.5f, FindPebble(u, v, 60).height) * Smooth(0.48f, 0.66f, CloudNoise(u, v, 6, 3, 465));
    const float mark = (1 - Smooth(0, 0.05f, toMark)) * Smooth(0.3f, 0.6f, CloudNoise(u, v, 7, 3, 467));
    // Strongest at the top of a casting, with a fifth left at its foot.
    const float stain = Smooth(0.52f, 0.8f, GrainNoise(u, v, 14, 1, 4, 469)) * (1 - 0.8f * cell.v);
    SurfacePoint point;
    point.colour = Scale(recipe.ColourOf("colour", {0.55f, 0.55f, 0.54f, 1}),
                         1 + 0.12f * tone + 0.26f * cloud + 0.1f * grain + 0.06f * fine - 0.25f * pit - 0.14f * mark);
    point.colour = Lerp(point.colour, recipe.ColourOf("stain", {0.3f, 0.27f, 0.23f, 1}), 0.45f * stain);
    point.height = 0.6f + 0.05f * tone + 0.05f * grain + 0.02f * fine - 0.14f * pit - 0.1f * mark;

    // The folds reach 0 at a quarter and at three quarters, which makes four holes in a casting.
    // Dividing by rows measures both ways in the picture and keeps the holes round.
    const float holeX = std::fabs(std::fabs(u - 0.5f) - 0.25f),
                holeY = std::fabs(std::fabs(cell.v - 0.5f) - 0.25f) / static_cast<float>(rows);
    const float hole = 1 - Smooth(0.009f, 0.012f, std::hypot(holeX, holeY));
    point.colour = Scale(point.colour, 1 - 0.45f * hole);
    point.height -= 0.35f * hole;

    const float gap = recipe.Number("gap", 0.003f);
    const float body = Smooth(gap, gap + 0.003f, cell.edge + 0.0015f * fine);
    point.colour = Scale(point.colour, 0.4f + 0.6f * body);
    point.height *= 0.3f + 0.7f * body;
    return point;
}

// Plaster, concrete, earth, rock: nothing but grain of several sizes, and a second colour in patches.
SurfacePoint Plain(const TextureRecipe& recipe, float u, float v) {
    int cells = static_cast<int>(recipe.Number("cells", 6));
    float rough = recipe.Number("rough", 0.4f);
    float cloud = CloudNoise(u, v, cells, 6, 31), fine = CloudNoise(u, v, 80, 3, 37);
    // Folding the noise at its middle gives 0 along the lines where it crosses 0.5; 1 - sharp
    // turns these into crests further down.
    float sharp = std::fabs(CloudNoise(u, v, cells * 2, 4, 41) - 0.5f) * 2; // ridges
    Colour colour = recipe.ColourOf("colour", {0.5f, 0.5f, 0.5f, 1});
    float patch = Smooth(0.48f, 0.62f, CloudNoise(u, v, 3, 4, 43));
    // Without a second colour the first one is blended with itself, so patches then have no
    // effect.
    colour = Lerp(colour, recipe.ColourOf("colour2", colour), patch * recipe.Number("patches", 1));
    SurfacePoint point;
    const float trowelled = recipe.Number("trowelled", 0);
    const float strokes = trowelled > 0 ? trowelled * Hewn(u, v, 5, 7) : 0;
    point.colour =
        Scale(colour, 0.87f + cloud * 0.16f + strokes + (fine - 0.5f) * 1.2f * recipe.Number("grain", 0.15f));
    point.height =
        Lerp(cloud, 1 - sharp, recipe.Number("ridges", 0)) * rough + fine * 0.12f * (1 - recipe.Number("polish", 0));
    if (recipe.Has("stones")) { // that many across, if each cell had one
        // Moving the place a little makes the outlines of stones uneven. Both shifts are upwards,
        // since FindPebble takes no negative coordinates. A recipe that names stones must give at
        // least 1, for the number is used as a divisor.
        const Pebble pebble =
            FindPebble(u + 0.02f * sharp, v + 0.02f * cloud, static_cast<int>(recipe.Number("stones", 0)));
        const Colour stone =
            Scale(recipe.ColourOf("stonecolour", colour), 0.7f + 0.5f * pebble.tone + 0.3f * (fine - 0.5f));
        point.colour = Lerp(point.colour, stone, Smooth(0, 0.15f, pebble.height));
        // The pebble's height falls with the square of the distance, so its root makes a round
        // dome. It starts from 0 and only grows, which keeps the root real.
        point.height += 0.4f * std::sqrt(pebble.height);
    }
    if (const float layers = recipe.Number("layers", 0); layers > 0) { // beds of rock, one on the other
        const float bent = v + 0.12f * (CloudNoise(u, v, 3, 4, 57) - 0.5f);
        // The noise is read along one fixed column, so a bed runs through the whole width and only
        // bent makes it rise and sink. Taking off the floor brings bent back to between 0 and 1.
        const float bed = CloudNoise(0.5f, bent - std::floor(bent), 9, 3, 59) - 0.5f;
        point.height += 2.2f * layers * bed;
        point.colour = Scale(point.colour, 1 + 1.5f * layers * bed);
    }
    if (float cracks = recipe.Number("cracks", 0); cracks > 0) {
        const float ragged = 0.05f * (CloudNoise(u, v, 24, 3, 45) - 0.5f);
        const float line = ToCrack(u + ragged, v - ragged, 4, 47);
        const float place = Smooth(0.45f, 0.7f, SmoothNoise(u, v, 4, 53)); // they run out at their ends
        // Where place is 0 there is no crack; from a third on it has its full depth. Its width
        // grows with place as well, from 0.004 to 0.016 of a plate.
        const float crack = (1 - Smooth(0, 0.004f + 0.012f * place, line)) * std::min(place * 3, 1.0f) * cracks;
        point.height -= crack * 0.35f;
        point.colour = Scale(point.colour, 1 - crack * 0.5f);
    }
    AddWornEdge(point, recipe, u, v);
    return point;
}

// How high a point of a mountain's flank lies: ribs run down it, and finer ones down theirs.
static float FlankHeight(float u, float v) {
    const float aside = u + 0.22f * (CloudNoise(u, v, 3, 3, 311) - 0.5f), down = v + 0.1f * CloudNoise(u, v, 5, 2, 313);
    float height = 0, weight = 0.5f, onRib = 1;
    for (int i = 0; i < 4; ++i, weight *= 0.5f) {
        // Four sizes, from 7 by 3 to 56 by 24, with weights halving from 0.5, so the height stays
        // below 1. A rib is highest where its noise is 0.5. onRib carries it into the next size:
        // finer ribs count fully on a crest, but only 0.35 in a hollow.
        const float rib = 1 - std::fabs(2 * GrainNoise(aside, down, 7 << i, 3 << i, 1, 301 + 17 * i) - 1);
        height += weight * rib * onRib;
        onRib = 0.35f + 0.65f * rib;
    }
    return height;
}

// A mountain's flank as one sees it from far away, with one side of each rib in the light. Snow lies between the ribs.
SurfacePoint Flank(const TextureRecipe& recipe, float u, float v) {
    constexpr float step = 1.0f / 256, steepness = 26;
    const float height = FlankHeight(u, v);
    // The slope comes from the heights on both sides of the point, which takes four more calls of
    // FlankHeight. Where the flank rises to the right the normal leans to the left.
    const Vector3 normal =
        Normalized(Vector3{steepness * (FlankHeight(u - step, v) - FlankHeight(u + step, v)),
                           0.6f * steepness * (FlankHeight(u, v - step) - FlankHeight(u, v + step)), 1});
    // The light comes from the upper left, as v grows downwards. Sides turned away get 0 instead
    // of a negative value and keep the 0.4 added below.
    const float light = std::max(Dot(normal, Normalized(Vector3{-0.62f, -0.4f, 0.67f})), 0.0f);
    const Colour stone = recipe.ColourOf("colour", {0.5f, 0.47f, 0.42f, 1});
    SurfacePoint point;
    point.wear = 0;
    point.colour =
        Scale(Lerp(recipe.ColourOf("colour2", stone), stone, Smooth(0.25f, 0.75f, height)), 0.4f + 0.9f * light);
    if (recipe.Has("snow")) {
        // The limits are given in falling order: full snow below a height of 0.55, none above
        // 0.78. The noise moves this by up to 0.125 so that the line is ragged.
        const float snow = Smooth(0.78f, 0.55f, height + 0.25f * (CloudNoise(u, v, 9, 4, 333) - 0.5f));
        point.colour = Lerp(point.colour, Scale(recipe.ColourOf("snow", stone), 0.65f + 0.42f * light), snow);
    }
    point.colour = Scale(point.colour, 0.9f + 0.2f * CloudNoise(u, v, 60, 2, 41));
    return point;
}

// Sand that the wind has laid in ripples, here and there blown smooth.
SurfacePoint Sand(const TextureRecipe& recipe, float u, float v) {
    const float bend = 2.4f * CloudNoise(u, v, 3, 3, 267),
                grain = recipe.Number("grain", 1) * (CloudNoise(u, v, 96, 2, 269) - 0.5f);
    // count is the number of ripples down the picture. A whole number lets the last one meet the
    // first where the picture repeats; bend shifts them by up to 2.4 ripples.
    const float wave = 0.5f + 0.5f * std::sin((v * recipe.Number("count", 16) + bend) * FullTurn);
    // The square makes crests narrow and troughs wide.
    const float ripple = wave * wave * Smooth(0.3f, 0.6f, CloudNoise(u, v, 4, 2, 271));
    const Colour colour = recipe.ColourOf("colour", {0.8f, 0.68f, 0.48f, 1});
    SurfacePoint point;
    point.colour = Lerp(colour, recipe.ColourOf("colour2", colour), CloudNoise(u, v, 3, 4, 43));
    point.colour = Scale(point.colour, 0.9f + 0.1f * ripple + 0.25f * grain);
    point.height = 0.35f * ripple + 0.12f * grain;
    return point;
}

// Where it has come off, one sees the bricks behind it.
SurfacePoint Plaster(const TextureRecipe& recipe, float u, float v) {
    constexpr int columns = 20, rows = 40; // the picture is shown larger than others
    SurfacePoint point = Plain(recipe, u, v);
    // Lifts the plaster above the bricks, whose height further down is at most 0.3, so that a hole
    // lies deeper than what surrounds it.
    point.height += 0.6f;
    const float grain = CloudNoise(u, v, 48, 3, 49);
    // The narrow range makes a sharp, broken edge; the grain frays it.
    const float fallen = Smooth(0.655f, 0.663f, CloudNoise(u, v, 4, 5, 59) + 0.02f * (grain - 0.5f));
    if (fallen <= 0) return point;
    const Cell cell = FindCell(u, v, columns, rows, 0.5f);
    const float body = Smooth(0.001f, 0.004f, cell.edge + 0.002f * (grain - 0.5f));
    const Colour brick = Scale(recipe.ColourOf("brick", {0.56f, 0.37f, 0.28f, 1}),
                               0.6f + 0.4f * CellNoise(cell.column, cell.row, 3) + 0.4f * grain);
    const Colour behind = Lerp(recipe.ColourOf("mortar", {0.42f, 0.38f, 0.33f, 1}), brick, body);
    point.colour = Lerp(point.colour, behind, fallen);
    point.height = Lerp(point.height, 0.2f * body + 0.1f * grain, fallen);
    return point;
}

// Steel that was ground or brushed lengthwise, perhaps painted.
SurfacePoint Metal(const TextureRecipe& recipe, float u, float v) {
    const float brush = GrainNoise(u, v, 3, 64, 2, 231), smudge = CloudNoise(u, v, 4, 4, 233);
    // The same noise as in AddWornEdge, so the edge is most worn where the steel beside it is
    // bare.
    const float worn = CloudNoise(u, v, 12, 3, 235);
    const Colour colour = recipe.ColourOf("colour", {0.3f, 0.32f, 0.35f, 1}),
                 edge = recipe.ColourOf("edge", Scale(colour, 1.8f));
    SurfacePoint point;
    point.colour = Scale(colour, 0.87f + 0.3f * (brush - 0.5f) * recipe.Number("brush", 1) + 0.32f * smudge);
    const float bare = Smooth(0.66f, 0.72f, worn) * recipe.Number("worn", 0.4f);
    point.colour = Lerp(point.colour, Scale(edge, 0.85f + 0.3f * brush), bare);
    // Nearly 0 only where the noise crosses 0.5, which draws thin lines. Adding a part of v to u
    // slants them.
    const float scratch = std::fabs(GrainNoise(u + 0.3f * v, v, 2, 24, 2, 237) - 0.5f);
    point.colour = Lerp(point.colour, edge, 0.35f * (1 - Smooth(0.001f, 0.005f, scratch)));
    point.height = 0.5f + 0.05f * brush;
    if (const float lines = recipe.Number("lines", 0); lines > 0) { // cut into a grip, crosswise
        // The remainder would be negative for a negative value, and u - v can be; adding 1
        // prevents that. Lines should be a whole number for the cuts to meet where the picture
        // repeats.
        const float a = std::fmod((u + v) * lines, 1.0f), b = std::fmod((u - v + 1) * lines, 1.0f);
        // 0 in a cut, where a or b is 0.5, and 1 at the tops halfway between cuts. It replaces the
        // brushed height altogether.
        const float ridge = std::min(std::fabs(a - 0.5f), std::fabs(b - 0.5f)) * 2;
        point.height = ridge;
        point.colour = Scale(point.colour, 0.6f + 0.7f * ridge);
    }
    AddWornEdge(point, recipe, u, v);
    return point;
}

// Smooth paint on steel: where it has come off the steel rusts, and rain takes the rust down.
SurfacePoint Painted(const TextureRecipe& recipe, float u, float v) {
    const float worn = recipe.Number("worn", 1);
    const auto flaked = [worn](float x, float y) {
        return Smooth(0.68f, 0.7f, CloudNoise(x, y, 7, 6, 531) + 0.03f * worn);
    };
    const float cloud = CloudNoise(u, v, 3, 5, 535) - 0.5f, fine = CloudNoise(u, v, 90, 2, 537) - 0.5f;
    const float small = Smooth(0.78f, 0.8f, CloudNoise(u, v, 30, 3, 533) + 0.03f * worn);
    const float chip = std::max(flaked(u, v), small), rusty = CloudNoise(u, v, 24, 4, 539);
    float stain = 0;
    const float aside = u + 0.004f * (CloudNoise(u, v, 20, 2, 541) - 0.5f);
    constexpr int steps = 20; // each 0.006 of the picture
    // Looks upwards for flakes that rust could have run from, as far as 0.114 of the picture. The
    // stain weakens with the way: a flake 5 steps above gives 1 - 5 / 20 = 0.75. Taking the
    // largest keeps several flakes above each other from adding up. The small chips leave no
    // stain.
    for (int step = 1; step < steps; ++step)
        stain = std::max(stain,
                         flaked(aside, v - 0.006f * static_cast<float>(step)) * (1 - static_cast<float>(step) / steps));
    const Colour rust{0.36f, 0.2f, 0.11f, 1}, paint = recipe.ColourOf("colour", {0.5f, 0.2f, 0.15f, 1});
    SurfacePoint point;
    point.colour = Lerp(Scale(paint, 1 + 0.35f * cloud + 0.08f * fine), rust, 0.4f * stain);
    // Comes after the stain, so a chip shows bare or rusty steel and not stained paint.
    point.colour = Lerp(point.colour,
                        Lerp(recipe.ColourOf("bare", {0.3f, 0.29f, 0.28f, 1}), rust, Smooth(0.4f, 0.6f, rusty)), chip);
    point.height = 0.5f - 0.1f * chip + 0.08f * chip * rusty + 0.01f * fine;
    return point;
}

// Fine oiled wood with its grain lengthwise.
SurfacePoint Walnut(const TextureRecipe& recipe, float u, float v) {
    const float bend = 0.12f * SmoothNoise(u, v, 3, 241);
    // Both noises have far fewer cells along u than along v, which stretches them lengthwise. They
    // share bend, so pores follow the rings.
    const float rings = GrainNoise(u, v + bend, 2, 10, 2, 243), pores = GrainNoise(u, v + bend, 6, 72, 2, 245);
    const Colour colour = recipe.ColourOf("colour", {0.42f, 0.25f, 0.14f, 1});
    SurfacePoint point;
    point.colour = Scale(colour, 0.5f + 0.75f * rings + 0.35f * pores);
    point.colour = Lerp(point.colour, Scale(colour, 0.4f), Smooth(0.6f, 0.75f, pores) * 0.5f);
    point.height = 0.5f - 0.08f * pores;
    AddWornEdge(point, recipe, u, v);
    return point;
}

// Rounded tiles that hang over each other.
SurfacePoint Shingles(const TextureRecipe& recipe, float u, float v) {
    const int columns = static_cast<int>(recipe.Number("columns", 8)),
              rows = static_cast<int>(recipe.Number("rows", 8));
    const float y = v * static_cast<float>(rows);
    int row = static_cast<int>(y);
    const auto across = [&](int r) { return u * static_cast<float>(columns) + (r % 2 != 0 ? 0.5f : 0) + 1; };
    const auto inTile = [](float x) { return x - std::floor(x); };
    // The lower edge of the tile above reaches into this row, farthest in its middle.
    const float above = inTile(across(row + 1)) * 2 - 1;
    // The tile above hangs in by 0.35 of a row at its middle and by nothing at its sides. In the
    // middle a point 0.2 down the row gives -0.15 and so still belongs to the tile above.
    float below = y - static_cast<float>(row) - 0.35f * std::sqrt(std::max(1 - above * above, 0.0f));
    const bool isAbove = below < 0;
    // Goes back one row without passing below 0. The shift of a row depends on whether its number
    // is odd, so rows must be even: with 8, row 0 becomes 7, which is odd just like the row + 1
    // used for above.
    if (isAbove) row += rows - 1;
    const float x = across(row), place = inTile(x);
    const float side = std::min(place, 1 - place);
    const float hang = isAbove ? 1 + below : below * 0.75f; // 0 where the next one covers it, 1 at its edge
    const float tone = CellNoise(static_cast<int>(x) % columns, row % rows, 251) - 0.5f;
    const float grain = CloudNoise(u, v, 64, 3, 253);
    SurfacePoint point;
    point.colour = Scale(recipe.ColourOf("colour", {0.5f, 0.27f, 0.2f, 1}),
                         (0.75f + 0.3f * grain + tone * recipe.Number("vary", 0.3f)) * (0.6f + 0.4f * hang) *
                             (0.6f + 0.4f * Smooth(0, 0.05f, side)));
    point.height = 0.25f + 0.5f * hang + 0.25f * std::sin(place * FullTurn / 2) + 0.05f * grain;
    return point;
}

// Sheet metal with raised bars that keep boots from slipping.
SurfacePoint Tread(const TextureRecipe& recipe, float u, float v) {
    const auto count = recipe.Number("count", 12);
    const float x = u * count, y = v * count;
    const int column = static_cast<int>(x), row = static_cast<int>(y);
    const float inX = x - static_cast<float>(column) - 0.5f, inY = y - static_cast<float>(row) - 0.5f;
    // Neighbouring bars lean opposite ways. For turn 1 a point with inX = inY = 0.3 gets along
    // 0.42 and aside 0, so this bar lies on the diagonal. An even count keeps the change going
    // where the picture repeats.
    const float turn = (column + row) % 2 != 0 ? 1.0f : -1.0f;
    const float along = (inX + turn * inY) * 0.70710678f, aside = (inY - turn * inX) * 0.70710678f;
    const float bar = Oval(along, aside, 0.46f, 0.13f, 0.5f);
    const float brush = GrainNoise(u, v, 4, 48, 2, 257), smudge = CloudNoise(u, v, 5, 4, 259);
    SurfacePoint point;
    point.colour =
        Scale(recipe.ColourOf("colour", {0.4f, 0.43f, 0.45f, 1}), 0.7f + 0.2f * brush + 0.3f * smudge + 0.2f * bar);
    point.height = 0.4f + 0.4f * bar;
    return point;
}

// Bars with holes between them.
SurfacePoint Grate(const TextureRecipe& recipe, float u, float v) {
    int count = static_cast<int>(recipe.Number("count", 8));
    Cell cell = FindCell(u, v, count, count, 0);
    float bar = recipe.Number("bar", 0.22f);
    float x = std::min(cell.u, 1 - cell.u), y = std::min(cell.v, 1 - cell.v);
    float inside = std::min(x, y);
    SurfacePoint point;
    point.colour = recipe.ColourOf("colour", {0.35f, 0.35f, 0.37f, 1});
    // Bars lie along the borders of the cells, highest on the border itself. They take up bar on
    // both sides, so 0.22 leaves a hole of 0.56 of a cell; from 0.5 on there is no hole left.
    point.height = 1 - Smooth(0, bar, inside);
    if (inside > bar) point.colour = {0, 0, 0, 0};
    return point;
}

// Leaves over each other, with holes between them, or the shadow inside of a thick crown.
SurfacePoint Leaves(const TextureRecipe& recipe, float u, float v) {
    const int count = static_cast<int>(recipe.Number("count", 9));
    const float size = recipe.Number("size", 0.75f), slim = recipe.Number("slim", 2.2f),
                spread = recipe.Number("spread", 1); // 0 where all hang down
    SurfacePoint point;
    point.colour = recipe.ColourOf("colour2", {0, 0, 0, 0});
    const int left = static_cast<int>(u * static_cast<float>(count)),
              top = static_cast<int>(v * static_cast<float>(count));
    // A leaf may reach out of its cell, so the neighbours are searched too. Its centre keeps 0.2
    // away from the cell's border, so this is enough up to a size of 1.2.
    for (int column = left - 1; column <= left + 1; ++column)
        for (int row = top - 1; row <= top + 1; ++row) {
            const int i = (column + count) % count, j = (row + count) % count;
            const float height = CellNoise(i, j, 141);
            // One random height decides both whether a leaf is missing and which leaf lies on top.
            // A lower leaf that comes later in the loop must not paint over a higher one.
            if (height < recipe.Number("holes", 0.2f) || height < point.height) continue;
            const float x =
                u * static_cast<float>(count) - static_cast<float>(column) - 0.2f - 0.6f * CellNoise(i, j, 143);
            const float y =
                v * static_cast<float>(count) - static_cast<float>(row) - 0.2f - 0.6f * CellNoise(i, j, 147);
            // A quarter turn points the leaf down the picture. Spread 1 adds up to half a turn
            // either way, spread 0 nothing.
            const float turn = (0.25f + (CellNoise(i, j, 149) - 0.5f) * spread) * FullTurn;
            const float along = x * std::cos(turn) + y * std::sin(turn),
                        across = y * std::cos(turn) - x * std::sin(turn);
            const float cover = Smooth(size, size - 0.07f, std::hypot(along, across * slim));
            if (cover <= 0) continue;
            const Colour leaf = Scale(recipe.ColourOf("colour", {0.3f, 0.42f, 0.18f, 1}),
                                      0.5f + height * 0.6f + std::fabs(across) * 0.5f);
            // Over an empty point the blend starts from the leaf's own colour with alpha 0, so its
            // soft edge fades out without taking on the colour of the empty background.
            point.colour = Lerp(point.colour.a > 0 ? point.colour : Colour{leaf.r, leaf.g, leaf.b, 0}, leaf, cover);
            // A thin rim does not count as being on top, or it would keep out leaves that should
            // show through it.
            if (cover > 0.5f) point.height = height;
        }
    const float clump = Smooth(0.34f, 0.66f, CloudNoise(u, v, 6, 3, 153)) - 0.5f; // with shade between them
    point.colour = Scale(point.colour, 0.7f + 0.6f * CloudNoise(u, v, 4, 2, 151) + recipe.Number("clumps", 0) * clump);
    return point;
}

// Warning stripes on metal, painted and chipped.
SurfacePoint Stripes(const TextureRecipe& recipe, float u, float v) {
    constexpr float soft = 0.003f; // of the picture: as wide as one of its points
    SurfacePoint point = Blocks(recipe, u, v);
    const float count = recipe.Number("count", 4), band = (u + v) * count, place = band - std::floor(band);
    // The paints change at 0.5 and at the ends of a band, so the nearest of the three counts.
    // Dividing by count measures in the picture, as soft does.
    const float toEdge = std::min(std::fabs(place - 0.5f), std::min(place, 1 - place)) / count;
    // Both sides reach 0.5 at the border and so meet without a step. With count 4 and place 0.506
    // the distance is 0.0015, half of soft, which gives 0.75 of the second paint.
    const float second = place > 0.5f ? 0.5f + 0.5f * Clamp01(toEdge / soft) : 0.5f - 0.5f * Clamp01(toEdge / soft);
    Colour paint = Lerp(recipe.ColourOf("paint", {0.85f, 0.65f, 0.1f, 1}),
                        recipe.ColourOf("paint2", {0.08f, 0.08f, 0.08f, 1}), second);
    paint = Scale(paint, 1 + 0.3f * (CloudNoise(u, v, 5, 4, 65) - 0.5f));
    const float scuffed = Smooth(0.64f, 0.66f, CloudNoise(u, v, 9, 6, 61)),
                scratched = Smooth(0.72f, 0.76f, GrainNoise(u + 0.3f * v, v, 60, 7, 3, 63));
    // What shows through is the metal from Blocks, whose height is kept under the paint as well.
    point.colour = Lerp(paint, point.colour, std::max(scuffed, 0.6f * scratched));
    return point;
}

// Draws bright veins on a darker ground: they run where a noise, itself bent by another noise,
// crosses its middle. Squaring the light narrows them in the colour, while height and glow use it
// as it is.
SurfacePoint Liquid(const TextureRecipe& recipe, float u, float v) {
    float bend = CloudNoise(u, v, 4, 3, 71) * 0.3f;
    float veins = std::fabs(CloudNoise(u + bend, v + bend, 6, 3, 73) - 0.5f) * 2;
    float light = 1 - Smooth(0, recipe.Number("veins", 0.25f), veins);
    SurfacePoint point;
    point.colour = Lerp(recipe.ColourOf("colour", {0.1f, 0.25f, 0.35f, 1}),
                        recipe.ColourOf("colour2", {0.4f, 0.65f, 0.7f, 1}), light * light);
    point.height = 0.5f + light * 0.2f;
    point.glow = recipe.Number("glow", 0) * (0.35f + light * 0.65f);
    point.wear = 0;
    return point;
}

// Water that falls, in strands with air between them.
SurfacePoint Falls(const TextureRecipe& recipe, float u, float v) {
    const float aside = u + 0.02f * (CloudNoise(u, v, 5, 2, 335) - 0.5f);
    const float strands = 0.6f * GrainNoise(aside, v, 26, 2, 3, 337) + 0.4f * GrainNoise(aside, v, 60, 6, 3, 339);
    const float white = Smooth(0.42f, 0.66f, strands);
    SurfacePoint point;
    point.wear = 0;
    point.colour =
        Lerp(recipe.ColourOf("colour", {0.3f, 0.5f, 0.55f, 1}), recipe.ColourOf("colour2", {1, 1, 1, 1}), white);
    // Even between the strands 0.3 remains, so the fall is thin there but has no holes.
    point.colour.a = 0.3f + 0.7f * white;
    return point;
}

// Light that falls through the air, and is lost before it reaches the ground.
SurfacePoint Ray(const TextureRecipe& recipe, float, float v) {
    SurfacePoint point;
    point.colour = recipe.ColourOf("colour", {1, 0.9f, 0.7f, 1});
    // Full down to 0.35 of the picture, then fading to nothing at its foot.
    point.colour.a = Smooth(1, 0.35f, v);
    point.wear = 0;
    return point;
}

// A dark crust, broken into plates, with the fire between them.
SurfacePoint Lava(const TextureRecipe& recipe, float u, float v) {
    const float bendU = 0.3f * (CloudNoise(u, v, 4, 4, 311) - 0.5f),
                bendV = 0.3f * (CloudNoise(u, v, 4, 4, 312) - 0.5f);
    const auto plates = static_cast<int>(recipe.Number("plates", 4));
    const float edge = ToCrack(u + bendU, v + bendV, plates, 313), rough = CloudNoise(u, v, 20, 4, 315);
    // With the fallback of 0.16 the width goes from 0.016 to 0.304 of a plate, so some cracks
    // nearly close and others gape. It must stay above 0, since heat divides by it.
    const float width =
        recipe.Number("cracks", 0.16f) * (0.1f + 1.8f * Smooth(0.35f, 0.7f, CloudNoise(u, v, 3, 3, 316)));
    const float fire = 1 - Smooth(width * 0.35f, width, edge + 0.05f * (rough - 0.5f));
    // 1 in the middle of a crack and still 0.45 at a distance of one width, so the warm colour
    // reaches beyond the fire into the crust. Fire is laid over it afterwards.
    const float heat = std::exp(-edge / width * 0.8f); // of the crust beside it
    SurfacePoint point;
    point.colour = Scale(recipe.ColourOf("colour", {0.12f, 0.07f, 0.06f, 1}), 0.5f + rough);
    point.colour = Lerp(point.colour, recipe.ColourOf("warm", {0.7f, 0.13f, 0.03f, 1}), Clamp01(heat * 0.9f));
    point.colour = Lerp(point.colour, recipe.ColourOf("colour2", {1, 0.65f, 0.2f, 1}), fire);
    point.height = 0.3f + 0.5f * (1 - fire) + 0.3f * rough;
    // Half the heat glows too, so the light does not end abruptly at the rim of the fire.
    point.glow = recipe.Number("glow", 0) * std::max(fire, 0.5f * heat);
    point.wear = 0;
    return point;
}
