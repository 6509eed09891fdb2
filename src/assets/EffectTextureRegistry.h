#pragma once

#include "assets/TextureSet.h"

#include <cstdint>
#include <vector>

class TextureManager;
struct TextureFilterSetting;

// The pictures of blood, fire, smoke and the like. They are the same in all levels and stay loaded.
class EffectTextureRegistry {
public:
    explicit EffectTextureRegistry(const TextureManager& textures);

    // From 0 to 37.
    const TextureSet& Get(int32_t index) const { return sets.at(static_cast<size_t>(index)); }
    void ApplyFilter(const TextureFilterSetting& filter) const;

private:
    std::vector<TextureSet> sets;
};
