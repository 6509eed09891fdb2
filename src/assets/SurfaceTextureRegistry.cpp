#include "assets/SurfaceTextureRegistry.h"

#include "assets/map/MapFormat.h"
#include "assets/SurfaceTextureTable.h"
#include "assets/TextureKey.h"
#include "assets/TextureManager.h"
#include "foundation/Log.h"
#include "foundation/StringSwitchHash.h"

TextureSet SurfaceTextureRegistry::MakeSet(std::string key, int32_t hash, int32_t mode) const {
    constexpr float mapDecides = -3;
    const SurfaceTextureDescriptor* descriptor = FindSurfaceTexture(key, mode);
    TextureSet set;
    set.name = std::move(key);
    set.nameHash = hash;
    set.mode = mode;
    set.layerMask = TextureSet::LayersForMode(mode);
    set.glowStrength = descriptor ? descriptor->glowStrength : mapDecides;
    set.LoadLayers(textures, descriptor ? descriptor->waveName : "");
    return set;
}

int32_t SurfaceTextureRegistry::ResolveMapTexture(std::string_view name, int32_t surfaceFlags, int32_t contents) {
    std::string key = TextureKey(name);
    auto hash = static_cast<int32_t>(StringSwitchHash::Compute(key));
    int32_t mode = TextureSet::ComputeMode(surfaceFlags, contents);
    for (size_t i = 0; i < sets.size(); ++i) {
        if (sets[i].mode == mode && sets[i].nameHash == hash && sets[i].name == key) return static_cast<int32_t>(i);
    }
    if (Count() >= Capacity) {
        LogOnce(LogLevel::Error, "the maps of this unit use too many textures");
        return Capacity;
    }
    sets.push_back(MakeSet(std::move(key), hash, mode));
    return Count() - 1;
}

const TextureSet& SurfaceTextureRegistry::Get(int32_t index) const {
    if (index >= 0 && index < Count()) return sets[static_cast<size_t>(index)];
    if (!standIn) {
        standIn.emplace().layerMask =
            TextureLayer::Colour | TextureLayer::Glow | TextureLayer::Warp | TextureLayer::Distortion;
        standIn->LoadLayers(textures);
        standIn->layerMask = 0;
    }
    return *standIn;
}

void SurfaceTextureRegistry::ApplyFilter(const TextureFilterSetting& filter) const {
    for (const TextureSet& set : sets)
        set.ApplyFilter(filter);
}
