#include "assets/EffectTextureRegistry.h"

#include <algorithm>
#include <iterator>

static constexpr std::string_view Names[] = {
    "blood_spray", "bullet_mark", "ripple",  "blood_pool", "puff",   "glow",  "corona1", "corona2",
    "corona3",     "corona4",     "corona5", "rain",       "drop1",  "drop2", "drop3",   "drop4",
    "drop5",       "drop6",       "drop7",   "drop8",      "drop9",  "spark", "flash1",  "flash2",
    "flash3",      "flash4",      "flash5",  "flash6",     "stream", "fire",  "smoke",   "blast",
    "embers",      "view_flames", "bubble",  "spotlight",  "tracer"};

EffectTextureRegistry::EffectTextureRegistry(const TextureManager& textures) {
    constexpr int32_t effectMode = 256;
    for (const std::string_view name : Names) {
        TextureSet& set = sets.emplace_back();
        set.name = "effects/" + std::string(name);
        set.mode = effectMode;
        set.layerMask = TextureLayer::Colour;
        set.LoadLayers(textures);
    }
}

const TextureSet& EffectTextureRegistry::Get(std::string_view name) const {
    return sets.at(static_cast<size_t>(std::ranges::find(Names, name) - std::begin(Names)));
}

void EffectTextureRegistry::ApplyFilter(const TextureFilterSetting& filter) const {
    for (const TextureSet& set : sets)
        set.ApplyFilter(filter);
}
