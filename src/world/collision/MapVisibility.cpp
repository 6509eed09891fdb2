/*
 * Tells whether one place can be seen or heard from another. A question finds the leaves of both
 * places, unpacks the row of the first one's cluster, tests the other's cluster in it and then
 * compares the flood numbers of their areas. One row of each kind is kept, so repeated questions
 * from the same cluster unpack it once. Flood numbers change only in FloodAllAreas, which
 * SetPortalOpen runs but AttachMap doesn't.
 */
#include "world/collision/MapVisibility.h"

#include "assets/map/MapData.h"
#include "foundation/Log.h"
#include "world/collision/CollisionWorld.h"

#include <algorithm>
#include <span>

void VisibilityRows::SetMap(const MapData* attached) {
    // Cluster numbers mean something else in another map, so the held rows go with the old one.
    if (map != attached) Reset();
    map = attached;
}

void VisibilityRows::Reset() {
    visible.cluster = -1;
    hearable.cluster = -1;
}

void VisibilityRows::DecodeVisibleRow(int32_t cluster) {
    Decode(visible, cluster, &ClusterRowOffsets::visible);
}

void VisibilityRows::DecodeHearableRow(int32_t cluster) {
    Decode(hearable, cluster, &ClusterRowOffsets::hearable);
}

void VisibilityRows::Decode(Row& row, int32_t cluster, int32_t ClusterRowOffsets::*offset) {
    if (cluster == row.cluster) return;
    // Unpack may fail halfway, with part of the bits overwritten, so the row then counts as not
    // held and Test lets every cluster pass. A negative cluster ends the same way.
    bool held = cluster >= 0 && map && static_cast<size_t>(cluster) < map->clusters.size() &&
                Unpack(map->clusters[cluster].*offset, row.bits);
    row.cluster = held ? cluster : -1;
}

// A byte that isn't zero stands for itself, a zero byte and a count for that many zero bytes. False for a row that
// leaves the map's row bytes or its own length.
bool VisibilityRows::Unpack(int32_t offset, std::array<uint8_t, 8192>& bits) const {
    std::span<const std::byte> packed = map->visibilityRows;
    // One bit for each cluster, rounded up to whole bytes: 20 clusters take 3 bytes, and the
    // packed bytes 5, 0, 2 fill them with 5, 0, 0.
    size_t length = (map->clusters.size() + 7) / 8;
    if (offset < 0 || length > bits.size()) return false;
    size_t read = offset;
    for (size_t written = 0; written < length;) {
        if (read >= packed.size()) return false;
        auto value = static_cast<uint8_t>(packed[read++]);
        if (value != 0) {
            bits[written++] = value;
            continue;
        }
        if (read >= packed.size()) return false;
        auto run = static_cast<size_t>(packed[read++]);
        if (written + run > length) return false;
        std::fill_n(bits.begin() + written, run, uint8_t{0});
        written += run;
    }
    return true;
}

bool VisibilityRows::Test(const Row& row, int32_t cluster) {
    if (row.cluster < 0) return true;
    if (cluster < 0 || static_cast<size_t>(cluster) >= row.bits.size() * 8) return false;
    return (row.bits[cluster / 8] >> (cluster % 8) & 1) != 0;
}

MapVisibility::MapVisibility(const CollisionWorld& owner) : owner(owner) {}

void MapVisibility::AttachMap(MapData* attached) {
    map = attached;
    rows.SetMap(attached);
}

void MapVisibility::ResetRows() {
    rows.Reset();
}

bool MapVisibility::IsInVisibleSet(Vector3 from, Vector3 to) {
    if (!map || map->nodeCount == 0) return false;
    const MapLeaf& fromLeaf = map->leaves[owner.LeafAtPoint(from)];
    const MapLeaf& toLeaf = map->leaves[owner.LeafAtPoint(to)];
    // If the first place has a negative cluster, no row is held and the areas alone decide.
    rows.DecodeVisibleRow(fromLeaf.cluster);
    return rows.TestVisibleCluster(toLeaf.cluster) && AreasConnected(fromLeaf.area, toLeaf.area);
}

bool MapVisibility::IsInHearableSet(Vector3 from, Vector3 to) {
    if (!map || map->nodeCount == 0) return false;
    const MapLeaf& fromLeaf = map->leaves[owner.LeafAtPoint(from)];
    const MapLeaf& toLeaf = map->leaves[owner.LeafAtPoint(to)];
    rows.DecodeHearableRow(fromLeaf.cluster);
    return rows.TestHearableCluster(toLeaf.cluster) && AreasConnected(fromLeaf.area, toLeaf.area);
}

bool MapVisibility::IsInside(Vector3 place) const {
    return map && map->nodeCount != 0 && map->leaves[owner.LeafAtPoint(place)].cluster >= 0;
}

// Needs an attached map and two area numbers within its range; callers see to both.
bool MapVisibility::AreasConnected(int32_t a, int32_t b) const {
    return map->areas[a].floodNumber == map->areas[b].floodNumber;
}

void MapVisibility::FloodAllAreas() {
    if (!map) return;
    // Areas marked by an older pass count as not reached, so nothing has to be cleared first. With
    // three areas and only the portal from 1 to 2 open, areas 1 and 2 get number 1 and area 3 gets
    // number 2.
    ++floodPass;
    int32_t number = 0;
    // Area 0 holds what is solid.
    for (size_t area = 1; area < map->areas.size(); ++area) {
        if (map->areas[area].floodValidity != floodPass) FloodArea(static_cast<int32_t>(area), ++number);
    }
}

void MapVisibility::FloodArea(int32_t start, int32_t number) {
    floodList.assign(1, start);
    while (!floodList.empty()) {
        MapArea& area = map->areas[floodList.back()];
        floodList.pop_back();
        // Portals may lead back to an area or reach it twice; this is what ends such circles.
        if (area.floodValidity == floodPass && area.floodNumber == number) continue;
        area.floodNumber = number;
        area.floodValidity = floodPass;
        for (int32_t i = 0; i < area.portalCount; ++i) {
            const MapAreaPortal& portal = map->areaPortals[area.firstPortal + i];
            if (map->openPortals[portal.portalNumber]) floodList.push_back(portal.otherArea);
        }
    }
}

void MapVisibility::SetPortalOpen(int32_t portalNumber, bool open) {
    if (!map) return;
    if (portalNumber < 0 || static_cast<size_t>(portalNumber) >= map->openPortals.size()) {
        LogWarning("there is no area portal {}", portalNumber);
        return;
    }
    map->openPortals[portalNumber] = open;
    // Closing a portal may split a group of areas, so all numbers are given anew.
    FloodAllAreas();
}
