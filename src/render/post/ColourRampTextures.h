#pragma once

#include <memory>

namespace engine {
class Texture2D;
}

// How brightness and contrast change each value of the finished picture.
class ColourRampTextures {
public:
    ColourRampTextures();

    // Both from -1 to 1. Costs nothing while they stay the same.
    void BuildContrastRamp(float brightness, float contrast);
    const std::shared_ptr<engine::Texture2D>& ContrastRamp() const { return contrastTexture; }

private:
    float builtBrightness = -2, builtContrast = -2;
    std::shared_ptr<engine::Texture2D> contrastTexture;
};
