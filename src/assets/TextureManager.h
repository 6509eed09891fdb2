#pragma once

#include "assets/SurfaceTextureRegistry.h"

// Textures by name, in the variant of the current visual style.
class TextureManager {
public:
    SurfaceTextureRegistry surfaceTextures;

    void ClearRegistries();
};
