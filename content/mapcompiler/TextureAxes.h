#pragma once

#include "mapcompiler/MapSource.h"

// Lays a side's texture onto the world: upright on walls and slopes, turned north on floors and ceilings. `origin` is
// the point that the model's coordinates are counted from.
MapFormat::TextureInfo LayTexture(const SourceSide& side, const Polygon& shape, Vector3 origin);
