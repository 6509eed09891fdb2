#include "assets/SurfaceTextureRegistry.h"

#include "assets/TextureKey.h"
#include "assets/TextureManager.h"
#include "foundation/Log.h"
#include "foundation/StringSwitchHash.h"
#include "world/map/MapFormat.h"

namespace {

// Surface classes, which say how a surface gives off light.
constexpr int32_t Lamp = 1;
constexpr int32_t Molten = 2;
constexpr int32_t Screen = 4;
constexpr int32_t DimScreen = 8;

// Textures that glow by themselves, and how strongly. A negative strength leaves the amount to the map.
struct GlowRow {
    std::string_view name;
    int32_t surfaceClass;
    float strength;
};

constexpr GlowRow GlowTable[] = {
    {"light/lamp", Lamp, 4},    {"light/panel", Lamp, 3},      {"light/warm", Lamp, 3.5f},
    {"light/tube", Lamp, 4},    {"light/spot", Lamp, 5},       {"liquid/lava", Molten, 4.5f},
    {"window/lit", Screen, 2},  {"sign/exit", Screen, 2.5f},   {"screen/wall", Screen, -2},
    {"screen/map", Screen, -2}, {"screen/off", DimScreen, -2}, {"sign/arrow", DimScreen, -2.5f},
};

const GlowRow* FindGlow(std::string_view key) {
    for (const GlowRow& row : GlowTable)
        if (row.name == key) return &row;
    return nullptr;
}

// A set that another surface uses too may turn out to glow.
void UpdateClass(TextureSet& set, int32_t surfaceFlags, int32_t contents) {
    if (set.surfaceClass == Lamp) return;
    if (contents & ContentFlag::Lava) set.surfaceClass = Molten;
    else if (set.surfaceClass == 0 && (surfaceFlags & SurfaceFlag::Light)) set.surfaceClass = Screen;
    else if (set.surfaceClass & Screen) set.surfaceClass = DimScreen;
}

} // namespace

TextureSet SurfaceTextureRegistry::MakeSet(std::string key, int32_t hash, int32_t mode) const {
    constexpr float mapDecides = -3;
    const GlowRow* glow = FindGlow(key);
    TextureSet set;
    set.name = std::move(key);
    set.nameHash = hash;
    set.mode = mode;
    set.layerMask = TextureSet::LayersForMode(mode);
    set.surfaceClass = glow ? glow->surfaceClass : 0;
    set.scrollSpeed = glow ? glow->strength : mapDecides;
    set.LoadLayers(textures);
    return set;
}

int32_t SurfaceTextureRegistry::ResolveMapTexture(std::string_view name, int32_t surfaceFlags, int32_t contents) {
    std::string key = TextureKey(name);
    auto hash = static_cast<int32_t>(StringSwitchHash::Compute(key));
    int32_t mode = TextureSet::ComputeMode(surfaceFlags, contents);
    for (size_t i = 0; i < sets.size(); ++i) {
        if (sets[i].mode != mode || sets[i].nameHash != hash || sets[i].name != key) continue;
        UpdateClass(sets[i], surfaceFlags, contents);
        return static_cast<int32_t>(i);
    }
    if (Count() >= Capacity) {
        LogOnce(LogLevel::Error, "the maps of this unit use too many textures");
        return Capacity;
    }
    TextureSet& set = sets.emplace_back(MakeSet(std::move(key), hash, mode));
    set.surfaceFlags = surfaceFlags;
    set.contents = contents;
    return Count() - 1;
}

const TextureSet& SurfaceTextureRegistry::Get(int32_t index) const {
    if (index >= 0 && index < Count()) return sets[static_cast<size_t>(index)];
    if (!standIn) {
        standIn.emplace().layerMask = TextureLayer::Colour | TextureLayer::Normals | TextureLayer::Glow |
                                      TextureLayer::Warp | TextureLayer::Distortion;
        standIn->LoadLayers(textures);
        standIn->layerMask = 0;
    }
    return *standIn;
}

void SurfaceTextureRegistry::ApplyFilter(const TextureFilterSetting& filter) const {
    for (const TextureSet& set : sets)
        set.ApplyFilter(filter);
}
