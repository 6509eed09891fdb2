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

    // Named as in clothes.txt, such as `a/work`. The first one when there are too many.
    int32_t LoadForEntity(std::string_view outfit);
    // None for an index that there isn't.
    const EntityTextureEntry* Get(int32_t index) const;
    void Clear() { entries.clear(); }

private:
    TextureManager& textures;
    std::deque<EntityTextureEntry> entries; // their addresses stay
};
