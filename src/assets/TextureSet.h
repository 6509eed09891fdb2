#pragma once

#include "assets/TexturePair.h"
#include "foundation/Vector.h"

#include <cstdint>
#include <string>
#include <string_view>

class TextureManager;

namespace TextureLayer {
inline constexpr int32_t Colour = 0x1;
inline constexpr int32_t Glow = 0x4;
inline constexpr int32_t Waves = 0x8;
inline constexpr int32_t Distortion = 0x10;
} // namespace TextureLayer

// What a surface is drawn as.
namespace SurfaceMode {
inline constexpr int32_t Water = 0x1;
inline constexpr int32_t Lava = 0x2;
inline constexpr int32_t Slime = 0x4;
inline constexpr int32_t Pane = 0x8;
inline constexpr int32_t Cutout = 0x40;
inline constexpr int32_t Translucent = 0x80;
} // namespace SurfaceMode

// The pictures that a surface is drawn with. Which of them there are depends on what it is.
struct TextureSet {
    std::string name;
    int32_t mode = 0;                              // SurfaceMode
    TexturePair colours;                           // its colours
    std::shared_ptr<engine::Texture2D> glow;       // what of it shines
    TexturePair waves;                             // how a liquid's picture moves
    std::shared_ptr<engine::Texture2D> distortion; // how it bends what is seen through it
    float glowStrength = 0;                        // how strongly it glows; negative: at most, where the map says so
    Vector4 waveParams;

    static int32_t ComputeMode(int32_t surfaceFlags, int32_t contents);
    static int32_t LayersForMode(int32_t mode);
    // Loads the given layers from the pictures of the set's name; waves perhaps from those of another one.
    void LoadLayers(TextureManager& textures, int32_t layers, std::string_view waveName = {});
};
