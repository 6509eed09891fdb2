/*
 * Works out colour and relief of hair, skin, clothes and leather for one place of a picture at a
 * time, keeping nothing between calls. A pattern starts from its base material, with colours and
 * options read from the recipe, and then lays folds, seams, shadows and fittings over it. The
 * order of these steps matters, since later ones shade or hide what is already there. Here v grows
 * downwards, and many details are placed by their distance from the middle, u = 0.5, so that one
 * formula draws both sides.
 */
#include "texturewriter/PeoplePatterns.h"

#include "texturewriter/Noise.h"
#include "texturewriter/Shading.h"
#include "texturewriter/TextureRecipe.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

// Paints over a point.
void Cover(SurfacePoint& point, Colour colour, float amount) {
    // Changes the colour alone; whoever lays something thick on the point has to raise its height
    // too.
    point.colour = Lerp(point.colour, colour, amount);
}

// Threads, and the tones of its dye.
SurfacePoint Cloth(const TextureRecipe& recipe, float u, float v) {
    const float weave = CloudNoise(u, v, 96, 2, 151), tone = CloudNoise(u, v, 4, 3, 153);
    SurfacePoint point;
    point.colour = Scale(recipe.ColourOf("colour", {0.4f, 0.4f, 0.4f, 1}), 0.88f + 0.16f * tone + 0.16f * weave);
    point.height = 0.2f + 0.04f * weave;
    if (recipe.Has("stripes")) {
        // Runs from 0.5 at the ends of a period to 0 in its middle, so the second colour takes
        // about half of it. With 8 stripes, v = 0 gives 0.5 and is covered, while v = 1/16 gives 0
        // and keeps the base colour.
        const float stripe = std::fabs(std::fmod(v * recipe.Number("stripes", 8), 1.0f) - 0.5f);
        Cover(point, Scale(recipe.ColourOf("colour2", point.colour), 0.8f + 0.4f * weave),
              Smooth(0.22f, 0.26f, stripe));
    }
    return point;
}

// A negative amount brightens: -0.16 multiplies the colour by 1.16. Folds rely on this for their
// ridges.
void Darken(SurfacePoint& point, float amount) {
    point.colour = Scale(point.colour, 1 - amount);
}

// Folds side by side, one for each whole number of `across`: a round ridge in the light, then a narrow dark valley.
void AddFolds(SurfacePoint& point, float across, float depth) {
    const float share = across - std::floor(across);
    const float ridge = Oval(share - 0.3f, 0, 0.3f, 1, 1), valley = Smooth(0.4f, 0.8f, share) * Smooth(1, 0.8f, share);
    // The strength, 0.45 to 1, hangs on the number of the fold, so it stays the same across one
    // fold but differs between neighbours.
    const float own = 0.45f + 0.55f * CellNoise(static_cast<int>(std::floor(across)), 0, 155);
    Darken(point, depth * own * (0.5f * valley - 0.26f * ridge));
}

// A sewn edge: a groove with stitches beside it.
void AddSeam(SurfacePoint& point, float distance, float along) {
    const float groove = 1 - Smooth(0, 0.008f, std::fabs(distance));
    point.height -= 0.25f * groove;
    point.colour = Scale(point.colour, 1 - 0.35f * groove);
    // Two rows, 0.014 to 0.022 away on either side of the groove. Along them a stitch fills 0.6 of
    // every 1/40, and the rest is a gap.
    const bool isStitch = std::fabs(std::fabs(distance) - 0.018f) < 0.004f && std::fmod(along * 40, 1.0f) < 0.6f;
    if (isStitch) point.colour = Scale(point.colour, 1.25f);
}

void AddButton(SurfacePoint& point, const TextureRecipe& recipe, float x, float y) {
    const float button = Oval(x, y, 0.0095f, 0.015f, 0.2f);
    // The shadow is larger and lies a little lower. It has to come before the button, which hides
    // all but its rim.
    Darken(point, 0.4f * Oval(x, y - 0.008f, 0.014f, 0.022f, 0.7f));
    // Lit from above: the factor falls from 1.2 at the top edge, y = -0.015, to 0.6 at the bottom
    // edge.
    Cover(point, Scale(recipe.ColourOf("buttons", {0.7f, 0.58f, 0.3f, 1}), 0.9f - 20 * y), button);
    point.height += 0.35f * button;
}

} // namespace

// In locks that part and meet, with a sheen where the head is roundest.
SurfacePoint Hair(const TextureRecipe& recipe, float u, float v) {
    // Bends the strands by moving the place where the noise is read; the second part grows with v,
    // so the middle bends more further down.
    const float waved = u + 0.035f * SmoothNoise(u, v, 5, 171) + 0.1f * v * Oval(u - 0.5f, 0, 0.3f, 1, 1);
    const float strands = GrainNoise(waved, v, 64, 5, 2, 173), locks = GrainNoise(waved, v, 22, 3, 1, 175);
    // The band lies between v = 0.16 and 0.28, shifted by each lock's own noise, which makes its
    // edge ragged instead of a straight ring.
    const float sheen = Oval(0, v - 0.16f - 0.12f * locks, 1, 0.11f, 1) * strands;
    const Colour colour = recipe.ColourOf("colour", {0.25f, 0.17f, 0.1f, 1});
    SurfacePoint point{.colour = Scale(colour, (0.5f + 0.55f * strands + 0.35f * locks) * (1.05f - 0.3f * v))};
    Cover(point, Lerp(Scale(colour, 1.3f), {0.8f, 0.78f, 0.76f, 1}, 0.16f), 0.9f * sheen);
    point.height = 0.12f * strands;
    point.wear = 0.3f;
    return point;
}

// An open hand with its fingers below, which darken towards each other and redden at knuckles and tips.
SurfacePoint Hand(const TextureRecipe& recipe, float u, float v) {
    const float grain = CloudNoise(u, v, 16, 3, 181);
    SurfacePoint point;
    const Colour skin = recipe.ColourOf("colour", {0.78f, 0.58f, 0.45f, 1});
    point.colour = Scale(skin, 0.88f + 0.2f * grain);
    constexpr float gaps[] = {0.35f, 0.53f, 0.72f}, knuckles = 0.5f, joints = 0.71f, tips = 1;
    // Fades in at the knuckles, so the palm above has no gaps. With "creases" at 0 both the gaps
    // and the redness vanish.
    const float fingers = Smooth(knuckles - 0.04f, knuckles + 0.04f, v) * recipe.Number("creases", 1);
    float crease = 0, red = 0;
    for (const float gap : gaps)
        crease = std::max(crease, fingers * (1 - Smooth(0.005f, 0.035f, std::fabs(u - gap))));
    for (const float place : {knuckles, joints, tips})
        red = std::max(red, recipe.Number("creases", 1) * (1 - Smooth(0, 0.09f, std::fabs(v - place))));
    // Reddens by taking away green and blue rather than adding red, so dark and light skins keep
    // their brightness range.
    Cover(point, {skin.r * 0.95f, skin.g * 0.74f, skin.b * 0.7f, 1}, 0.5f * red);
    point.colour = Scale(point.colour, 1 - 0.45f * crease);
    point.height = 0.6f - 0.4f * crease;
    return point;
}

// A jacket over a shirt: collar, lapels, buttons, pockets and a belt. Arms shade its flanks, and it is gathered at the
// waist.
SurfacePoint Coat(const TextureRecipe& recipe, float u, float v) {
    // The distance `side` is 0 in front, 0.25 at the flanks and 0.5 at the back, where the picture
    // closes.
    const float x = u - 0.5f, side = std::fabs(x), waist = 0.66f, collar = 0.085f;
    SurfacePoint point = Cloth(recipe, u, v);
    const Colour colour = recipe.ColourOf("colour", {0.4f, 0.4f, 0.4f, 1});
    const float stray = SmoothNoise(u, v, 9, 157), fromFlank = std::fabs(side - 0.25f);
    // Slanting folds that start from the flanks: moving 0.04 away from one shifts the pattern by
    // 1.2 folds, as much as 0.15 along v does.
    AddFolds(point, 8 * v - 30 * fromFlank + 1.1f * stray, Oval(fromFlank - 0.05f, v - 0.46f, 0.17f, 0.22f, 0.8f));
    // The gathers run round the body, about 22 of them, and fade out above and below the waist.
    AddFolds(point, 22 * u + 2.2f * stray, 0.8f * Oval(0, v - waist - 0.03f, 1, 0.18f, 1));
    Darken(point, 0.42f * Oval(fromFlank, v - 0.42f, 0.1f, 0.36f, 1) + 0.2f * Smooth(0.9f, 1, v));
    Darken(point, -0.16f * Smooth(0.36f, 0.12f, v));

    // What is open in front shows the shirt.
    const float openTo = recipe.Number("opento", 0.35f) + collar;
    // Half the width of the opening, a V that closes at `openTo`. With the defaults that is v =
    // 0.435, and halfway down the width has shrunk from 0.06 to 0.03.
    const float opening = recipe.Number("open", 0.06f) * std::max(1 - v / openTo, 0.0f);
    // Cuts into the lapel gradually from v = 0.15 and ends abruptly by 0.2, which gives the step
    // between collar and lapel. Short openings get none.
    const float notch = (openTo > 0.3f ? 0.014f : 0) * Smooth(0.15f, 0.19f, v) * Smooth(0.2f, 0.19f, v);
    const float lapel = opening + 0.062f * std::max(1 - v / (openTo + 0.06f), 0.0f) - notch;
    // Shirt and trim replace the colour outright, so the folds and shading laid on the cloth above
    // do not show through them.
    if (side < opening) {
        const Colour shirt = recipe.ColourOf("shirt", {0.75f, 0.72f, 0.64f, 1});
        point.colour = Scale(shirt, 0.85f + 0.2f * CloudNoise(u, v, 24, 2, 191));
        // Positive below the shirt collar's edge. That edge is lowest at side = 0.035, where it
        // reaches v = 0.085 + 0.063 = 0.148, and so forms a point on either side.
        const float tips = v - collar - 1.8f * std::min(side, 0.07f - side); // of its own collar
        Darken(point, 0.45f * Smooth(0.016f, 0, opening - side));
        Darken(point, tips > 0 ? 0.35f * Smooth(0.03f, 0, tips) + 0.2f * Smooth(0.005f, 0.001f, side) : 0);
    } else if (side < lapel || v < collar) {
        point.colour =
            Scale(recipe.ColourOf("trim", Scale(colour, 0.75f)), 0.95f + 0.2f * CloudNoise(u, v, 32, 2, 193));
        point.height = 0.5f;
    } else {
        // Without the test for lapel > 0, this shadow would run on down the middle of the closed
        // front, where no lapel is left to cast it.
        Darken(point, 0.35f * std::max(Smooth(0.03f, 0, v - collar), lapel > 0 ? Smooth(0.014f, 0, side - lapel) : 0));
        if (side < 0.2f && v > openTo) AddSeam(point, x, v);
        // Buttons sit beside the front seam and just where the coat is closed: with the default
        // opening to 0.435, those at 0.53, 0.78 and 0.9 remain.
        for (const float y : {0.2f, 0.31f, 0.42f, 0.53f, 0.78f, 0.9f})
            if (y > openTo && side < 0.05f) AddButton(point, recipe, x - 0.018f, v - y);
    }
    // Less than 0.01 is left to the back seam here, so its groove appears but its stitches, 0.018
    // away, do not.
    if (side > 0.49f) AddSeam(point, 0.5f - side, v);
    AddSeam(point, side - 0.25f, v);

    // Pockets: flaps on the chest and on the hips.
    for (const auto& [place, top] : {std::pair{0.125f, 0.36f}, {0.14f, 0.78f}}) {
        // Measuring from `side` puts a pocket on the left and on the right for each entry, 0.096
        // wide and 0.14 high.
        const float inX = std::fabs(side - place), inY = v - top;
        if (recipe.Number("pockets", 1) == 0 || inX > 0.048f || inY < 0 || inY > 0.14f) continue;
        const float rim = std::min({0.048f - inX, inY, 0.14f - inY});
        point.height += 0.2f * Smooth(0, 0.006f, rim);
        // The flap is the upper 0.045 of the pocket; it stands out further and throws a shadow on
        // the part below.
        if (inY < 0.045f) point.height += 0.25f * Smooth(0, 0.006f, 0.045f - inY);
        else Darken(point, 0.35f * Smooth(0.07f, 0.045f, inY));
        if (rim < 0.005f) point.colour = Scale(point.colour, 0.75f);
    }
    if (recipe.Has("belt")) {
        const float belt = 1 - Smooth(0.024f, 0.028f, std::fabs(v - waist));
        Darken(point, 0.3f * Oval(0, v - waist - 0.01f, 1, 0.06f, 0.7f));
        Cover(point, Scale(recipe.ColourOf("belt", colour), 0.85f + 0.3f * CloudNoise(u, v, 24, 2, 195)), belt);
        // Blends towards a fixed height instead of adding to it, so seams and folds beneath do not
        // press through the belt.
        point.height = Lerp(point.height, 0.95f, belt);
        // Equals 1 on the outline of a rectangle. Keeping roughly 0.6 to 0.95 leaves a frame with
        // the belt visible inside it.
        const float frame = std::max(std::fabs(x) / 0.032f, std::fabs(v - waist) / 0.034f);
        const float buckle = Smooth(0.55f, 0.6f, frame) * (1 - Smooth(0.95f, 1, frame));
        Cover(point, recipe.ColourOf("buttons", {0.7f, 0.58f, 0.3f, 1}), buckle);
        point.height += 0.2f * buckle;
    }
    return point;
}

// Bunched at elbow or knee, with a cuff and, if asked, a patch.
SurfacePoint Sleeve(const TextureRecipe& recipe, float u, float v) {
    // Has to come before the cloth is made, so that weave and stripes turn along with folds, seams
    // and cuff.
    if (recipe.Number("lying", 0) != 0) std::swap(u, v);
    SurfacePoint point = Cloth(recipe, u, v);
    const float stray = SmoothNoise(u, v, 5, 157), zigzag = std::fabs(std::fmod(2 * u + 0.2f, 1.0f) - 0.5f);
    const float bunched = Oval(0, v - 0.56f, 1, 0.16f, 1) * Smooth(0.2f, 0.6f, stray);
    AddFolds(point, 8 * u + 1.8f * GrainNoise(u, v, 4, 3, 1, 159), Smooth(0.1f, 0.9f, GrainNoise(u, v, 8, 3, 1, 160)));
    // Folds across the limb, bent twice round it by the zigzag and kept near the joint by
    // `bunched`.
    AddFolds(point, 15 * v + 2.4f * zigzag + 1.5f * stray, 0.75f * bunched);
    AddSeam(point, u < 0.5f ? u - 0.25f : u - 0.75f, v);
    if (recipe.Has("cuff")) {
        const float cuff = Smooth(0.9f, 0.91f, v);
        Cover(point, recipe.ColourOf("cuff", point.colour), cuff);
        point.height += 0.4f * cuff;
    }
    if (recipe.Has("patch")) {
        // The larger of the two ratios makes a rectangle, 0.24 by 0.14 round the middle. Its
        // colour covers 0.7, so the cloth still shows a little.
        const float patch = 1 - Smooth(0.98f, 1, std::max(std::fabs(u - 0.5f) / 0.12f, std::fabs(v - 0.5f) / 0.07f));
        Cover(point, recipe.ColourOf("patch", point.colour), 0.7f * patch);
        point.height += 0.3f * patch;
    }
    // Comes after the patch, so rubbing lightens that as well.
    const float worn = Oval(u - 0.5f, v - 0.5f, 0.2f, 0.12f, 0.9f) * recipe.Number("worn", 0.3f);
    Cover(point, Scale(point.colour, 1.35f), worn);
    return point;
}

// Leather with laces in front and a sole below.
SurfacePoint Boot(const TextureRecipe& recipe, float u, float v) {
    const float grain = CloudNoise(u, v, 24, 3, 211), crease = GrainNoise(u, v, 3, 14, 2, 213);
    const Colour leather = recipe.ColourOf("colour", {0.2f, 0.15f, 0.12f, 1});
    SurfacePoint point;
    point.colour = Scale(leather, 0.75f + 0.5f * grain);
    point.height = 0.5f + 0.2f * crease + 0.1f * grain;
    const float side = std::fabs(u - 0.5f);
    if (v < 0.62f && side < 0.11f) {
        // Adding `side` tilts the laces equally on both halves, so they meet in the middle as a
        // row of Vs.
        const float lace = std::fabs(std::fmod(v * 9 + side * 4, 1.0f) - 0.5f);
        point.height -= 0.2f;
        Cover(point, recipe.ColourOf("laces", {0.45f, 0.38f, 0.28f, 1}), 1 - Smooth(0.1f, 0.18f, lace));
    }
    if (v < 0.06f) point.height += 0.3f;
    if (v > 0.88f) {
        point.colour = Scale(recipe.ColourOf("sole", {0.1f, 0.09f, 0.08f, 1}), 0.8f + 0.4f * grain);
        // Set, not added, so the leather's creases end at the sole.
        point.height = 0.9f;
    }
    return point;
}

// Leather or canvas with sewn edges: vests, hats, belts and pouches.
SurfacePoint Strap(const TextureRecipe& recipe, float u, float v) {
    const float grain = CloudNoise(u, v, 20, 4, 221), edge = std::min({u, 1 - u, v, 1 - v});
    SurfacePoint point;
    point.colour = Scale(recipe.ColourOf("colour", {0.3f, 0.2f, 0.13f, 1}), 0.75f + 0.5f * grain);
    point.height = 0.5f + 0.15f * grain + 0.25f * (1 - Smooth(0.05f, 0.06f, edge));
    // The seam follows the outline 0.08 inside it. Along any edge one of u and v barely changes,
    // so their sum advances the stitches on all four sides.
    AddSeam(point, edge - 0.08f, u + v);
    if (recipe.Has("band")) {
        const float band = Smooth(0.7f, 0.71f, v);
        Cover(point, recipe.ColourOf("band", point.colour), band);
        point.height += 0.2f * band;
    }
    return point;
}

// Quilted leather that is buckled in front, with a strap over each shoulder.
SurfacePoint Jerkin(const TextureRecipe& recipe, float u, float v) {
    const float side = std::fabs(u - 0.5f), fromFlank = std::fabs(side - 0.25f), grain = CloudNoise(u, v, 20, 4, 221);
    const Colour leather = Scale(recipe.ColourOf("colour", {0.3f, 0.2f, 0.13f, 1}), 0.85f + 0.4f * grain);
    SurfacePoint point{.colour = leather, .height = 0.3f};
    AddFolds(point, 28 * side, 0.5f * Smooth(0.26f, 0.3f, v));
    AddSeam(point, v - 0.26f, u);
    Darken(point, 0.4f * Oval(fromFlank, v - 0.5f, 0.1f, 0.5f, 1) + 0.6f * Smooth(0.012f, 0.004f, side));
    // Lays a piece on top, where `inside` is the distance in from its edge and negative outside.
    // The shadow reaches 0.02 beyond the edge; the cover then hides it under the piece itself.
    const auto lay = [&](float inside, Colour colour) {
        Darken(point, 0.4f * Smooth(-0.02f, 0, inside));
        Cover(point, colour, Smooth(0, 0.005f, inside));
        point.height += 0.2f * Smooth(0, 0.005f, inside);
    };
    // The larger value joins two shapes: straps at side = 0.11 and 0.39, front and back of each
    // shoulder, and the hem below v = 0.92.
    lay(std::max(0.016f - std::fabs(fromFlank - 0.14f), v - 0.92f), Scale(leather, 1.35f));
    for (const float level : {0.2f, 0.42f, 0.64f}) {
        lay(std::min(0.055f - side, 0.03f - std::fabs(v - level)), Scale(leather, 0.6f));
        // The smaller value keeps what lies within both limits. The buckle is narrower than its
        // strap but 0.006 taller at top and bottom, and has to be laid after it.
        lay(std::min(0.013f - side, 0.036f - std::fabs(v - level)), {0.62f, 0.54f, 0.36f, 1});
    }
    return point;
}
