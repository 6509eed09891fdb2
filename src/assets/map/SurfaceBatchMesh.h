#pragma once

#include "engine/drawing/Graphics.h"
#include "engine/drawing/Mesh.h"

#include <cstdint>
#include <vector>

struct MapFace;

// All plain faces of a map, or of one of its brush models, that show the same picture.
struct SurfaceBatchMesh {
    int32_t textureIndex = -1; // in the surface texture registry
    engine::Mesh mesh;
    // What is drawn of it: for a map, the faces that the view sees, and those that the current light sees.
    std::vector<engine::IndexRange> shown, lit;
    std::vector<engine::IndexRange> plain; // shown ones that neither glow nor have more than one light image
    // The places of its shown faces among all of them, the nearest first: how many, and their sum.
    float faceCount = 0, placeSum = 0;
    bool glows = false;    // by itself, wherever the picture is used
    bool isSmooth = false; // metal and glass

    // Faces that lie side by side are drawn in one piece.
    static void AddFace(std::vector<engine::IndexRange>& parts, const MapFace& face);
};
