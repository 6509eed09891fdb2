#pragma once

#include "texturewriter/SurfacePattern.h"

// What has broken along planes: rock and ice.
SurfacePoint Rock(const TextureRecipe& recipe, float u, float v);
SurfacePoint Ice(const TextureRecipe& recipe, float u, float v);
