/*
 * Works out from a surface's flags how it is drawn, from that which layers it needs, and loads
 * their pictures. ComputeMode gives the mode, LayersForMode turns it into layer bits, and
 * LoadLayers loads the pictures for each bit by the set's name and a suffix. Layers that aren't
 * asked for stay as they were.
 */
#include "assets/TextureSet.h"

#include "assets/map/MapFormat.h"
#include "assets/TextureManager.h"

int32_t TextureSet::ComputeMode(int32_t surfaceFlags, int32_t contents) {
    // Comes first and excludes the rest: a cutout surface is neither liquid nor translucent,
    // whatever its other flags say.
    if (surfaceFlags & SurfaceFlag::Cutout) return SurfaceMode::Cutout;
    int32_t mode = 0;
    if (surfaceFlags & SurfaceFlag::Waves)
        mode = contents & ContentFlag::Lava    ? SurfaceMode::Lava
               : contents & ContentFlag::Slime ? SurfaceMode::Slime
                                               : SurfaceMode::Water;
    if (!(surfaceFlags & SurfaceFlag::Translucent)) return mode;
    // Pane marks what is translucent without waves: 0x80 | 0x8 gives 0x88, while translucent water
    // is 0x81.
    return SurfaceMode::Translucent | (mode != 0 ? mode : SurfaceMode::Pane);
}

int32_t TextureSet::LayersForMode(int32_t mode) {
    int32_t liquid = mode & (SurfaceMode::Water | SurfaceMode::Lava | SurfaceMode::Slime);
    int32_t seenThrough = mode & SurfaceMode::Translucent ? TextureLayer::Distortion : 0;
    if (liquid != 0) return TextureLayer::Colour | TextureLayer::Waves | seenThrough;
    // Glow is only for what is neither liquid nor translucent. Mode 0 gives 0x5, a pane 0x11 and
    // translucent water, above, 0x19.
    return TextureLayer::Colour | (seenThrough ? seenThrough : TextureLayer::Glow);
}

static Vector4 WaveParamsOf(int32_t mode) {
    if (mode & SurfaceMode::Lava) return {0.1f, 1, 0.25f, 4};
    if (mode & SurfaceMode::Slime) return {0.33f, 0.25f, 0.25f, 1};
    if (mode & SurfaceMode::Water) return {0.75f, 0.25f, 0.25f, 1};
    return {0, 0, 0, 1};
}

void TextureSet::LoadLayers(TextureManager& textures, int32_t layers, std::string_view waveName) {
    const std::string folder = "textures/", path = folder + name;
    if (layers & TextureLayer::Colour) colours = textures.LoadPair(path);
    if (layers & TextureLayer::Glow) glow = textures.LoadRich(path + "_glow", StandIn::Dark);
    if (layers & TextureLayer::Waves) {
        // Another texture's name changes the waves alone; colours and distortion still come from
        // the set's own.
        const std::string moving = waveName.empty() ? path : folder + std::string(waveName);
        waves = textures.LoadPair(moving + "_warp", StandIn::StillLiquid);
        waveParams = WaveParamsOf(mode);
    }
    if (layers & TextureLayer::Distortion) distortion = textures.LoadRich(path + "_distort", StandIn::Even);
}
