/*
 * Walks the arrays that the reading steps have filled and throws DamagedFile at the first number
 * that isn't finite or points outside its array. CheckReferences runs in the table of steps after
 * all reading and before SetUpFaceExtents, which follows face, edge and texture indices without
 * looking again. Where an array has spare room for the box model, indices are held against its
 * count and not its size, so no record of the file can reach the spare elements.
 */
#include "assets/map/MapData.h"
#include "assets/map/MapFile.h"
#include "assets/map/MapReader.h"

// The one place that looks whether the records of a map fit together. Whoever uses a loaded map relies on it.

namespace {

constexpr int32_t DepthLimit = 1024; // walks through the tree go one call deeper with each node

// The text ends up in the log behind the path of the map, when the loader catches the exception.
void Require(bool holds, const char* problem) {
    if (!holds) throw DamagedFile(problem);
}

// Taking 64 bits lets callers pass any of the records' integers unchanged, negative ones included.
bool IsIndex(int64_t index, size_t count) {
    return index >= 0 && index < static_cast<int64_t>(count);
}

// The sum is taken in 64 bits, since first 2147483647 with length 1 would overflow 32. An empty
// range may start right at the end: first 10, length 0 fits a count of 10.
bool IsRange(int32_t first, int32_t length, size_t count) {
    return first >= 0 && length >= 0 && int64_t{first} + length <= static_cast<int64_t>(count);
}

bool IsFinite(Vector3 v) {
    return std::isfinite(v.x) && std::isfinite(v.y) && std::isfinite(v.z);
}

void CheckPoints(const MapData& map) {
    for (const MapPlane& plane : map.planes)
        Require(IsFinite(plane.normal) && std::isfinite(plane.distance), "a plane lies nowhere");
    for (Vector3 vertex : map.vertices)
        Require(IsFinite(vertex), "a vertex lies nowhere");
}

void CheckBrushes(const MapData& map) {
    for (int32_t i = 0; i < map.brushCount; ++i) {
        const MapBrush& brush = map.brushes[i];
        Require(IsRange(brush.firstSide, brush.sideCount, map.brushSideCount), "a brush has sides that aren't there");
    }
    for (int32_t i = 0; i < map.brushSideCount; ++i) {
        const MapBrushSide& side = map.brushSides[i];
        Require(IsIndex(side.planeIndex, map.planeCount), "a brush side has no plane");
        // Negative means no texture and passes; TextureResolver skips such sides.
        Require(side.textureInfo < map.textureInfoCount, "a brush side has a texture that isn't there");
    }
}

void CheckFaces(const MapData& map) {
    for (const MapEdge& edge : map.edges) {
        Require(IsIndex(edge.firstVertex, map.vertices.size()) && IsIndex(edge.secondVertex, map.vertices.size()),
                "an edge has no vertex");
    }
    // The sign only tells the direction, so -7 needs edge 7. Widening comes first because the
    // lowest int32 has no positive counterpart.
    for (int32_t edge : map.surfaceEdges)
        Require(IsIndex(std::abs(int64_t{edge}), map.edges.size()), "a face has an edge that isn't there");
    for (const MapFace& face : map.faces) {
        Require(IsIndex(face.planeIndex, map.planeCount), "a face has no plane");
        Require(IsIndex(face.textureInfo, map.textureInfoCount), "a face has no texture");
        // This also turns away zero and negative counts, so SamplesOf finds at least one corner to
        // measure.
        Require(face.edgeCount >= 3, "a face has fewer than three corners");
        Require(IsRange(face.firstSurfaceEdge, face.edgeCount, map.surfaceEdges.size()),
                "a face has corners that aren't there");
    }
}

void CheckLeaves(const MapData& map) {
    for (int32_t i = 0; i < map.leafCount; ++i) {
        const MapLeaf& leaf = map.leaves[i];
        // Any negative cluster means none, as ReadVisibility sets it for every leaf of a map
        // without visibility.
        Require(leaf.cluster < 0 || IsIndex(leaf.cluster, map.clusters.size()), "a leaf's cluster isn't there");
        Require(IsIndex(leaf.area, map.areas.size()), "a leaf's area isn't there");
        Require(IsRange(leaf.firstLeafBrush, leaf.leafBrushCount, map.leafBrushCount), "a leaf's brushes aren't there");
    }
    for (const MapLeafView& view : map.leafViews)
        Require(IsRange(view.firstLeafFace, view.leafFaceCount, map.leafFaces.size()), "a leaf's faces aren't there");
    for (int32_t face : map.leafFaces)
        Require(IsIndex(face, map.faces.size()), "a leaf has a face that isn't there");
    for (int32_t i = 0; i < map.leafBrushCount; ++i)
        Require(IsIndex(map.leafBrushes[i], map.brushCount), "a leaf has a brush that isn't there");
}

void CheckAreas(const MapData& map) {
    for (const MapArea& area : map.areas) {
        Require(IsRange(area.firstPortal, area.portalCount, map.areaPortals.size()),
                "an area has portals that aren't there");
    }
    for (const MapAreaPortal& portal : map.areaPortals) {
        // The size is that of the bitset, so the numbers 0 to 1023 pass in every map.
        Require(IsIndex(portal.portalNumber, map.openPortals.size()), "a portal has an impossible number");
        Require(IsIndex(portal.otherArea, map.areas.size()), "a portal leads into an area that isn't there");
    }
}

// Every node hangs below one other at most, and no tree is too deep to walk.
void CheckTrees(const MapData& map) {
    std::vector<bool> hasParent(map.nodeCount);
    for (int32_t i = 0; i < map.nodeCount; ++i) {
        for (int32_t child : map.nodes[i].children) {
            if (child < 0) {
                // Child -1 is leaf 0 and child -3 is leaf 2.
                Require(IsIndex(-1 - int64_t{child}, map.leafCount), "a node leads to a leaf that isn't there");
                continue;
            }
            Require(child < map.nodeCount, "a node leads to a node that isn't there");
            // A node named as both children of one parent fails here too. With one parent each,
            // the nodes of a ring all have theirs inside the ring, so a walk from a node without a
            // parent never enters one.
            Require(!hasParent[child], "a node hangs below two others");
            hasParent[child] = true;
        }
    }

    struct Place {
        int32_t node, depth;
    };
    std::vector<Place> open;
    for (const MapModel& model : map.models) {
        Require(IsFinite(model.mins) && IsFinite(model.maxs) && IsFinite(model.origin), "a model lies nowhere");
        // Needs the finished marks of the loop above. A negative head node, which would be a leaf,
        // fails as well; two models may share a head node.
        Require(IsIndex(model.headNode, map.nodeCount) && !hasParent[model.headNode], "a model has no tree of its own");
        Require(IsRange(model.firstFace, model.faceCount, map.faces.size()), "a model has faces that aren't there");
        open.push_back({model.headNode, 1});
    }
    // A list of open nodes takes the place of recursion, so a tree that is too deep can't exhaust
    // the stack here. Heads have depth 1: 1024 nodes below each other pass, one more throws.
    // Leaves don't count.
    while (!open.empty()) {
        auto [index, depth] = open.back();
        open.pop_back();
        Require(depth <= DepthLimit, "the tree of a model is too deep");
        for (int32_t child : map.nodes[index].children) {
            if (child >= 0) open.push_back({child, depth + 1});
        }
    }
}

} // namespace

// The file goes unused; the parameter is there to fit the table of steps.
void MapReader::CheckReferences(const MapFile&, MapData& map) {
    Require(!map.models.empty(), "the map has no world model");
    CheckPoints(map);
    CheckBrushes(map);
    CheckFaces(map);
    CheckLeaves(map);
    CheckAreas(map);
    CheckTrees(map);
}
