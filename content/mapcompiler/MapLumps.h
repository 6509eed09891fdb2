/*
 * Gathers the records of a map in one vector per kind until ToFile, which changes none of them,
 * writes them out as bytes.
 */
#pragma once

#include "assets/map/MapFormat.h"

#include <cstddef>
#include <string>
#include <vector>

// The content of a map file, lump by lump.
struct MapLumps {
    std::string entityText;
    std::vector<MapFormat::Plane> planes;
    std::vector<MapFormat::Point> vertices;
    std::vector<std::byte> visibility;
    std::vector<MapFormat::Node> nodes;
    std::vector<MapFormat::TextureInfo> textureInfos;
    std::vector<MapFormat::Face> faces;
    std::vector<std::byte> lighting;
    std::vector<MapFormat::Leaf> leaves;
    // Entries are 16 bits wide here and in leafBrushes, so a number above 65535 doesn't fit.
    std::vector<uint16_t> leafFaces;
    std::vector<uint16_t> leafBrushes;
    std::vector<MapFormat::Edge> edges;
    std::vector<int32_t> surfaceEdges;
    std::vector<MapFormat::Model> models;
    std::vector<MapFormat::Brush> brushes;
    std::vector<MapFormat::BrushSide> brushSides;
    std::vector<MapFormat::Area> areas;
    std::vector<MapFormat::AreaPortal> areaPortals;

    std::vector<std::byte> ToFile() const;
};
