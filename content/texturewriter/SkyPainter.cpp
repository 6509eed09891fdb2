#include "texturewriter/SkyPainter.h"

#include "foundation/Vector.h"
#include "texturewriter/Noise.h"
#include "texturewriter/Shading.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int FaceSize = 512;

// Clouds lie in a layer overhead and thin out towards the horizon.
float CloudsAt(const SkyMood& mood, Vector3 direction) {
    if (direction.z <= 0.02f) return 0;
    float far = 0.16f / (direction.z + 0.12f);
    float u = direction.x * far + 0.5f, v = direction.y * far + 0.5f;
    float shape = CloudNoise(u, v, 5, 6, 301);
    float cover = FloatMath::Clamp01((shape - 0.47f + mood.cover) * 4.5f);
    return cover * FloatMath::Clamp01(direction.z * 5);
}

// From a height one looks over the end of the land, on a sea of cloud.
Colour BelowHorizon(const SkyMood& mood, Vector3 direction) {
    const float depth = -direction.z, far = 0.1f / (depth + 0.08f);
    const float shape = CloudNoise(direction.x * far + 0.3f, direction.y * far + 0.7f, 5, 6, 77);
    const float crest = FloatMath::Clamp01((shape - 0.42f) * 4);
    const Colour sea = Lerp(Lerp(mood.darkCloud, mood.haze, 0.35f), Lerp(mood.litCloud, mood.haze, 0.4f), crest);
    return Lerp(mood.haze, sea, FloatMath::Clamp01(depth * 6) * 0.75f);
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
        const float above = direction.z - 0.16f - number * 0.1f - fold * 0.22f;
        const float strength = FloatMath::Clamp01(above * 30) * std::exp(-above / (0.16f * rays)) * rays;
        light = light + (green + (violet - green) * FloatMath::Clamp01(above * 5)) * (strength * inNorth);
    }
    return light;
}

Colour SkyColour(const SkyMood& mood, Vector3 direction) {
    float height = FloatMath::Clamp01(direction.z);
    Colour colour = Lerp(mood.haze, mood.zenith, std::pow(height, 0.55f));
    if (direction.z < 0) colour = BelowHorizon(mood, direction);

    Vector3 sun = Normalized(mood.towardSun);
    float towardSun = std::max(Dot(direction, sun), 0.0f);
    float cloud = CloudsAt(mood, direction);
    float thick = CloudsAt(mood, Normalized(direction + sun * 0.06f)); // what stands between it and the sun
    Colour lit = Lerp(mood.litCloud, mood.darkCloud, thick * 0.8f);
    colour = Lerp(colour, lit, cloud * 0.9f);
    float glare = std::pow(towardSun, 24.0f) * 0.35f + std::pow(towardSun, 900.0f) * 2 * (1 - cloud * 0.6f);
    const Vector3 lights = NorthernLights(direction) * (mood.northernLights * (1 - cloud * 0.7f));
    return {colour.r + glare * mood.glare.r + lights.x, colour.g + glare * mood.glare.g + lights.y,
            colour.b + glare * mood.glare.b + lights.z, 1};
}

template <class Direction>
engine::Picture Paint(const SkyMood& mood, int width, int height, const Direction& direction) {
    engine::Picture picture = engine::Picture::Empty(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            float u = (static_cast<float>(x) + 0.5f) / static_cast<float>(width);
            float v = 1 - (static_cast<float>(y) + 0.5f) / static_cast<float>(height);
            picture.Put(x, y, SkyColour(mood, Normalized(direction(u, v))));
        }
    return picture;
}

// Where the picture of a side begins (u = 0, v = 0) and where its u and v lead.
struct Side {
    Vector3 corner, alongU, alongV;
};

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
    sky.panorama = Paint(mood, 2 * FaceSize, FaceSize, [](float u, float v) {
        const float around = (u - 0.5f) * FullTurn, up = (v - 0.5f) * FullTurn / 2;
        return Vector3{std::cos(around) * std::cos(up), std::sin(around) * std::cos(up), std::sin(up)};
    });
    const Vector3 sun = Normalized(mood.towardSun);
    const float path = FloatMath::Clamp01((0.5f - sun.z) * 5); // a high sun has none
    sky.air = engine::Picture::Empty(3, 1);
    sky.air.Put(0, 0, {mood.haze.r, mood.haze.g, mood.haze.b, mood.air});
    sky.air.Put(1, 0, {0.5f + 0.5f * sun.x, 0.5f + 0.5f * sun.y, 0.5f + 0.5f * sun.z, 1});
    sky.air.Put(2, 0, {path * mood.glare.r, path * mood.glare.g, path * mood.glare.b, 1});
    return sky;
}
