#pragma once

#include "assets/EffectTextureRegistry.h"
#include "assets/EntityTextureRegistry.h"
#include "assets/SkinRegistry.h"
#include "assets/SurfaceTextureRegistry.h"
#include "assets/TexturePair.h"
#include "engine/drawing/Texture.h"
#include "foundation/Service.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

// What a picture becomes that is missing.
enum class StandIn {
    Squares,     // a field of them in many colours, hard to overlook
    StillLiquid, // a liquid that doesn't move
    Dark,        // nothing shines
    Even,        // no bumps
};

// All textures by name, each in two visual styles. Whatever can't be loaded gets a stand-in, so a look-up always yields
// a texture.
class TextureManager {
    // Stand first because the registries load with them.
    int32_t anisoLevel = 0;
    engine::FilterMode filterMode = engine::FilterMode::Bilinear;
    std::vector<std::weak_ptr<engine::Texture2D>> loaded;

public:
    TextureManager();

    SurfaceTextureRegistry surfaceTextures;
    SkinRegistry skins;
    EntityTextureRegistry entityTextures;
    EffectTextureRegistry effectTextures;

    const TexturePair missing; // for whoever has no picture to name

    TexturePair LoadPair(const std::string& name, StandIn standIn = StandIn::Squares);
    // What only the rich style has.
    std::shared_ptr<engine::Texture2D> LoadRich(const std::string& name, StandIn standIn);

    // Forgets what belongs to a group of maps.
    void ClearRegistries();
    // How sharp textures look from near and far: the option 0 to 6 of the settings. Any other number changes nothing.
    void ApplyFilterSetting(int32_t setting);

private:
    std::shared_ptr<engine::Texture2D> Load(const std::string& path, StandIn standIn);
    void ApplyFilterTo(engine::Texture2D& texture) const;
};

inline TextureManager& Textures() {
    return The<TextureManager>();
}
