#include "assets/EffectTextureRegistry.h"

namespace {

struct EffectTextureEntry {
    std::string_view name;
    int32_t layerMask; // TextureLayer
};

constexpr int32_t Plain = TextureLayer::Colour;
constexpr int32_t Wet = TextureLayer::Colour | TextureLayer::Normals | TextureLayer::Glow;
constexpr int32_t Hot = TextureLayer::Colour | TextureLayer::Distortion;

constexpr EffectTextureEntry BuiltIns[] = {
    {"blood_spray", Wet},
    {"bullet_mark", Plain},
    {"ripple", Plain},
    {"blood_pool", Wet},
    {"puff", Plain},
    {"glow", Hot},
    {"corona1", Plain},
    {"corona2", Plain},
    {"corona3", Plain},
    {"corona4", Plain},
    {"corona5", Plain},
    {"rain", Plain},
    {"drop1", Wet},
    {"drop2", Wet},
    {"drop3", Wet},
    {"drop4", Wet},
    {"drop5", Wet},
    {"drop6", Wet},
    {"drop7", Wet},
    {"drop8", Wet},
    {"drop9", Wet},
    {"spark", Plain},
    {"flash1", Plain},
    {"flash2", Plain},
    {"flash3", Plain},
    {"flash4", Plain},
    {"flash5", Plain},
    {"flash6", Plain},
    {"stream", Hot},
    {"fire", Plain},
    {"smoke", Plain},
    {"blast", Plain},
    {"embers", Hot},
    {"view_flames", Hot},
    {"crumbs", Plain},
    {"bubble", Plain},
    {"spotlight", Plain},
    {"tracer", Plain},
    {"occlusion", TextureLayer::Normals},
    {"spare", TextureLayer::Distortion},
};

} // namespace

EffectTextureRegistry::EffectTextureRegistry(const TextureManager& textures) {
    constexpr int32_t effectMode = 256;
    for (const EffectTextureEntry& entry : BuiltIns) {
        TextureSet& set = sets.emplace_back();
        set.name = "effects/" + std::string(entry.name);
        set.mode = effectMode;
        set.layerMask = entry.layerMask;
        set.LoadLayers(textures);
    }
}

void EffectTextureRegistry::ApplyFilter(const TextureFilterSetting& filter) const {
    for (const TextureSet& set : sets)
        set.ApplyFilter(filter);
}
