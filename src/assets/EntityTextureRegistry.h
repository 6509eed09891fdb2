#pragma once

#include "assets/TexturePair.h"

#include <array>
#include <cstdint>
#include <deque>
#include <string>
#include <string_view>

class TextureManager;

// What the parts of a character look like: unhurt, hurt and torn.
struct EntityTextureEntry {
    std::string name;
    std::array<TexturePair, 3> pairs;
};

// The pictures of characters, who dress the same bodies differently, by index.
class EntityTextureRegistry {
public:
    static constexpr int32_t Capacity = 512;

    explicit EntityTextureRegistry(TextureManager& textures) : textures(textures) {}

    // For model slot 0 (head), 1 (legs) or 2 (torso) of a character of this kind. The first set when there are too
    // many.
    int32_t LoadForEntity(int32_t kindId, int32_t slot, std::string_view baseName);
    // None for an index that there isn't.
    const EntityTextureEntry* Get(int32_t index) const;
    void Clear() { entries.clear(); }

private:
    TextureManager& textures;
    std::deque<EntityTextureEntry> entries; // their addresses stay
};
