#pragma once

#include <cstdint>
#include <string_view>

// The texture sets that the surfaces of maps show, by index.
class SurfaceTextureRegistry {
public:
    // The set for a name with these SurfaceFlags on a brush with these ContentFlags; made when there is none yet.
    int32_t ResolveMapTexture(std::string_view name, int32_t surfaceFlags, int32_t contents);
};
