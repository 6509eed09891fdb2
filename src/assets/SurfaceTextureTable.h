#pragma once

#include <cstdint>
#include <string_view>

// How a surface gives off light.
namespace SurfaceClass {
inline constexpr int32_t Plain = 0;
inline constexpr int32_t Lamp = 1;
inline constexpr int32_t Molten = 2;
inline constexpr int32_t Screen = 4;
inline constexpr int32_t DimScreen = 8;
} // namespace SurfaceClass

// Textures that have something of their own, whatever a map says.
struct SurfaceTextureDescriptor {
    std::string_view name;
    int32_t initialClass = SurfaceClass::Plain;
    int32_t excludedModes = 0;   // SurfaceMode; with any of them it isn't for plain surfaces either
    float scrollSpeed = 0;       // how strongly it glows; negative: at most, where the map says so
    std::string_view waveName{}; // of the texture whose waves it has; its own if there is none
};

// The first that fits; none for most textures.
const SurfaceTextureDescriptor* FindSurfaceTexture(std::string_view name, int32_t mode);
