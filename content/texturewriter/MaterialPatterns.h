#pragma once

#include "texturewriter/SurfacePattern.h"

// What ground, walls and water are made of.

SurfacePoint Concrete(const TextureRecipe& recipe, float u, float v);
SurfacePoint Blocks(const TextureRecipe& recipe, float u, float v);
SurfacePoint Planks(const TextureRecipe& recipe, float u, float v);
SurfacePoint Plain(const TextureRecipe& recipe, float u, float v);
SurfacePoint Flank(const TextureRecipe& recipe, float u, float v);
SurfacePoint Sand(const TextureRecipe& recipe, float u, float v);
SurfacePoint Plaster(const TextureRecipe& recipe, float u, float v);
SurfacePoint Metal(const TextureRecipe& recipe, float u, float v);
SurfacePoint Painted(const TextureRecipe& recipe, float u, float v);
SurfacePoint Walnut(const TextureRecipe& recipe, float u, float v);
SurfacePoint Shingles(const TextureRecipe& recipe, float u, float v);
SurfacePoint Tread(const TextureRecipe& recipe, float u, float v);
SurfacePoint Grate(const TextureRecipe& recipe, float u, float v);
SurfacePoint Leaves(const TextureRecipe& recipe, float u, float v);
SurfacePoint Stripes(const TextureRecipe& recipe, float u, float v);
SurfacePoint Liquid(const TextureRecipe& recipe, float u, float v);
SurfacePoint Falls(const TextureRecipe& recipe, float u, float v);
SurfacePoint Ray(const TextureRecipe& recipe, float u, float v);
SurfacePoint Lava(const TextureRecipe& recipe, float u, float v);

// How much brighter than the rest of its wood a board is at a place: so far from its middle and down along it, in
// widths of the picture. No two boards with other `own` numbers are alike.
float TimberTone(float across, float v, int own);
