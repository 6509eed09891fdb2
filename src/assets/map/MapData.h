#pragma once

#include "assets/map/MapRecords.h"

#include <bitset>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <vector>

class BrushGrid;
class SectorTree;
struct SurfaceBatchMesh;

// All that a map file holds, read once and then the level's geometry. The arrays of planes, nodes, leaves, brushes,
// sides, leaf brushes and texture infos are longer than their counts: behind them stands the box model, a brush that
// takes the shape of any box a trace asks for.
class MapData {
public:
    MapData();
    ~MapData();
    MapData(const MapData&) = delete;
    MapData& operator=(const MapData&) = delete;

    Vector3 CornerOf(const MapFace& face, int32_t corner) const;
    Vector3 NormalOf(const MapFace& face) const { return planes[face.planeIndex].normal * (face.side ? -1.0f : 1.0f); }

    bool isLoaded = false; // set by the loader when all of the file stands
    int32_t mapIndex = 0;  // place of the map in its group
    uint32_t checksum = 0; // of the whole file

    std::vector<std::byte> entityText;
    std::vector<MapPlane> planes;
    std::vector<MapTextureInfo> textureInfos;
    std::vector<MapLeaf> leaves;
    std::vector<MapNode> nodes;
    std::vector<MapBrush> brushes;
    std::vector<int32_t> leafBrushes;
    std::vector<MapBrushSide> brushSides;
    int32_t planeCount = 0;
    int32_t textureInfoCount = 0;
    int32_t leafCount = 0;
    int32_t nodeCount = 0;
    int32_t brushCount = 0;
    int32_t leafBrushCount = 0;
    int32_t brushSideCount = 0;

    std::vector<MapNodeView> nodeViews;
    std::vector<MapLeafView> leafViews;
    std::vector<Vector3> vertices;
    std::vector<MapModel> models;
    std::vector<MapArea> areas;
    std::vector<MapAreaPortal> areaPortals;
    std::vector<MapEdge> edges;
    std::vector<int32_t> surfaceEdges;
    std::vector<MapFace> faces;
    std::vector<int32_t> leafFaces;

    std::vector<ClusterRowOffsets> clusters;
    std::vector<std::byte> visibilityRows;

    static constexpr float SteepestLitFloor = 0.5f; // by how much its normal rises
    std::vector<std::byte> lightSamples;            // of floors alone while the game runs
    Vector2Int atlasSize;                           // of the light image, in texels

    // Built by the collision world.
    std::shared_ptr<SectorTree> sectors; // its entities, by where they are
    std::unique_ptr<BrushGrid> brushGrid;
    std::bitset<1024> openPortals;

    // Filled by the world renderer.
    std::vector<std::shared_ptr<SurfaceBatchMesh>> surfaceBatches;
    std::vector<std::shared_ptr<SurfaceBatchMesh>> cutoutBatches;
};
