#pragma once

#include "engine/drawing/Picture.h"

class TextureRecipe;

// The pictures that one surface is drawn with.
struct PaintedTexture {
    engine::Picture colours;
    engine::Picture plain;   // the same as the plain visual style shows it
    engine::Picture glow;    // empty when nothing of it glows
    engine::Picture normals; // directions of the bumps, as red, green and blue
    bool isLiquid = false;
};

PaintedTexture PaintTexture(const TextureRecipe& recipe);
