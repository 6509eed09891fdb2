#pragma once

#include "foundation/Vector.h"

#include <array>
#include <cstdint>
#include <vector>

class CollisionWorld;
class MapData;
struct ClusterRowOffsets;

// The rows of one cluster, unpacked: which clusters it sees and which it hears.
class VisibilityRows {
public:
    void SetMap(const MapData* map);
    void Reset();
    void DecodeVisibleRow(int32_t cluster);
    void DecodeHearableRow(int32_t cluster);
    // True for every cluster while no row is held.
    bool TestVisibleCluster(int32_t cluster) const { return Test(visible, cluster); }
    bool TestHearableCluster(int32_t cluster) const { return Test(hearable, cluster); }
    bool HasVisibleRow() const { return visible.cluster != -1; }

private:
    struct Row {
        int32_t cluster = -1;
        std::array<uint8_t, 8192> bits{}; // bit c % 8 of byte c / 8: cluster c
    };

    void Decode(Row& row, int32_t cluster, int32_t ClusterRowOffsets::*offset);
    bool Unpack(int32_t offset, std::array<uint8_t, 8192>& bits) const;
    static bool Test(const Row& row, int32_t cluster);

    const MapData* map = nullptr;
    Row visible;
    Row hearable;
};

// What can be seen and heard from where: by the clusters of the current map and by its areas, which doors part and
// join.
class MapVisibility {
public:
    explicit MapVisibility(const CollisionWorld& owner);

    void AttachMap(MapData* map);
    void ResetRows();

    bool IsInVisibleSet(Vector3 from, Vector3 to);
    bool IsInHearableSet(Vector3 from, Vector3 to);

    // Neither in a wall of the map nor outside it.
    bool IsInside(Vector3 place) const;

    bool AreasConnected(int32_t a, int32_t b) const;
    void FloodAllAreas();
    void SetPortalOpen(int32_t portalNumber, bool open);

private:
    void FloodArea(int32_t start, int32_t number);

    const CollisionWorld& owner;
    MapData* map = nullptr;
    VisibilityRows rows; // of the place asked for last
    int32_t floodPass = 0;
    std::vector<int32_t> floodList;
};
