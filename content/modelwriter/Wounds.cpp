#include "modelwriter/Wounds.h"

#include "engine/drawing/Picture.h"
#include "texturewriter/Noise.h"
#include "texturewriter/Shading.h"

#include <algorithm>
#include <cmath>

namespace {

// His hair and his hat stand beside each other in the picture, and are so small that one spot would dye them.
bool IsOnHead(float u, float v) {
    return u < 0.5f && v >= 0.5f && v < 0.75f;
}

float BloodOnClothes(const Wounds& wounds, float u, float v) {
    constexpr int spots = 14, octaves = 4;
    const float share = wounds.share - (IsOnHead(u, v) ? 0.07f : 0);
    const float soaked = CloudNoise(u, v, spots, octaves, wounds.seed);
    return 0.55f * Smooth(share, share - 0.04f, soaked) + 0.45f * Smooth(share - 0.02f, share - 0.14f, soaked);
}

// From one side of his forehead it runs past the eye and over the cheek, thinner and thinner.
float BloodOnFace(const Wounds& wounds, float u, float v) {
    constexpr float middle = 0.5f;
    const float side = wounds.seed % 2 == 0 ? 1.0f : -1.0f;
    float wet = 0;
    for (int i = 0; i < wounds.cuts; ++i) {
        const auto chance = [&](int what) { return CellNoise(i, what, wounds.seed); };
        const float aside = 0.09f + 0.12f * static_cast<float>(i) + 0.04f * chance(0);
        const float down = v - 0.2f - 0.08f * chance(1), length = 0.2f + 0.28f * chance(2);
        const float bend = 0.12f * (CloudNoise(0.3f * chance(3), v, 6, 3, wounds.seed) - 0.5f);
        const float off = (u - middle) * side - aside - bend;
        const float width = 0.03f * (1 - 0.75f * down / length);
        const float run = Smooth(width, 0.4f * width, std::fabs(off)) * Smooth(length, length - 0.03f, down);
        wet = std::max({wet, run * Smooth(-0.01f, 0.01f, down), Oval(off + 0.4f * down, down, 0.055f, 0.025f, 0.6f)});
    }
    return wet * Smooth(0.2f, 0.45f, CloudNoise(u, v, 40, 2, wounds.seed));
}

} // namespace

// Cloth keeps its folds below it.
void Stain(engine::Picture& picture, const Wounds& wounds) {
    constexpr Colour blood{0.36f, 0.03f, 0.03f, 1};
    constexpr float face = 0.5f; // the first field of the picture, which is as wide and high
    for (int y = 0; y < picture.height; ++y)
        for (int x = 0; x < picture.width; ++x) {
            const float u = static_cast<float>(x) / static_cast<float>(picture.width);
            const float v = static_cast<float>(y) / static_cast<float>(picture.height);
            const bool isFace = u < face && v < face;
            const float wet = isFace ? BloodOnFace(wounds, u / face, v / face) : BloodOnClothes(wounds, u, v);
            uint8_t* texel = picture.At(x, y);
            const float light = 0.4f + static_cast<float>(texel[0] + texel[1] + texel[2]) / 510; // of 765 at most
            const float channels[] = {blood.r, blood.g, blood.b};
            for (int i = 0; i < 3; ++i)
                texel[i] = static_cast<uint8_t>(Lerp(texel[i], channels[i] * light * 255, 0.9f * wet));
        }
}
