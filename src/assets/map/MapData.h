#pragma once

#include "assets/map/MapRecords.h"

#include <bitset>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <vector>

class BrushGrid;
class Entity;
struct SurfaceBatchMesh;

// Entities in the order of linking. One that leaves makes a gap, so that leaving costs the same in a long list. They
// know the list they are in, so each may go before the other.
class SectorList {
public:
    SectorList() = default;
    SectorList(SectorList&&) = default; // while it is empty
    ~SectorList() { Clear(); }

    void Add(Entity& entity);
    void Remove(Entity& entity);
    void Clear();

    // With its box in the world, so that a search needn't fetch the records of all entities it passes.
    struct Entry {
        Entity* entity; // none: a gap
        Vector3 mins, maxs;
    };
    const std::vector<Entry>& Entries() const { return entries; }

private:
    void CloseGaps();

    std::vector<Entry> entries;
    size_t gapCount = 0;
};

// One sector of a level and the entities that lie in it but in none of its children.
struct SectorNode {
    int32_t axis = -1; // 0: split in x, 1: in y, -1: not split
    float splitDistance = 0;
    int32_t upperChild = -1;
    int32_t lowerChild = -1;
    SectorList triggers;
    SectorList solids;
};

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
    std::vector<SectorNode> sectors;
    std::unique_ptr<BrushGrid> brushGrid;
    std::bitset<1024> openPortals;

    // Filled by the world renderer.
    std::vector<std::shared_ptr<SurfaceBatchMesh>> surfaceBatches;
    std::vector<std::shared_ptr<SurfaceBatchMesh>> cutoutBatches;
};
