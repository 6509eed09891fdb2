#pragma once

#include "engine/drawing/Mesh.h"

#include <cstdint>

// All plain faces of a map, or of one of its brush models, that show the same picture.
struct SurfaceBatchMesh {
    int32_t textureKey = -1; // in the surface texture registry
    engine::Mesh mesh;
};
