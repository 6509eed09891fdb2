#pragma once

#include "assets/TexturePair.h"

#include <string_view>
#include <vector>

class TextureManager;

// The pictures of blood, fire, smoke and the like. They are the same in all levels and stay loaded.
class EffectTextureRegistry {
public:
    explicit EffectTextureRegistry(TextureManager& textures);

    // By its name, such as `puff`.
    const TexturePair& Get(std::string_view name) const;
    const std::vector<TexturePair>& All() const { return pairs; }

private:
    std::vector<TexturePair> pairs;
};
