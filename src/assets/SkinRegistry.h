#pragma once

#include "assets/TexturePair.h"

#include <cstdint>
#include <deque>
#include <string>
#include <string_view>

class TextureManager;

// The pictures that models name in their files, by index.
class SkinRegistry {
public:
    static constexpr int32_t Capacity = 1512;

    explicit SkinRegistry(TextureManager& textures) : textures(textures) {}

    // -1, told once in the log, when there are too many.
    int32_t Register(std::string_view name);
    // None for an index that there isn't.
    const TexturePair* Get(int32_t index) const;
    void Clear() { skins.clear(); }

private:
    struct Skin {
        std::string key;
        TexturePair pictures;
    };
    TextureManager& textures;
    std::deque<Skin> skins; // their addresses stay
};
