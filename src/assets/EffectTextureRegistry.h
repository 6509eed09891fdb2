#pragma once

#include "assets/TextureSet.h"

#include <string_view>
#include <vector>

class TextureManager;
struct TextureFilterSetting;

// The pictures of blood, fire, smoke and the like. They are the same in all levels and stay loaded.
class EffectTextureRegistry {
public:
    explicit EffectTextureRegistry(const TextureManager& textures);

    // By its name, such as `puff`.
    const TextureSet& Get(std::string_view name) const;
    void ApplyFilter(const TextureFilterSetting& filter) const;

private:
    std::vector<TextureSet> sets;
};
