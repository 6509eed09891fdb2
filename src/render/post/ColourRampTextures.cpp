/*
 * Keeps a 256 x 1 texture of floats that gives for each value of the picture the one to show
 * instead, and fills it again only when the clamped brightness or contrast differs from what it
 * was built with.
 */
#include "render/post/ColourRampTextures.h"

#include "engine/drawing/Texture2D.h"
#include "foundation/Vector.h"

#include <algorithm>
#include <array>

ColourRampTextures::ColourRampTextures()
    : contrastTexture(std::make_shared<engine::Texture2D>(256, 1, engine::TextureFormat::RGBAFloat)) {
    contrastTexture->SetWrapMode(engine::TextureWrapMode::Clamp);
    BuildContrastRamp(0, 0);
}

void ColourRampTextures::BuildContrastRamp(float brightness, float contrast) {
    contrast = std::clamp(contrast, -1.0f, 1.0f);
    brightness = std::clamp(brightness, -1.0f, 1.0f);
    // The built values begin at -2, which no clamped setting can equal, so the constructor's call
    // gets past this and the texture is never left unfilled.
    if (brightness == builtBrightness && contrast == builtContrast) return;
    builtBrightness = brightness;
    builtContrast = contrast;
    // At contrast 0 the factor is 1, and with brightness 0 entry i becomes i / 255, which changes
    // nothing.
    const float factor = 259 * (contrast + 255) / (255 * (259 - contrast));
    std::array<Vector4, 256> ramp;
    for (int i = 0; i < 256; ++i) {
        const float steeper = std::clamp(factor * (static_cast<float>(i) - 127.5f) + 127.5f, 0.0f, 255.0f);
        const float value = std::clamp((steeper + brightness) / 255, 0.0f, 1.0f);
        ramp[i] = {value, value, value, 0};
    }
    contrastTexture->SetPixelData(ramp);
    contrastTexture->Apply();
}
