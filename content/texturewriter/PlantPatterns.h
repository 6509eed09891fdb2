#pragma once

#include "texturewriter/SurfacePattern.h"

// Each is the whole of a sheet, ragged all round; left and right are alike, since sheets are seen from both sides.

SurfacePoint Crown(const TextureRecipe& recipe, float u, float v);
SurfacePoint Climber(const TextureRecipe& recipe, float u, float v);
SurfacePoint Spruce(const TextureRecipe& recipe, float u, float v);
SurfacePoint Boughs(const TextureRecipe& recipe, float u, float v);
// Of a palm; its tip is below.
SurfacePoint Frond(const TextureRecipe& recipe, float u, float v);
