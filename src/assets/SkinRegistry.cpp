/*
 * Gives each distinct texture key a number, loading its pictures through the texture manager the
 * first time, and hands the pictures out by that number. Numbers are positions in `skins`, so they
 * hold until Clear.
 */
#include "assets/SkinRegistry.h"

#include "assets/TextureKey.h"
#include "assets/TextureManager.h"
#include "foundation/Log.h"

#include <algorithm>

int32_t SkinRegistry::Register(std::string_view name) {
    std::string key = TextureKey(name);
    const auto known = std::ranges::find(skins, key, &Skin::key);
    if (known != skins.end()) return static_cast<int32_t>(known - skins.begin());
    // Only a new name can fail here: a known one has returned its number above, even when the
    // registry is full.
    if (skins.size() >= Capacity) {
        LogOnce(LogLevel::Error, "the models of this group use too many pictures");
        return -1;
    }
    TexturePair pictures = textures.LoadPair(key);
    skins.push_back({std::move(key), std::move(pictures)});
    return static_cast<int32_t>(skins.size()) - 1;
}

const TexturePair* SkinRegistry::Get(int32_t index) const {
    return index >= 0 && static_cast<size_t>(index) < skins.size() ? &skins[index].pictures : nullptr;
}
