#pragma once

#include "texturewriter/SurfacePattern.h"

// What people look like and wear. Each is wrapped round a part of the body: its middle is in front, its sides meet at
// the back.

// Below the neck come its eyes once more, shut, and its mouth, open.
SurfacePoint Face(const TextureRecipe& recipe, float u, float v);
SurfacePoint Hair(const TextureRecipe& recipe, float u, float v);
SurfacePoint Hand(const TextureRecipe& recipe, float u, float v);
SurfacePoint Coat(const TextureRecipe& recipe, float u, float v);
// Also trousers.
SurfacePoint Sleeve(const TextureRecipe& recipe, float u, float v);
SurfacePoint Boot(const TextureRecipe& recipe, float u, float v);
SurfacePoint Strap(const TextureRecipe& recipe, float u, float v);
SurfacePoint Jerkin(const TextureRecipe& recipe, float u, float v);
