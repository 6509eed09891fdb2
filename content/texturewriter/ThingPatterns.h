/*
 * Each function answers how one point of its picture looks, for u and v from 0 to 1, with the
 * recipe's keys replacing the built-in sizes and colours.
 */
#pragma once

#include "texturewriter/SurfacePattern.h"

// Pictures of whole things, each one side of a brush.

SurfacePoint Crate(const TextureRecipe& recipe, float u, float v);
SurfacePoint Door(const TextureRecipe& recipe, float u, float v);
SurfacePoint Lit(const TextureRecipe& recipe, float u, float v);
SurfacePoint Button(const TextureRecipe& recipe, float u, float v);
SurfacePoint Stained(const TextureRecipe& recipe, float u, float v);
SurfacePoint Console(const TextureRecipe& recipe, float u, float v);
SurfacePoint Books(const TextureRecipe& recipe, float u, float v);
