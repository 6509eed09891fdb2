#include "assets/SkinRegistry.h"

#include "assets/TextureKey.h"
#include "assets/TextureManager.h"
#include "engine/drawing/Texture2D.h"
#include "foundation/Log.h"

int32_t SkinRegistry::Register(std::string_view name) {
    const std::string key = TextureKey(name);
    for (size_t i = 0; i < skins.size(); ++i)
        if (skins[i].variants[0].path == key) return static_cast<int32_t>(i);
    if (skins.size() >= Capacity) {
        LogOnce(LogLevel::Error, "the models of this unit use too many pictures");
        return -1;
    }
    TexturePair& skin = skins.emplace_back();
    textures.LoadStylePair(skin, key);
    return static_cast<int32_t>(skins.size()) - 1;
}

const TexturePair* SkinRegistry::Get(int32_t index) const {
    return index >= 0 && static_cast<size_t>(index) < skins.size() ? &skins[index] : nullptr;
}

void SkinRegistry::ApplyFilter(const TextureFilterSetting& filter) const {
    for (const TexturePair& skin : skins)
        for (const TextureVariant& variant : skin.variants)
            filter.ApplyTo(*variant.texture);
}
