#pragma once

#include "assets/EffectTextureRegistry.h"
#include "assets/EntityTextureRegistry.h"
#include "assets/SkinRegistry.h"
#include "assets/SurfaceTextureRegistry.h"
#include "assets/TextureFilterSetting.h"
#include "assets/TexturePair.h"
#include "foundation/Service.h"

#include <cstdint>
#include <string_view>
#include <vector>

// All textures by name, each in two visual styles. Whatever can't be loaded gets a stand-in, so a look-up always yields
// a texture.
class TextureManager {
    TextureFilterSetting filter; // stands first because the registries load with it

public:
    TextureManager();

    SurfaceTextureRegistry surfaceTextures;
    SkinRegistry skins;
    EntityTextureRegistry entityTextures;
    EffectTextureRegistry effectTextures;

    // The paths must be set. They differ in what a missing picture becomes.
    void LoadPair(TexturePair& pair) const;                       // a field of coloured squares, hard to overlook
    void LoadStylePair(TexturePair& pair, std::string key) const; // the same, from the usual paths for this key
    void LoadFlatPair(TexturePair& pair) const;                   // liquid that doesn't move
    void LoadVariantOrDark(TextureVariant& variant) const;        // black: nothing shines
    void LoadVariantOrEven(TextureVariant& variant) const;        // no bumps

    // A slot for a picture that is drawn by itself, such as a side of the sky.
    int32_t LoadNamedTextureSet(std::string_view name);
    const std::shared_ptr<engine::Texture2D>& SelectVariant(int32_t slot) const;

    // Forgets what belongs to a unit of maps.
    void ClearRegistries();
    void ApplyFilterSetting(int32_t setting);

private:
    std::vector<TexturePair> slots;
    TexturePair defaultPair;
};

inline TextureManager& Textures() {
    return The<TextureManager>();
}
