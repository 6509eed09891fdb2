/*
 * Turns an option number into an anisotropy level and a filter mode, and sets both on a texture.
 */
#include "assets/TextureFilterSetting.h"

void TextureFilterSetting::Apply(int32_t setting) {
    using engine::FilterMode;
    constexpr TextureFilterSetting settings[] = {
        {0, FilterMode::Point},     {0, FilterMode::Bilinear},  {0, FilterMode::Trilinear},  {2, FilterMode::Trilinear},
        {4, FilterMode::Trilinear}, {8, FilterMode::Trilinear}, {16, FilterMode::Trilinear},
    };
    // Option 4, for example, gives level 4 with trilinear filtering; -1 or 7 keeps the current
    // values.
    if (setting >= 0 && setting < static_cast<int32_t>(std::size(settings))) *this = settings[setting];
}

void TextureFilterSetting::ApplyTo(engine::Texture& texture) const {
    texture.SetAnisoLevel(anisoLevel);
    texture.SetFilterMode(filterMode);
}
