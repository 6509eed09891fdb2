#pragma once

#include "foundation/Vector.h"
#include "world/collision/MapVisibility.h"

#include <cstdint>
#include <optional>
#include <vector>

class MapData;
class ViewFrustum;
struct MapBrush;
struct MapFace;

// What can be seen of the map from one place: all that lies in the visible set of that place and behind no closed door.
// From outside the map one sees all of it.
class VisibleSet {
public:
    void LookFrom(MapData& newMap, Vector3 place);
    // Before another map.
    void Forget() {
        rows.SetMap(nullptr);
        seenFrom.reset();
    }

    bool ContainsLeaf(int32_t leaf) const;
    // Not one that a single wall hides, either.
    bool ContainsBox(Vector3 mins, Vector3 maxs) const;
    // Those inside the frustum, the farthest first, as what is translucent must be drawn. Valid until the next call.
    const std::vector<MapFace*>& FindFaces(const ViewFrustum& frustum);

private:
    struct Box {
        Vector3 mins, maxs;
    };

    bool MeetsBox(int32_t node, Vector3 mins, Vector3 maxs) const;
    bool HasWallBefore(int32_t node, Vector3 from, Vector3 to, const Box& box) const;
    bool Hides(const MapBrush& brush, const Box& box) const;
    bool StandsBefore(const MapBrush& brush, Vector3 place) const;
    bool FindSeenNodes(int32_t node);
    void MarkVisibleNodes(int32_t node, const ViewFrustum& frustum);
    void MarkVisibleFaces(int32_t leaf, const ViewFrustum& frustum);

    MapData* map = nullptr;
    Vector3 eye;
    int32_t cluster = 0, area = 0;
    VisibilityRows rows;             // of that cluster
    std::vector<bool> seenNodes;     // those with faces below them that the cluster sees, whatever doors hide
    std::optional<int32_t> seenFrom; // the cluster that they were found for
    std::vector<MapFace*> faces;
    std::vector<bool> areFound; // by the number of a face, which several leaves may share
};
