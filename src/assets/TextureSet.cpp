#include "assets/TextureSet.h"

#include "assets/map/MapFormat.h"
#include "assets/SettingsRecord.h"
#include "assets/TextureManager.h"
#include "engine/drawing/Texture2D.h"

int32_t TextureSet::ComputeMode(int32_t surfaceFlags, int32_t contents) {
    if (surfaceFlags & SurfaceFlag::Cutout) return SurfaceMode::Cutout;
    int32_t mode = 0;
    if (surfaceFlags & SurfaceFlag::Warp)
        mode = contents & ContentFlag::Lava    ? SurfaceMode::Lava
               : contents & ContentFlag::Slime ? SurfaceMode::Slime
                                               : SurfaceMode::Water;
    if (!(surfaceFlags & SurfaceFlag::Translucent)) return mode;
    return SurfaceMode::Translucent | (mode != 0 ? mode : SurfaceMode::Pane);
}

int32_t TextureSet::LayersForMode(int32_t mode) {
    int32_t liquid = mode & (SurfaceMode::Water | SurfaceMode::Lava | SurfaceMode::Slime);
    int32_t seenThrough = mode & SurfaceMode::Translucent ? TextureLayer::Distortion : 0;
    if (liquid != 0) return TextureLayer::Colour | TextureLayer::Warp | seenThrough;
    return TextureLayer::Colour | (seenThrough ? seenThrough : TextureLayer::Glow);
}

void TextureSet::SetWaveParams() {
    waveParams = mode & SurfaceMode::Lava    ? Vector4{0.1f, 1, 0.25f, 4}
                 : mode & SurfaceMode::Slime ? Vector4{0.33f, 0.25f, 0.25f, 1}
                 : mode & SurfaceMode::Water ? Vector4{0.75f, 0.25f, 0.25f, 1}
                                             : Vector4{0, 0, 0, 1};
}

void TextureSet::LoadLayers(const TextureManager& textures, std::string_view waveName) {
    const std::string folder = "textures/", richFolder = "style1/textures/";
    auto pairOf = [&](std::string file) {
        TexturePair pair;
        pair.variants[VisualStyle::Plain].path = folder + file;
        pair.variants[VisualStyle::Rich].path = richFolder + file;
        return pair;
    };
    auto variantOf = [&](const char* suffix) { return TextureVariant{.path = richFolder + name + suffix}; };

    if (layerMask & TextureLayer::Colour) textures.LoadPair(colours.emplace(pairOf(name)));
    if (layerMask & TextureLayer::Glow) textures.LoadVariantOrDark(glow.emplace(variantOf("_glow")));
    if (layerMask & TextureLayer::Warp) {
        textures.LoadFlatPair(waves.emplace(pairOf((waveName.empty() ? name : std::string(waveName)) + "_warp")));
        SetWaveParams();
    }
    if (layerMask & TextureLayer::Distortion) textures.LoadVariantOrEven(distortion.emplace(variantOf("_distort")));
}

void TextureSet::ApplyFilter(const TextureFilterSetting& filter) const {
    auto apply = [&](const TextureVariant& variant) {
        if (variant.texture) filter.ApplyTo(*variant.texture);
    };
    for (const auto* pair : {&colours, &waves})
        if (*pair)
            for (const TextureVariant& variant : (*pair)->variants)
                apply(variant);
    for (const auto* layer : {&glow, &distortion})
        if (*layer) apply(**layer);
}
