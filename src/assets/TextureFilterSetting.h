#pragma once

#include "engine/drawing/Texture.h"

#include <cstdint>

// How sharp textures look from near and far; follows the option 0 to 6 of the settings.
struct TextureFilterSetting {
    int32_t anisoLevel = 0;
    engine::FilterMode filterMode = engine::FilterMode::Bilinear;

    // Leaves everything as it is for a number that there isn't.
    void Apply(int32_t setting);
    void ApplyTo(engine::Texture& texture) const;
};
