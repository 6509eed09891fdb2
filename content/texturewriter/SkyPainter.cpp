/*
 * Paints a sky as six box sides, a panorama and three texels of data for its air. Paint turns each
 * texel into a direction, SkyColour answers with the colour seen that way, and WithoutGrain
 * smooths the finished picture. SkyColour works from back to front: the haze and zenith or the sea
 * of cloud, then the veil, then the clouds, and last the glare and northern lights, which are
 * added as light. The cloud heights are computed once and shared by whatever is painted later.
 */
#include "texturewriter/SkyPainter.h"

#include "foundation/Vector.h"
#include "texturewriter/Noise.h"
#include "texturewriter/Shading.h"
#include "toolkit/Parallel.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace {

constexpr int FaceSize = 1024;

// How high the clouds rise over each place of the sky, around 0.5: heaps, and smaller heaps on top of them. It repeats.
class CloudMap {
public:
    // Each task writes a row of its own, so the rows need no lock.
    CloudMap() : heights(static_cast<size_t>(Size) * Size) {
        ForEachInParallel(Size, [this](size_t row) {
            for (size_t column = 0; column < Size; ++column)
                heights[row * Size + column] =
                    HeapsAt((static_cast<float>(column) + 0.5f) / Size, (static_cast<float>(row) + 0.5f) / Size);
        });
    }

    // Takes any u and v, as the map repeats: u = -0.25 becomes 0.75 and reads from column 1536.
    // The remainders in the lambda bring the neighbour beyond the last column or row back to the
    // first.
    float At(float u, float v) const {
        const float x = (u - std::floor(u)) * Size, y = (v - std::floor(v)) * Size;
        const auto column = static_cast<size_t>(x), row = static_cast<size_t>(y);
        const float right = x - std::floor(x), down = y - std::floor(y);
        const auto height = [this](size_t c, size_t r) { return heights[r % Size * Size + c % Size]; };
        return Lerp(Lerp(height(column, row), height(column + 1, row), right),
                    Lerp(height(column, row + 1), height(column + 1, row + 1), right), down);
    }

private:
    static constexpr size_t Size = 2048;

    static float HeapsAt(float u, float v) {
        float heaps = 0, weight = 0.5f;
        // Folding the noise at its middle makes creases: 0.5 gives the highest value, and both 0
        // and 1 the lowest. Cells double from 22 to 352 while their weight falls by nearly half
        // each time.
        for (int i = 0, cells = 22; i < 5; ++i, cells *= 2, weight *= 0.55f)
            heaps += weight * (0.5f - std::fabs(2 * SmoothNoise(u, v, cells, 311 + 7 * static_cast<uint32_t>(i)) - 1));
        return CloudNoise(u, v, 5, 3, 301) + 0.16f * heaps;
    }

    std::vector<float> heights;
};

// The colour is that of the cloud itself, not yet weakened by how little it covers; SkyColour does
// the blending.
struct CloudLook {
    Colour colour;
    float cover = 0;
};

// Looks up through a layer of clouds: flat below and heaped above, and bright where little of them stands before the
// sun.
CloudLook CloudsAt(const SkyMood& mood, Vector3 direction, Vector3 sun) {
    // Built at the first call and kept, since filling it takes millions of noise values. The
    // language guards this against several threads arriving at once.
    static const CloudMap map;
    constexpr float thickness = 0.38f, rise = 0.2f, density = 22;
    const float clear = Clamp01(direction.z * 7);
    CloudLook look{{0, 0, 0, 1}};
    if (direction.z <= 0.01f) return look;
    // The 0.12 keeps the distance finite near the horizon: far is about 0.14 straight up and 1.2
    // at the lowest direction let through. More cover lowers the height from which the map counts
    // as cloud.
    const float far = 0.16f / (direction.z + 0.12f), least = 0.47f - mood.cover;
    // How thick the cloud is at a place and height, from 0 to 1. With cover 0 and no bulge the map
    // must exceed 0.47 at the base but 0.67 at the top, so clouds narrow upward; 1/12 above that
    // is already full thickness.
    const auto rest = [&](float u, float v, float up) {
        const float bulge = map.At(4 * u + 0.8f * up, 4 * v - 0.6f * up) - 0.5f; // or they would be curtains
        return Clamp01((map.At(u, v) + 0.22f * bulge - least - rise * up) * 12);
    };
    // A flat look goes a long way through them. It begins a little later or sooner than the next, or one would see the
    // steps.
    const int steps = 12 + static_cast<int>(70 * far * std::hypot(direction.x, direction.y));
    // Taken from the direction and not from a running random number, so the same sky is painted
    // alike each time.
    const float start =
        0.25f + 0.5f * CellNoise(static_cast<int>(direction.x * 8192), static_cast<int>(direction.y * 8192), 335);
    // The share of light from behind that still gets through. Below 0.02 further steps would
    // hardly show, so the loop ends.
    float open = 1;
    for (int i = 0; i < steps && open > 0.02f; ++i) {
        const float up = (static_cast<float>(i) + start) / static_cast<float>(steps),
                    reach = far * (1 + thickness * up);
        const float u = direction.x * reach + 0.5f, v = direction.y * reach + 0.5f, here = rest(u, v, up);
        if (here <= 0) continue;
        float before = 0;
        for (int k = 1; k <= 3; ++k) {
            // The probes towards the sun lie 0.007, 0.028 and 0.063 away: close together where the
            // cloud's own edge matters, and wide enough to meet a neighbouring heap.
            const float way = 0.007f * static_cast<float>(k * k);
            before += rest(u + sun.x * way, v + sun.y * way, up + sun.z * way * 12);
        }
        // Dividing by the steps makes a cloud equally dense however many there are. At full
        // thickness one of 12 steps hides 84 %, and one of 62 about 30 %.
        const float light = std::exp(-0.55f * before) * (0.55f + 0.45f * up),
                    hidden = 1 - std::exp(-density * here / static_cast<float>(steps));
        const float folds = 1 + 0.8f * (map.At(3 * u, 3 * v) - 0.5f); // of what one sees from below
        const Colour colour = Scale(Lerp(mood.darkCloud, mood.litCloud, Clamp01(1.5f * light * folds)),
                                    Lerp(std::min(folds, 1.1f), 1, up));
        const float share = open * hidden;
        look.colour.r += share * colour.r;
        look.colour.g += share * colour.g;
        look.colour.b += share * colour.b;
        open *= 1 - hidden;
    }
    look.cover = 1 - open;
    // The shares add up to the cover, so dividing by it turns the sum back into an average colour.
    // Without the test an empty sky would divide by zero.
    if (look.cover > 0) look.colour = Scale(look.colour, 1 / look.cover);
    // Towards the horizon clouds take on the haze and fade out, or they would end in a hard line
    // where the early return begins.
    look.colour = Lerp(mood.haze, look.colour, 0.35f + 0.65f * clear);
    look.cover *= clear;
    return look;
}

// Thin streaks of ice, high above them.
float VeilAt(Vector3 direction) {
    const float far = 0.2f / (std::max(direction.z, 0.0f) + 0.2f);
    // Turns the axes, as 0.8 and 0.6 are a sine and cosine, so that streaks run aslant to the map.
    // With 14 cells across and 3 along they come out long.
    const float along = direction.x * 0.8f + direction.y * 0.6f, across = direction.y * 0.8f - direction.x * 0.6f;
    const float bend = 0.12f * CloudNoise(along * far, across * far, 3, 2, 331);
    const float streaks = GrainNoise(across * far + bend, along * far, 14, 3, 5, 333);
    return Smooth(0.48f, 0.8f, streaks) * Clamp01(direction.z * 4);
}

// From a height one looks over the end of the land, on a sea of cloud.
Colour BelowHorizon(const SkyMood& mood, Vector3 direction) {
    const float depth = -direction.z, far = 0.1f / (depth + 0.08f);
    const float shape = CloudNoise(direction.x * far + 0.3f, direction.y * far + 0.7f, 5, 6, 77);
    const float crest = Clamp01((shape - 0.42f) * 4);
    const Colour sea = Lerp(Lerp(mood.darkCloud, mood.haze, 0.35f), Lerp(mood.litCloud, mood.haze, 0.4f), crest);
    // At the horizon this is pure haze, the same as the sky above it, so no seam shows.
    return Lerp(mood.haze, sea, Clamp01(depth * 6) * 0.75f);
}

// Curtains of light over the north, each with a sharp lower edge and rays that fade upward from green to violet.
Vector3 NorthernLights(Vector3 direction) {
    constexpr Vector3 green{0.10f, 0.62f, 0.36f}, violet{0.40f, 0.16f, 0.56f};
    const float around = std::atan2(direction.y, direction.x) / FullTurn + 0.5f;
    const float inNorth = std::max(direction.y, 0.0f);
    Vector3 light{};
    for (int curtain = 0; curtain < 3; ++curtain) {
        const auto number = static_cast<float>(curtain);
        const float fold = CloudNoise(around, number * 0.3f, 14, 3, 61);
        const float rays = 0.2f + CloudNoise(around, number * 0.3f, 160, 2, 41);
        // Lower edges start at 0.16, 0.26 and 0.36 and are lifted by the fold. Under an edge the
        // clamp in strength is 0, which also cancels the exponential that grows there.
        const float above = direction.z - 0.16f - number * 0.1f - fold * 0.22f;
        const float strength = Clamp01(above * 30) * std::exp(-above / (0.16f * rays)) * rays;
        light = light + (green + (violet - green) * Clamp01(above * 5)) * (strength * inNorth);
    }
    return light;
}

// Expects a direction of length 1, as both the height and the angle to the sun are read straight
// from it.
Colour SkyColour(const SkyMood& mood, Vector3 direction) {
    float height = Clamp01(direction.z);
    Colour colour = Lerp(mood.haze, mood.zenith, std::pow(height, 0.55f));
    if (direction.z < 0) colour = BelowHorizon(mood, direction);

    Vector3 sun = Normalized(mood.towardSun);
    float towardSun = std::max(Dot(direction, sun), 0.0f);
    if (direction.z > 0) colour = Lerp(colour, mood.litCloud, 0.3f * VeilAt(direction));
    const CloudLook clouds = CloudsAt(mood, direction, sun);
    // Greatest, at 1, where half is covered, and 0 for both open sky and full cloud.
    const float cloud = clouds.cover, rim = 4 * cloud * (1 - cloud); // light shines through where they are thin
    colour = Lerp(colour, Lerp(clouds.colour, mood.litCloud, 0.7f * rim * std::pow(towardSun, 8.0f)), 0.96f * cloud);
    // A wide glow and a small bright disc. Five degrees from the sun the first power is still
    // 0.91, the second 0.03. Clouds dim just the disc, by up to 60 %.
    float glare = std::pow(towardSun, 24.0f) * 0.35f + std::pow(towardSun, 900.0f) * 2 * (1 - cloud * 0.6f);
    const Vector3 lights = NorthernLights(direction) * (mood.northernLights * (1 - cloud * 0.7f));
    return {colour.r + glare * mood.glare.r + lights.x, colour.g + glare * mood.glare.g + lights.y,
            colour.b + glare * mood.glare.b + lights.z, 1};
}

// Each texel has looked through the clouds with steps of its own, which would be seen as grain.
engine::Picture WithoutGrain(const engine::Picture& grainy) {
    // Reads from the grainy picture and writes to a copy, or smoothed texels would feed into their
    // neighbours. The outermost texels and the alpha stay as they were.
    engine::Picture picture = grainy;
    for (int y = 1; y < grainy.height - 1; ++y)
        for (int x = 1; x < grainy.width - 1; ++x)
            for (int channel = 0; channel < 3; ++channel) {
                const auto row = [&](int at) {
                    return grainy.At(x - 1, at)[channel] + 2 * grainy.At(x, at)[channel] +
                           grainy.At(x + 1, at)[channel];
                };
                // The weights add up to 16, and the 8 rounds: a lone 160 among zeros becomes 648 /
                // 16 = 40.
                picture.At(x, y)[channel] = static_cast<uint8_t>((row(y - 1) + 2 * row(y) + row(y + 1) + 8) / 16);
            }
    return picture;
}

// Here v runs upward, so the top row has v near 1. The direction may have any length.
template <class Direction>
engine::Picture Paint(const SkyMood& mood, int width, int height, const Direction& direction) {
    engine::Picture picture = engine::Picture::Empty(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            float u = (static_cast<float>(x) + 0.5f) / static_cast<float>(width);
            float v = 1 - (static_cast<float>(y) + 0.5f) / static_cast<float>(height);
            picture.Put(x, y, SkyColour(mood, Normalized(direction(u, v))));
        }
    return WithoutGrain(picture);
}

// Where the picture of a side begins (u = 0, v = 0) and where its u and v lead.
struct Side {
    Vector3 corner, alongU, alongV;
};

// Must keep the order of PaintedSky::faces, as PaintSky pairs them by index. The middle of a side
// shows its axis: for north, the corner plus half of both edges is (0, 1, 0).
constexpr Side Sides[] = {
    {{-1, 1, -1}, {2, 0, 0}, {0, 0, 2}},  // north
    {{1, -1, -1}, {-2, 0, 0}, {0, 0, 2}}, // south
    {{-1, -1, -1}, {0, 2, 0}, {0, 0, 2}}, // west
    {{1, 1, -1}, {0, -2, 0}, {0, 0, 2}},  // east
    {{1, 1, 1}, {0, -2, 0}, {-2, 0, 0}},  // up
    {{-1, 1, -1}, {0, -2, 0}, {2, 0, 0}}, // down
};

} // namespace

PaintedSky PaintSky(const SkyMood& mood) {
    PaintedSky sky;
    for (size_t i = 0; i < sky.faces.size(); ++i) {
        const Side& side = Sides[i];
        sky.faces[i] = Paint(mood, FaceSize, FaceSize,
                             [&](float u, float v) { return side.corner + side.alongU * u + side.alongV * v; });
    }
    // A whole turn across and half a turn upward, hence twice as wide as high. East is in the
    // middle, north at u = 0.75, and the horizon at v = 0.5.
    sky.panorama = Paint(mood, 2 * FaceSize, FaceSize, [](float u, float v) {
        const float around = (u - 0.5f) * FullTurn, up = (v - 0.5f) * FullTurn / 2;
        return Vector3{std::cos(around) * std::cos(up), std::sin(around) * std::cos(up), std::sin(up)};
    });
    const Vector3 sun = Normalized(mood.towardSun);
    // 1 up to sun.z = 0.3, half at 0.4, and 0 from 0.5 on.
    const float path = Clamp01((0.5f - sun.z) * 5); // a high sun has none
    sky.air = engine::Picture::Empty(3, 1);
    sky.air.Put(0, 0, {mood.haze.r, mood.haze.g, mood.haze.b, mood.air});
    // Halved and shifted, because a texel can't hold negative values; a reader must double it and
    // subtract 1.
    sky.air.Put(1, 0, {0.5f + 0.5f * sun.x, 0.5f + 0.5f * sun.y, 0.5f + 0.5f * sun.z, 1});
    sky.air.Put(2, 0, {path * mood.glare.r, path * mood.glare.g, path * mood.glare.b, 1});
    return sky;
}
