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
    point.colour = Lerp(point.colour, colour, amount);
}

// Threads, and folds that hang from above or bunch up where cloth is pressed together.
SurfacePoint Cloth(const TextureRecipe& recipe, float u, float v, float folds) {
    const float weave = CloudNoise(u, v, 64, 2, 151), tone = CloudNoise(u, v, 4, 3, 153);
    const float hanging = GrainNoise(u, v, 9, 2, 2, 155), bunched = GrainNoise(u, v + 0.06f * hanging, 2, 9, 2, 157);
    SurfacePoint point;
    point.colour = Scale(recipe.ColourOf("colour", {0.4f, 0.4f, 0.4f, 1}), 0.8f + 0.2f * tone + 0.25f * weave);
    point.height = 0.35f * FloatMath::Lerp(hanging, bunched, folds) + 0.06f * weave;
    if (recipe.Has("stripes")) {
        const float stripe = std::fabs(std::fmod(v * recipe.Number("stripes", 8), 1.0f) - 0.5f);
        Cover(point, Scale(recipe.ColourOf("colour2", point.colour), 0.8f + 0.4f * weave),
              Smooth(0.22f, 0.26f, stripe));
    }
    return point;
}

// A sewn edge: a groove with stitches beside it.
void AddSeam(SurfacePoint& point, float distance, float along) {
    const float groove = 1 - Smooth(0, 0.008f, std::fabs(distance));
    point.height -= 0.25f * groove;
    point.colour = Scale(point.colour, 1 - 0.35f * groove);
    const bool isStitch = std::fabs(std::fabs(distance) - 0.018f) < 0.004f && std::fmod(along * 40, 1.0f) < 0.6f;
    if (isStitch) point.colour = Scale(point.colour, 1.25f);
}

void AddButton(SurfacePoint& point, const TextureRecipe& recipe, float x, float y) {
    const float button = Oval(x, y, 0.013f, 0.013f, 0.2f);
    Cover(point, recipe.ColourOf("buttons", {0.7f, 0.58f, 0.3f, 1}), button);
    point.height += 0.35f * button;
}

} // namespace

// Eyes lie at 0.4 of the height, the chin at 0.8; the neck is below it.
SurfacePoint Face(const TextureRecipe& recipe, float u, float v) {
    constexpr float front = 0.6f; // as crowded as the skin of the head
    const float x = u + front * std::sin(FullTurn * u) / FullTurn - 0.5f, side = std::fabs(x);
    const Colour skin = recipe.ColourOf("colour", {0.78f, 0.58f, 0.45f, 1}),
                 hair = recipe.ColourOf("hair", {0.25f, 0.17f, 0.1f, 1});
    const float grain = CloudNoise(u, v, 24, 3, 161), strands = GrainNoise(u, v, 48, 8, 2, 163);
    SurfacePoint point;
    point.height = 0.5f + 0.05f * grain;
    point.colour = Scale(skin, 0.92f + 0.12f * grain);

    const Colour shadow{skin.r * 0.55f, skin.g * 0.42f, skin.b * 0.4f, 1},
        warm{skin.r, skin.g * 0.8f, skin.b * 0.76f, 1};
    Cover(point, warm, 0.5f * Oval(side - 0.09f, v - 0.55f, 0.09f, 0.1f, 1));           // cheeks
    Cover(point, warm, 0.6f * Oval(x, v - 0.55f, 0.03f, 0.05f, 0.9f));                  // tip of the nose
    Cover(point, shadow, 0.5f * Oval(side - 0.066f, v - 0.385f, 0.062f, 0.055f, 0.9f)); // sockets
    Cover(point, shadow, 0.45f * Smooth(0.8f, 0.88f, v));                               // under the chin
    Cover(point, shadow, 0.45f * Oval(x, v - 0.6f, 0.05f, 0.022f, 0.9f));               // under the nose
    Cover(point, shadow, 0.8f * Oval(side - 0.017f, v - 0.588f, 0.009f, 0.008f, 0.7f)); // nostrils
    Cover(point, shadow, 0.3f * Oval(x, v - 0.735f, 0.05f, 0.02f, 0.9f));               // over the chin
    if (const float age = recipe.Number("age", 0); age > 0) {
        const float fold = std::fabs(side - 0.045f - 0.28f * (v - 0.56f));
        Cover(point, shadow, age * 0.6f * (1 - Smooth(0.002f, 0.01f, fold)) * Oval(0, v - 0.61f, 1, 0.07f, 0.5f));
        const float wrinkle = std::fabs(std::fmod(v * 30 + 2 * side, 1.0f) - 0.5f);
        Cover(point, shadow, age * 0.5f * (1 - Smooth(0.1f, 0.25f, wrinkle)) * Oval(x, v - 0.27f, 0.1f, 0.05f, 0.4f));
    }

    // Lids, whites, iris, pupil and a spark in it.
    const float eyeX = side - 0.068f, eyeY = v - 0.4f;
    Cover(point, Scale(shadow, 0.45f), Oval(eyeX, eyeY + 0.006f, 0.043f, 0.031f, 0.25f));
    const float open = Oval(eyeX, eyeY - 0.003f, 0.037f, 0.019f, 0.2f);
    Cover(point, {0.82f, 0.79f, 0.75f, 1}, open);
    Cover(point, recipe.ColourOf("eyes", {0.25f, 0.32f, 0.35f, 1}),
          open * Oval(eyeX, eyeY + 0.002f, 0.017f, 0.024f, 0.2f));
    Cover(point, {0.04f, 0.03f, 0.03f, 1}, open * Oval(eyeX, eyeY + 0.002f, 0.008f, 0.011f, 0.2f));
    Cover(point, {1, 1, 1, 1}, open * Oval(x - (x > 0 ? 0.063f : -0.073f), eyeY + 0.008f, 0.005f, 0.006f, 0.2f));
    // A good mood lifts brows and corners of the mouth, a bad one draws the brows together.
    const float mood = recipe.Number("mood", 0), outwards = side - 0.08f;
    const float browHeight =
        0.312f - 0.01f * mood + 0.17f * std::fabs(outwards) - (0.12f - 0.25f * std::min(mood, 0.0f)) * outwards;
    const float brow = std::fabs(v - browHeight + 0.02f * strands);
    Cover(point, Scale(Lerp(hair, shadow, 0.35f), 0.6f + 0.5f * strands),
          0.9f * (1 - Smooth(0.007f, 0.017f, brow)) * Oval(side - 0.068f, 0, 0.05f, 1, 0.5f));

    const Colour lips = recipe.ColourOf("lips", {skin.r * 0.82f, skin.g * 0.58f, skin.b * 0.56f, 1});
    const float mouth = v - 0.668f + (0.1f + 0.25f * mood) * side - 0.004f * mood;
    Cover(point, lips, 0.9f * Oval(x, mouth + 0.01f, 0.074f, 0.013f, 0.6f));
    Cover(point, Scale(lips, 1.12f), 0.8f * Oval(x, mouth - 0.013f, 0.064f, 0.017f, 0.6f));
    Cover(point, Scale(lips, 0.35f), Oval(x, mouth, 0.08f, 0.005f, 0.6f));

    // A beard, from stubble to full, up to the ears; hair over the forehead, behind the ears and down to the neck.
    const float rim = 0.6f + 0.45f * std::max(0.12f - side, 0.0f) - 0.9f * std::max(side - 0.15f, 0.0f);
    const float jaw = Smooth(0, 0.06f, v - rim) * (1 - Smooth(0.27f, 0.3f, side)) * (1 - Smooth(0.8f, 0.87f, v));
    const float moustache = Oval(x, v - 0.632f, 0.125f, 0.034f, 0.5f), shaven = Oval(x, v - 0.67f, 0.055f, 0.02f, 0.3f);
    Cover(point, Scale(hair, 0.6f + 0.8f * strands),
          recipe.Number("beard", 0) * std::max(jaw, moustache) * (1 - shaven));
    const float temple = 0.16f + 0.01f * SmoothNoise(u, v, 12, 165);
    const float hairline = side < temple ? 0.15f - 0.1f * side * side : 0.16f + (side - temple) * 4.5f;
    const float scalp = 1 - Smooth(-0.02f, 0.02f, v - std::min(hairline, 0.74f) + 0.03f * (strands - 0.5f));
    Cover(point, Scale(hair, 0.55f + 0.8f * strands), scalp * recipe.Number("scalp", 1));
    point.height += 0.12f * strands * scalp;
    return point;
}

SurfacePoint Hair(const TextureRecipe& recipe, float u, float v) {
    const float strands = GrainNoise(u + 0.02f * SmoothNoise(u, v, 6, 171), v, 96, 3, 3, 173);
    const float locks = GrainNoise(u + 0.03f * SmoothNoise(u, v, 6, 171), v, 14, 2, 2, 175);
    SurfacePoint point;
    point.colour = Scale(recipe.ColourOf("colour", {0.25f, 0.17f, 0.1f, 1}), 0.5f + 0.6f * strands + 0.4f * locks);
    point.height = 0.3f * strands;
    return point;
}

// An open hand with its fingers below, which darken towards each other and redden at knuckles and tips.
SurfacePoint Hand(const TextureRecipe& recipe, float u, float v) {
    const float grain = CloudNoise(u, v, 16, 3, 181);
    SurfacePoint point;
    const Colour skin = recipe.ColourOf("colour", {0.78f, 0.58f, 0.45f, 1});
    point.colour = Scale(skin, 0.88f + 0.2f * grain);
    constexpr float gaps[] = {0.35f, 0.53f, 0.72f}, knuckles = 0.5f, joints = 0.71f, tips = 1;
    const float fingers = Smooth(knuckles - 0.04f, knuckles + 0.04f, v) * recipe.Number("creases", 1);
    float crease = 0, red = 0;
    for (const float gap : gaps)
        crease = std::max(crease, fingers * (1 - Smooth(0.005f, 0.035f, std::fabs(u - gap))));
    for (const float place : {knuckles, joints, tips})
        red = std::max(red, recipe.Number("creases", 1) * (1 - Smooth(0, 0.09f, std::fabs(v - place))));
    Cover(point, {skin.r * 0.95f, skin.g * 0.74f, skin.b * 0.7f, 1}, 0.5f * red);
    point.colour = Scale(point.colour, 1 - 0.45f * crease);
    point.height = 0.6f - 0.4f * crease;
    return point;
}

// A jacket over a shirt: collar, lapels, buttons, pockets and a belt.
SurfacePoint Coat(const TextureRecipe& recipe, float u, float v) {
    const float x = u - 0.5f, side = std::fabs(x), waist = 0.66f;
    SurfacePoint point = Cloth(recipe, u, v, Oval(0, v - waist, 1, 0.2f, 0.9f));
    const Colour colour = recipe.ColourOf("colour", {0.4f, 0.4f, 0.4f, 1});

    // What is open in front shows the shirt.
    const float opening = recipe.Number("open", 0.06f) * (1 - Smooth(0, recipe.Number("opento", 0.35f), v));
    const float lapel = opening + 0.035f * (1 - Smooth(0.3f, 0.42f, v));
    if (side < opening) {
        const Colour shirt = recipe.ColourOf("shirt", {0.75f, 0.72f, 0.64f, 1});
        point.colour = Scale(shirt, 0.75f + 0.3f * CloudNoise(u, v, 24, 2, 191));
        point.height = 0.05f;
        AddButton(point, recipe, x, std::fmod(v, 0.08f) - 0.04f);
    } else if (side < lapel || v < 0.075f) {
        point.colour =
            Scale(recipe.ColourOf("trim", Scale(colour, 0.75f)), 0.85f + 0.3f * CloudNoise(u, v, 32, 2, 193));
        point.height = 0.75f;
    } else if (side < 0.2f && v > 0.36f) {
        AddSeam(point, x, v);
        for (const float y : {0.42f, 0.53f, 0.64f, 0.8f, 0.92f})
            AddButton(point, recipe, x - 0.022f, v - y);
    }
    if (side > 0.49f) AddSeam(point, 0.5f - side, v);
    AddSeam(point, side - 0.25f, v);

    // Pockets: flaps on the chest and on the hips.
    for (const auto& [place, top] : {std::pair{0.125f, 0.36f}, {0.14f, 0.78f}}) {
        const float inX = std::fabs(side - place), inY = v - top;
        if (recipe.Number("pockets", 1) == 0 || inX > 0.048f || inY < 0 || inY > 0.14f) continue;
        const float rim = std::min({0.048f - inX, inY, 0.14f - inY});
        point.height += 0.2f * Smooth(0, 0.006f, rim);
        if (inY < 0.045f) point.height += 0.25f * Smooth(0, 0.006f, 0.045f - inY);
        if (rim < 0.005f) point.colour = Scale(point.colour, 0.75f);
    }
    if (recipe.Has("belt")) {
        const float belt = 1 - Smooth(0.024f, 0.028f, std::fabs(v - waist));
        Cover(point, Scale(recipe.ColourOf("belt", colour), 0.85f + 0.3f * CloudNoise(u, v, 24, 2, 195)), belt);
        point.height = FloatMath::Lerp(point.height, 0.95f, belt);
        const float frame = std::max(std::fabs(x) / 0.032f, std::fabs(v - waist) / 0.034f);
        const float buckle = Smooth(0.55f, 0.6f, frame) * (1 - Smooth(0.95f, 1, frame));
        Cover(point, recipe.ColourOf("buttons", {0.7f, 0.58f, 0.3f, 1}), buckle);
        point.height += 0.2f * buckle;
    }
    return point;
}

// Bunched at elbow or knee, with a cuff and, if asked, a patch.
SurfacePoint Sleeve(const TextureRecipe& recipe, float u, float v) {
    if (recipe.Number("lying", 0) != 0) std::swap(u, v);
    SurfacePoint point = Cloth(recipe, u, v, Oval(0, v - 0.5f, 1, 0.16f, 0.9f) + Smooth(0.8f, 0.95f, v));
    AddSeam(point, u < 0.5f ? u - 0.25f : u - 0.75f, v);
    if (recipe.Has("cuff")) {
        const float cuff = Smooth(0.9f, 0.91f, v);
        Cover(point, recipe.ColourOf("cuff", point.colour), cuff);
        point.height += 0.4f * cuff;
    }
    if (recipe.Has("patch")) {
        const float patch = 1 - Smooth(0.98f, 1, std::max(std::fabs(u - 0.5f) / 0.16f, std::fabs(v - 0.5f) / 0.09f));
        Cover(point, Scale(recipe.ColourOf("patch", point.colour), 0.8f + 0.4f * CloudNoise(u, v, 32, 2, 201)), patch);
        point.height += 0.3f * patch;
    }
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
        const float lace = std::fabs(std::fmod(v * 9 + side * 4, 1.0f) - 0.5f);
        point.height -= 0.2f;
        Cover(point, recipe.ColourOf("laces", {0.45f, 0.38f, 0.28f, 1}), 1 - Smooth(0.1f, 0.18f, lace));
    }
    if (v < 0.06f) point.height += 0.3f;
    if (v > 0.88f) {
        point.colour = Scale(recipe.ColourOf("sole", {0.1f, 0.09f, 0.08f, 1}), 0.8f + 0.4f * grain);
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
    AddSeam(point, edge - 0.08f, u + v);
    if (recipe.Has("band")) {
        const float band = Smooth(0.7f, 0.71f, v);
        Cover(point, recipe.ColourOf("band", point.colour), band);
        point.height += 0.2f * band;
    }
    return point;
}
