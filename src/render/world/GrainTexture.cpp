/*
 * Adds up three layers of random hills, coarse to fine, and turns their slopes into shades of
 * grey. The layers share one generator with a fixed seed, so their order matters and each build
 * gives the same texels. All lookups wrap, so the texture can be repeated without seams.
 */
#include "render/world/GrainTexture.h"

#include "engine/drawing/Texture2D.h"

#include <algorithm>
#include <cstdint>
#include <random>
#include <vector>

static constexpr int Size = 256; // texels each way

// Smooth hills on a grid of so many cells that goes on over the edges.
static void AddHills(std::vector<float>& heights, int cells, float height, std::mt19937& dice) {
    std::vector<float> corners(cells * cells);
    // 24 random bits fit a float exactly, so corners lie from -height / 2 up to just below height
    // / 2.
    for (float& corner : corners)
        corner = height * (static_cast<float>(dice() >> 8) / 0x1p24f - 0.5f);
    // With 16 cells, corner 16 is corner 0 again, which joins the edges.
    const auto corner = [&](int x, int y) { return corners[y % cells * cells + x % cells]; };
    // Level at both ends, so no creases show along the grid: 0.25 becomes 0.156.
    const auto eased = [](float t) { return t * t * (3 - 2 * t); };
    const float step = static_cast<float>(cells) / Size;
    for (int y = 0; y < Size; ++y)
        for (int x = 0; x < Size; ++x) {
            const float fx = static_cast<float>(x) * step, fy = static_cast<float>(y) * step;
            const int cx = static_cast<int>(fx), cy = static_cast<int>(fy);
            const float tx = eased(fx - static_cast<float>(cx)), ty = eased(fy - static_cast<float>(cy));
            heights[y * Size + x] += std::lerp(std::lerp(corner(cx, cy), corner(cx + 1, cy), tx),
                                               std::lerp(corner(cx, cy + 1), corner(cx + 1, cy + 1), tx), ty);
        }
}

std::shared_ptr<engine::Texture2D> BuildGrainTexture() {
    std::vector<float> heights(Size * Size);
    std::mt19937 dice(1);
    AddHills(heights, 16, 1, dice);
    AddHills(heights, 40, 0.7f, dice);
    AddHills(heights, 100, 0.4f, dice);
    std::vector<uint8_t> texels;
    for (int y = 0; y < Size; ++y)
        for (int x = 0; x < Size; ++x) {
            constexpr float relief = 0.75f, darkness = 0.1f; // of slopes and of pits
            const float here = heights[y * Size + x], above = heights[(y + 2) % Size * Size + (x + 1) % Size];
            const float share = 1 + relief * (here - above) + darkness * here;
            // Level ground at height 0 gives 127. Steep slopes can leave the range of a byte, and
            // converting such a value would be undefined, hence the clamp.
            const auto value = static_cast<uint8_t>(std::clamp(share * 127.5f, 0.0f, 255.0f));
            texels.insert(texels.end(), {value, value, value, 255});
        }
    auto texture = std::make_shared<engine::Texture2D>(Size, Size, engine::TextureFormat::RGBA32, true);
    texture->SetPixelData(texels);
    texture->SetFilterMode(engine::FilterMode::Trilinear);
    return texture;
}
