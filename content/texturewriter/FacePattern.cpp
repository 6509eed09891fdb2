/*
 * Computes the colour of a head for one texture point at a time. Face turns u and v into a place
 * on the head and builds a short-lived FacePainter there, whose Paint runs through bones,
 * features, beard and scalp over one running colour. Later steps lie over earlier ones, so lips
 * cover the beard and hair covers the skin. Most marks are placed by the distance from the middle
 * of the face, which mirrors them; those that use the signed y can differ between the halves.
 */
#include "texturewriter/Noise.h"
#include "texturewriter/PeoplePatterns.h"
#include "texturewriter/Shading.h"
#include "texturewriter/TextureRecipe.h"

#include <algorithm>
#include <cmath>

namespace {

// A face is painted in the measures of the heads in characters.models, and lies on them as their `skin` says.
constexpr float Crown = 47.4f, Height = 15.4f, Front = 0.7f, Girth = 24.5f;
constexpr float EyeLevel = 41.5f, NoseLevel = 39.3f, MouthLevel = 37.9f, ChinLevel = 35.9f;

enum class Look { Calm, Asleep, Calling };

class FacePainter {
public:
    // The sine spends more of the picture on the front: near the nose, at u 0.5, y advances by
    // only 1 - 0.7 = 0.3 of Girth per unit of u, at the back of the head by 1.7.
    FacePainter(const TextureRecipe& recipe, float u, float z, Look look)
        : recipe(recipe), look(look), y(Girth * (u + Front * std::sin(FullTurn * u) / FullTurn - 0.5f)),
          side(std::fabs(y)), z(z), skin(recipe.ColourOf("colour", {0.78f, 0.58f, 0.45f, 1})),
          hair(recipe.ColourOf("hair", {0.25f, 0.17f, 0.1f, 1})), mood(recipe.Number("mood", 0)),
          age(recipe.Number("age", 0)), grain(CloudNoise(y / Girth + 0.5f, z / Height, 48, 2, 161)),
          strands(GrainNoise(y / Girth + 0.5f, z / Height, 160, 14, 2, 163)) {}

    SurfacePoint Paint() {
        colour = Scale(skin, 0.95f + 0.1f * grain);
        PaintBones();
        // The creases beside the eye reach 3.4 + 0.2 = 3.6, still within this bound; marks made
        // wider than 4 would be cut off.
        if (side < 4) {
            PaintYears();
            PaintNose();
            PaintEye();
            PaintBrow();
        }
        PaintBeard();
        if (side < 2) PaintMouth();
        PaintScalp();
        return {.colour = colour, .height = 0.5f, .wear = 0.15f};
    }

private:
    void Cover(Colour with, float amount) { colour = Lerp(colour, with, amount); }
    // Shadows on skin are red, since light shines through it.
    void Shade(float amount) { Cover({colour.r * 0.56f, colour.g * 0.44f, colour.b * 0.43f, 1}, amount); }
    // Aims at a fixed tone taken from the skin, so repeated use settles there, while Shade and
    // Redden start from the current colour and add up.
    void Lighten(float amount) { Cover({skin.r * 1.13f, skin.g * 1.17f, skin.b * 1.2f, 1}, amount); }
    void Redden(float amount) { Cover({colour.r, colour.g * 0.8f, colour.b * 0.78f, 1}, amount); }
    // A soft spot, on both sides of the face.
    float Spot(float aside, float level, float width, float height) const {
        return Oval(side - aside, z - level, width, height, 1);
    }
    static float Line(float distance, float width) { return 1 - Smooth(0, width, std::fabs(distance)); }
    float Between(float from, float to, float soft) const {
        return Smooth(from - soft, from + soft, side) * Smooth(to + soft, to - soft, side);
    }
    Colour Hairs() const { return Scale(hair, 0.55f + 0.8f * strands); }

    void PaintBones() {
        Lighten(0.55f * Spot(0, 43.9f, 3.2f, 1.5f));   // forehead
        Lighten(0.5f * Spot(2.3f, 40.3f, 1.4f, 0.8f)); // cheekbones
        Lighten(0.45f * Spot(0, 36.6f, 1.2f, 0.6f));   // chin
        Redden(0.6f * Spot(2.4f, 39.6f, 2, 1.4f));
        Shade(0.28f * Spot(4.6f, 43, 1.5f, 1.8f)); // temples
        Shade((0.2f + 0.2f * age) * Oval(side - 3.9f, z - 38.4f - 0.6f * (side - 3.9f), 2, 1.1f, 1));
        // The jaw line climbs from 36.0 at the chin to about 38.7 at side 7, where the cap of 49
        // keeps it level. The shadow is strongest right below it and fades to half further down
        // the neck.
        const float jaw = ChinLevel + 0.1f + 0.055f * std::min(side * side, 49.0f);
        Shade(0.5f * Smooth(jaw + 0.35f, jaw - 0.5f, z) * (0.5f + 0.5f * Smooth(jaw - 2.4f, jaw - 0.6f, z)));
        const float freckles = recipe.Number("freckles", 0) * Spot(1.4f, 40.1f, 2.8f, 1.3f);
        Shade(0.6f * freckles * Smooth(0.62f, 0.8f, SmoothNoise(y / Girth + 0.5f, z / Girth, 150, 167)));
    }

    void PaintYears() {
        // The fold runs outwards as it descends, from side 1 at z 39.5 to 1.75 at 38.5. It is
        // sharp towards the mouth and soft towards the cheek.
        const float fold = side - 1 - 0.75f * std::sqrt(std::max(NoseLevel + 0.2f - z, 0.0f)); // from nose to mouth
        const float along = Oval(0, z - 38.6f, 1, 1.3f, 0.7f), depth = 0.16f + 0.1f * std::max(mood, 0.0f) + 0.3f * age;
        Shade(depth * along * Line(fold, fold > 0 ? 0.45f : 0.16f));
        // The remainder repeats one line every 0.5 of height; subtracting 0.25 puts each line in
        // the middle of its strip.
        const float furrow = std::fmod(z + 0.04f * side * side + 0.1f * std::sin(2 * y), 0.5f) - 0.25f;
        Shade(0.3f * age * Line(furrow, 0.12f) * Oval(y, z - 43.8f, 3, 0.95f, 0.6f));
        const float bag = z - EyeLevel + 0.8f - 0.3f * (side - 1.7f) * (side - 1.7f);
        Shade((0.1f + 0.3f * age) * Line(bag, 0.17f) * Between(1, 2.6f, 0.3f));
        // Three creases fan out from one point at side 2.3, but are drawn only from about 2.7 on,
        // where they have already parted.
        for (const float slope : {-0.5f, 0.0f, 0.45f})
            Shade(0.3f * age * Line(z - EyeLevel - slope * (side - 2.3f), 0.09f) * Between(2.7f, 3.4f, 0.2f));
        Shade(0.35f * std::max(-mood, 0.5f * age) * Spot(0.3f, 42.7f, 0.14f, 0.6f)); // between the brows
        // The sign of scar picks the half of the face: at z 40 the cut lies at y 2.3 for 1 and at
        // -2.3 for -1. Whatever follows the return below is skipped for faces without a scar.
        const float scar = recipe.Number("scar", 0), cut = y * scar - 2.3f + 0.3f * (z - 40);
        if (scar == 0) return;
        Redden(Oval(cut, z - 40.6f, 0.26f, 2.9f, 0.7f));
        Lighten(0.8f * Oval(cut, z - 40.6f, 0.09f, 2.6f, 0.7f));
    }

    void PaintNose() {
        Shade(0.3f * Oval(side - 0.62f + 0.1f * (z - 40.6f), z - 40.8f, 0.42f, 1.4f, 1)); // its flanks
        Redden(0.6f * Spot(0, NoseLevel + 0.4f, 1.1f, 0.7f));
        Lighten(0.5f * Spot(0, 40.8f, 0.3f, 1.4f));
        Lighten(0.6f * Spot(0, NoseLevel + 0.55f, 0.42f, 0.32f));
        // Distance in units of an ellipse, so 1 is its outline; the factor on side keeps only the
        // outer part of that ring.
        const float wing = std::hypot((side - 0.55f) / 0.42f, (z - NoseLevel - 0.25f) / 0.38f);
        Shade(0.42f * Line(wing - 1, 0.4f) * Smooth(0.5f, 0.85f, side));
        Shade(0.55f * Spot(0, NoseLevel - 0.15f, 1.05f, 0.34f));
        Shade(Oval(side - 0.42f, z - NoseLevel + 0.02f, 0.27f, 0.13f, 0.7f));
        Shade(0.16f * Spot(0, 38.6f, 0.24f, 0.5f)); // the groove below it
    }

    void PaintEye() {
        constexpr float middle = 1.68f, halfWidth = 0.8f;
        // out runs from -1 at the inner corner to 1 at the outer one, and up is measured from an
        // axis that tilts slightly with it.
        const float out = (side - middle) / halfWidth, up = z - EyeLevel - 0.03f * out;
        Shade(0.5f * Spot(1.5f, EyeLevel + 0.3f, 1.7f, 1.05f));
        Shade(0.35f * Spot(0.8f, EyeLevel + 0.15f, 0.5f, 0.7f));
        const float arch = std::max(1 - out * out, 0.0f), within = Smooth(1.2f, 0.9f, std::fabs(out));
        // Both lids follow arch, which is 0 at the corners, so they meet there. In the middle,
        // with lids at 1, the eye is open from -0.22 to 0.33.
        const float upper = recipe.Number("lids", 1) * 0.33f * std::pow(arch, 0.7f) * (1 - 0.15f * out),
                    lower = -0.22f * arch * (1 + 0.2f * out);
        const Colour lashes{0.09f, 0.055f, 0.045f, 1};
        Shade(0.5f * Line(up - 0.2f - 0.33f * arch, 0.11f) * within); // the fold of the lid
        // A closed eye needs only the line of lashes, a little above where the lower lid would be;
        // the eyeball is never painted.
        if (look == Look::Asleep) {
            Lighten(0.25f * Spot(middle, EyeLevel + 0.1f, 0.7f, 0.3f));
            return Cover(lashes, 0.85f * Line(up - 0.7f * lower, 0.11f) * within);
        }
        Lighten(0.3f * Line(up - lower + 0.12f, 0.1f) * within);
        Shade(0.45f * Line(up - lower, 0.09f) * within);

        const float fromPupil = std::hypot(side - middle + 0.04f, z - EyeLevel - 0.07f);
        const Colour iris = recipe.ColourOf("eyes", {0.25f, 0.32f, 0.35f, 1});
        Colour ball = Lerp({0.86f, 0.83f, 0.79f, 1}, {0.66f, 0.48f, 0.45f, 1}, Smooth(0.5f, 1, std::fabs(out)));
        // Dark rim, iris and pupil are discs of shrinking radius, each laid over the last, so they
        // have to go from the outside in.
        ball = Lerp(ball, Scale(iris, 0.45f), Smooth(0.38f, 0.33f, fromPupil));
        ball = Lerp(ball, Scale(iris, 1.25f - 2 * up), Smooth(0.31f, 0.24f, fromPupil));
        ball = Lerp(ball, {0.03f, 0.025f, 0.025f, 1}, Smooth(0.17f, 0.12f, fromPupil));
        ball = Scale(ball, 0.55f + 0.45f * Smooth(0, 0.24f, upper - up));
        // Takes the signed y so that the glint falls on the same side in both eyes, at y 1.55 and
        // -1.81, instead of being mirrored. It follows the lid's shadow, which would otherwise dim
        // it.
        ball = Lerp(ball, {1, 1, 1, 1}, Oval(y - std::copysign(middle, y) + 0.13f, up - 0.13f, 0.1f, 0.09f, 0.6f));
        // The smaller of the two distances is positive only between the lids, which cuts the ball
        // to the opening.
        Cover(ball, Smooth(-0.03f, 0.03f, std::min(upper - up, up - lower)) * Smooth(1, 0.92f, std::fabs(out)));
        Cover(lashes, 0.95f * Line(up - upper - 0.03f, 0.12f + 0.03f * out) * within);
    }

    // A good mood lifts the brows, a bad one draws them together.
    void PaintBrow() {
        const float out = side - 2, bushy = recipe.Number("brows", 1);
        // The inner half drops faster in a bad mood: one unit inwards from side 2 the brow lies at
        // 42.55 for mood 0 and at 42.31 for -1.
        const float level = 42.62f + 0.08f * mood - (out > 0 ? 0.3f : 0.07f - 0.16f * std::min(mood, 0.0f)) * out * out;
        const float thickness = bushy * (0.2f - 0.05f * out), off = std::fabs(z - level + 0.16f * (strands - 0.5f));
        Cover(Lerp(Scale(Hairs(), 0.75f), Scale(skin, 0.4f), 0.3f),
              0.92f * Smooth(1.25f * thickness, 0.45f * thickness, off) * Between(0.6f, 2.9f, 0.22f));
    }

    void PaintMouth() {
        constexpr float halfWidth = 1.4f;
        const float out = side / halfWidth, arch = std::max(1 - out * out, 0.0f);
        const float bow = 0.05f * std::cos(FullTurn * std::min(out / 0.6f, 1.0f)) * arch;
        const float gap = look == Look::Calling ? 0.42f * std::sqrt(std::max(1 - 1.5f * out * out, 0.0f)) : 0;
        // up is 0 at the lower edge of the upper lip. Three tenths of the gap go upwards: in the
        // middle of a calling mouth the upper lip rises by 0.126 and the lower one sinks by 0.294.
        const float up = z - MouthLevel - (0.03f + 0.2f * mood) * out * out + 0.5f * bow - 0.3f * gap;
        const Colour lips = recipe.ColourOf("lips", {skin.r * 0.86f, skin.g * 0.68f, skin.b * 0.68f, 1});
        const float top = 0.27f * arch - bow, bottom = -gap - 0.38f * std::pow(arch, 0.8f),
                    within = Smooth(1, 0.8f, out);
        Shade(0.38f * Oval(y, up + gap + 0.55f, 1.1f, 0.28f, 1));
        Cover(Scale(lips, up > -gap / 2 ? 0.8f : 1.04f),
              0.9f * within * Smooth(-0.06f, 0.06f, std::min(top - up, up - bottom)));
        Lighten(0.3f * Oval(y, up + gap + 0.18f, 0.65f, 0.11f, 1));
        const Colour inside = Scale(lips, 0.24f);
        // The clamp gives the distance to the opening, 0 anywhere inside it. So one call fills an
        // open mouth and, with a gap of 0, draws the thin seam of a closed one.
        Cover(inside, 0.85f * Line(up - std::clamp(up, -gap, 0.0f), 0.085f) * Smooth(1.1f, 0.9f, out));
        if (gap > 0.2f) Cover({0.8f, 0.76f, 0.68f, 1}, 0.9f * Oval(y, up + 0.07f, 0.85f, 0.11f, 0.4f));
        Shade(0.4f * Oval(side - halfWidth, up, 0.25f, 0.22f, 1));
    }

    // From stubble, which is a shadow, to a full one.
    void PaintBeard() {
        const float beard = recipe.Number("beard", 0), ragged = 0.5f * (strands - 0.5f);
        // The upper rim passes below the mouth at 37.3, rises to 38.6 on the cheek and ends at
        // 41.0 near the ear.
        const float rim = 37.3f + 1.3f * Smooth(1, 2.2f, side) + 2.4f * Smooth(2.8f, 5.6f, side);
        const float throat = 34.9f + 0.055f * side * side;
        const float jaw = Smooth(rim + 0.4f, rim - 0.5f, z + ragged) *
                          Smooth(throat - 0.4f, throat + 0.4f, z + ragged) * Smooth(6.4f, 5.8f, side);
        const float lip = Oval(y, z - 38.55f + 0.2f * side * side + 0.4f * ragged, 1.85f, 0.5f, 0.4f);
        const float tuft = Oval(y, z - 36.4f + ragged, 1.4f, 1.1f, 0.4f) * recipe.Number("goatee", 0);
        // The strongest part wins, so overlapping parts do not add up. The result is also the
        // opacity: a beard of 0.3 lets most of the skin through and takes its colour from grain,
        // not from strands.
        const float grown = std::max({beard * jaw, std::max(beard, recipe.Number("moustache", 0)) * lip, tuft});
        Cover(Lerp(Scale(hair, 0.4f + 0.9f * grain), Hairs(), Smooth(0.4f, 0.8f, grown)), grown);
    }

    // Over the forehead, before and behind the ears, and down to the neck.
    void PaintScalp() {
        const float whiskers = 41.6f - 2.6f * recipe.Number("whiskers", 0);
        // Each step replaces the line further from the face, so their order counts. It starts at
        // 45.1 over the nose, comes down to about the whiskers' end at side 5, rises to 42.6 above
        // the ear and falls to 37.4 behind it.
        float line = 45.1f - 0.02f * side * side - (44.5f - whiskers) * Smooth(3.2f, 4.7f, side);
        line = Lerp(line, 42.6f, Smooth(5.7f, 6.1f, side));
        line = Lerp(line, 37.4f, Smooth(6.9f, 8.8f, side));
        const float above = z - line + 0.5f * (strands - 0.5f);
        Shade(0.3f * Smooth(-0.7f, 0, above));
        Cover(Scale(Hairs(), 0.8f), Smooth(-0.2f, 0.2f, above));
    }

    const TextureRecipe& recipe;
    const Look look;
    // Members are initialised in the order of declaration: side, grain and strands are computed
    // from y, so y has to stay ahead of them.
    const float y, side, z; // around the head from the nose, the same for both halves, and upward
    const Colour skin, hair;
    const float mood, age, grain, strands;
    Colour colour;
};

} // namespace

// The upper 0.88 of the picture holds the whole head. The strip below holds closed eyes on the
// left and a calling mouth on the right, in the same scale as the face: shifting u by a quarter
// puts the nose line, u 0.5, in the middle of each half, and v 0.95 falls on the eye or mouth
// level.
SurfacePoint Face(const TextureRecipe& recipe, float u, float v) {
    constexpr float neckEnd = 0.88f, middleOfRest = 0.95f;
    if (v < neckEnd) return FacePainter(recipe, u, Crown - v * Height, Look::Calm).Paint();
    const float up = (middleOfRest - v) * Height;
    return u < 0.5f ? FacePainter(recipe, u + 0.25f, EyeLevel + up, Look::Asleep).Paint()
                    : FacePainter(recipe, u - 0.25f, MouthLevel + up, Look::Calling).Paint();
}
