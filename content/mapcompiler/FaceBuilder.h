#pragma once

#include "assets/map/MapFormat.h"
#include "mapcompiler/MapTree.h"

// A part of a brush side that can be seen.
struct BuiltFace {
    int plane = 0;
    int textureInfo = 0;
    Polygon shape;
    std::vector<int> leaves{}; // from which it can be seen
};

// Cuts the sides of a model's brushes down to what lies in the open, in pieces that one light block covers.
// `textureInfos[brush][side]` is what a side looks like, -1: it has no surface.
std::vector<BuiltFace> BuildFaces(const PlaneTable& planes, const std::vector<TreeBrush>& brushes, const MapTree& tree,
                                  const std::vector<std::vector<int>>& textureInfos,
                                  const std::vector<MapFormat::TextureInfo>& textureInfoTable);
