#pragma once

#include "engine/drawing/Graphics.h"
#include "engine/drawing/Mesh.h"

#include <cstdint>
#include <vector>

// All plain faces of a map, or of one of its brush models, that show the same picture.
struct SurfaceBatchMesh {
    int32_t textureKey = -1; // in the surface texture registry
    engine::Mesh mesh;
    std::vector<engine::IndexRange> shown; // what is drawn of it: for a map, the faces that the view sees
};
