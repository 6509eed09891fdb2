#pragma once

#include <cstdint>
#include <string_view>

// Textures that have something of their own, whatever a map says.
struct SurfaceTextureDescriptor {
    std::string_view name;
    int32_t excludedModes = 0;   // SurfaceMode; with any of them it isn't for plain surfaces either
    float glowStrength = 0;      // how strongly it glows; negative: at most, where the map says so
    std::string_view waveName{}; // of the texture whose waves it has; its own if there is none
};

// The first that fits; none for most textures.
const SurfaceTextureDescriptor* FindSurfaceTexture(std::string_view name, int32_t mode);
