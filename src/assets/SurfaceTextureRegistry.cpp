/*
 * Turns a texture name and the flags of a surface into the index of a texture set, and an index
 * back into its set. One name can have several sets, one for each mode, since the mode decides
 * which layers are loaded. Indices are positions in `sets` and hold until Clear.
 */
#include "assets/SurfaceTextureRegistry.h"

#include "assets/map/MapFormat.h"
#include "assets/SurfaceTextureTable.h"
#include "assets/TextureKey.h"
#include "assets/TextureManager.h"
#include "foundation/Log.h"

TextureSet SurfaceTextureRegistry::MakeSet(std::string key, int32_t mode) const {
    constexpr float mapDecides = -3;
    const SurfaceTextureDescriptor* descriptor = FindSurfaceTexture(key, mode);
    TextureSet set;
    set.name = std::move(key);
    set.mode = mode;
    set.glowStrength = descriptor ? descriptor->glowStrength : mapDecides;
    // LoadLayers builds its paths from `name` and picks the wave movement by `mode`, so both must
    // be set before.
    set.LoadLayers(textures, TextureSet::LayersForMode(mode), descriptor ? descriptor->waveName : "");
    return set;
}

int32_t SurfaceTextureRegistry::ResolveMapTexture(std::string_view name, int32_t surfaceFlags, int32_t contents) {
    std::string key = TextureKey(name);
    int32_t mode = TextureSet::ComputeMode(surfaceFlags, contents);
    for (size_t i = 0; i < sets.size(); ++i) {
        if (sets[i].mode == mode && sets[i].name == key) return static_cast<int32_t>(i);
    }
    if (Count() >= Capacity) {
        LogOnce(LogLevel::Error, "the maps of this group use too many textures");
        return Capacity;
    }
    sets.push_back(MakeSet(std::move(key), mode));
    return Count() - 1;
}

const TextureSet& SurfaceTextureRegistry::Get(int32_t index) const {
    if (index >= 0 && index < Count()) return sets[index];
    // Made at the first index out of range and then kept, even by Clear.
    if (!standIn)
        standIn.emplace().LoadLayers(textures, TextureLayer::Colour | TextureLayer::Glow | TextureLayer::Waves |
                                                   TextureLayer::Distortion);
    return *standIn;
}
