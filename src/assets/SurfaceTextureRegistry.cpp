#include "assets/SurfaceTextureRegistry.h"

#include "foundation/Unbuilt.h"

int32_t SurfaceTextureRegistry::ResolveMapTexture(std::string_view, int32_t, int32_t) {
    return Unbuilt<int32_t>("SurfaceTextureRegistry::ResolveMapTexture");
}
