#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>

namespace engine {
class Texture2D;
}

// A picture as one of the two visual styles shows it. Loaded ones always have a texture, if only a stand-in.
struct TextureVariant {
    std::string path;
    int32_t width = 0, height = 0; // in texels
    std::shared_ptr<engine::Texture2D> texture = nullptr;
};

// Every picture of the game exists in both visual styles.
struct TexturePair {
    std::array<TextureVariant, 2> variants; // by VisualStyle
};
