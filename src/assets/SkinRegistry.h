#pragma once

#include "assets/TexturePair.h"

#include <cstdint>
#include <deque>
#include <string_view>

class TextureManager;
struct TextureFilterSetting;

// The pictures that models name in their files, by index.
class SkinRegistry {
public:
    static constexpr int32_t Capacity = 1512;

    explicit SkinRegistry(const TextureManager& textures) : textures(textures) {}

    // -1, told once in the log, when there are too many.
    int32_t Register(std::string_view name);
    // None for an index that there isn't.
    const TexturePair* Get(int32_t index) const;
    void Clear() { skins.clear(); }
    void ApplyFilter(const TextureFilterSetting& filter) const;

private:
    const TextureManager& textures;
    std::deque<TexturePair> skins; // their addresses stay
};
