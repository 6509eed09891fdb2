/*
 * Answers what an eye sees by walking the map's tree of planes. LookFrom must come first: it sets
 * the map, the eye, its area and the row of clusters seen from its own. ContainsLeaf joins row and
 * areas, and the rest builds on it: ContainsBox finds a leaf that the box touches, then looks for
 * a single wall before it, while FindFaces collects the faces inside a frustum. A negative child
 * of a node is a leaf: -1 is leaf 0, -3 is leaf 2.
 */
#include "render/world/VisibleSet.h"

#include "assets/map/MapData.h"
#include "assets/map/MapFormat.h"
#include "render/views/ViewFrustum.h"
#include "world/collision/CollisionWorld.h"
#include "world/collision/MapVisibility.h"

#include <algorithm>
#include <cmath>

void VisibleSet::LookFrom(MapData& newMap, Vector3 place) {
    map = &newMap;
    eye = place;
    const int32_t leaf = Collision().LeafAtPoint(eye);
    cluster = leaf < 0 ? -1 : map->leaves[leaf].cluster;
    rows.SetMap(map);
    rows.DecodeVisibleRow(cluster);
    area = leaf < 0 ? 0 : map->leaves[leaf].area;
}

bool VisibleSet::FindSeenNodes(int32_t node) {
    if (node < 0) {
        const int32_t leaf = -1 - node;
        // Areas are left out, since a door may open while the cluster stays the same.
        // MarkVisibleFaces asks for them through ContainsLeaf.
        return map->leafViews[leaf].leafFaceCount > 0 && rows.TestVisibleCluster(map->leaves[leaf].cluster);
    }
    const auto [front, back] = map->nodes[node].children;
    // Both are asked before the or, which would skip the back child once the front is seen and
    // leave old marks below it.
    const bool isFrontSeen = FindSeenNodes(front), isBackSeen = FindSeenNodes(back);
    return seenNodes[node] = isFrontSeen || isBackSeen;
}

bool VisibleSet::ContainsLeaf(int32_t leaf) const {
    if (!rows.HasVisibleRow()) return true;
    return rows.TestVisibleCluster(map->leaves[leaf].cluster) &&
           Collision().Visibility().AreasConnected(area, map->leaves[leaf].area);
}

bool VisibleSet::ContainsBox(Vector3 mins, Vector3 maxs) const {
    constexpr Vector3 margin{2, 2, 2};   // a closed door fills its doorway and is seen from both sides
    constexpr Vector3 shadow{10, 10, 2}; // what lies on the ground around somebody's feet is seen with him
    const int32_t root = map->models.front().headNode;
    if (!MeetsBox(root, mins - margin, maxs + margin)) return false;
    const bool isOutside = !rows.HasVisibleRow();
    // A brush that hides the whole box also crosses the way to its middle, so the leaves along
    // that one line are enough to search.
    return isOutside || !HasWallBefore(root, eye, (mins + maxs) * 0.5f, {mins - shadow, maxs + shadow});
}

bool VisibleSet::MeetsBox(int32_t node, Vector3 mins, Vector3 maxs) const {
    if (node < 0) return ContainsLeaf(-1 - node);
    const MapNode& split = map->nodes[node];
    const Vector3& normal = split.plane->normal;
    const Vector3 half = (maxs - mins) * 0.5f;
    const float distance = Dot(normal, mins + half) - split.plane->distance;
    // How far the box reaches from its middle along the normal. With halves of (16, 16, 32) and an
    // upright normal that is 32: at a distance of 20 both sides may be searched, at 40 just the
    // front.
    const float reach = half.x * std::abs(normal.x) + half.y * std::abs(normal.y) + half.z * std::abs(normal.z);
    return (distance > -reach && MeetsBox(split.children[0], mins, maxs)) ||
           (distance < reach && MeetsBox(split.children[1], mins, maxs));
}

// Between two points on the way from the eye to the middle of the box.
bool VisibleSet::HasWallBefore(int32_t node, Vector3 from, Vector3 to, const Box& box) const {
    if (node < 0) {
        const MapLeaf& leaf = map->leaves[-1 - node];
        const auto first = map->leafBrushes.begin() + leaf.firstLeafBrush;
        return std::any_of(first, first + leaf.leafBrushCount,
                           [&](int32_t brush) { return Hides(map->brushes[brush], box); });
    }
    const MapNode& split = map->nodes[node];
    const float start = Dot(split.plane->normal, from) - split.plane->distance,
                end = Dot(split.plane->normal, to) - split.plane->distance;
    const int32_t near = split.children[start < 0], far = split.children[end < 0];
    if (near == far) return HasWallBefore(near, from, to, box);
    // The signs differ here, so this never divides by zero. From 30 before the plane to 10 behind
    // it, the line is cut at 30 / 40 of its length.
    const Vector3 middle = from + (to - from) * (start / (start - end));
    return HasWallBefore(near, from, middle, box) || HasWallBefore(far, middle, to, box);
}

// Convex as a brush is, it hides all of a box when it stands before each corner.
bool VisibleSet::Hides(const MapBrush& brush, const Box& box) const {
    if (!(brush.contents & ContentFlag::Solid)) return false;
    for (int corner = 0; corner < 8; ++corner) {
        const Vector3 place{corner & 1 ? box.mins.x : box.maxs.x, corner & 2 ? box.mins.y : box.maxs.y,
                            corner & 4 ? box.mins.z : box.maxs.z};
        // One brush must cover all corners. Two that hide half of the box each don't count, and
        // the box is then taken as seen.
        if (!StandsBefore(brush, place)) return false;
    }
    const auto first = map->brushSides.begin() + brush.firstSide;
    return std::none_of(first, first + brush.sideCount, [this](const MapBrushSide& side) {
        constexpr int32_t seenThrough = SurfaceFlag::Translucent | SurfaceFlag::Cutout;
        return side.textureInfo >= 0 && map->textureInfos[side.textureInfo].flags & seenThrough;
    });
}

bool VisibleSet::StandsBefore(const MapBrush& brush, Vector3 place) const {
    // These bound the part of the way from eye to place that lies inside the brush. A side passed
    // from 10 before to 30 behind raises enter to 0.25; one passed from 30 behind to 10 before
    // lowers leave to 0.75. What remains between them is inside.
    float enter = 0, leave = 1;
    for (int32_t i = 0; i < brush.sideCount; ++i) {
        const MapPlane& plane = map->planes[map->brushSides[brush.firstSide + i].planeIndex];
        const float start = Dot(plane.normal, eye) - plane.distance, end = Dot(plane.normal, place) - plane.distance;
        if (start >= 0 && end >= 0) return false;
        if (start > 0) enter = std::max(enter, start / (start - end));
        if (end > 0) leave = std::min(leave, start / (start - end));
    }
    return enter < leave;
}

const std::vector<MapFace*>& VisibleSet::FindFaces(const ViewFrustum& frustum) {
    const int32_t root = map->models.front().headNode;
    // The marks hold as long as the cluster does. Another map uses the same numbers again, so
    // Forget must empty seenFrom before it.
    if (seenFrom != cluster) {
        seenFrom = cluster;
        seenNodes.resize(map->nodes.size());
        FindSeenNodes(root);
    }
    faces.clear();
    areFound.assign(map->faces.size(), false);
    MarkVisibleNodes(root, frustum);
    return faces;
}

void VisibleSet::MarkVisibleNodes(int32_t node, const ViewFrustum& frustum) {
    if (node < 0) return MarkVisibleFaces(-1 - node, frustum);
    if (!seenNodes[node] || !frustum.BoxInFrustum(map->nodeViews[node].mins, map->nodeViews[node].maxs)) return;
    const MapNode& split = map->nodes[node];
    const bool inFront = Dot(split.plane->normal, eye) - split.plane->distance >= 0;
    // The half without the eye goes first, which puts the farthest faces at the front of the list.
    MarkVisibleNodes(split.children[inFront ? 1 : 0], frustum);
    MarkVisibleNodes(split.children[inFront ? 0 : 1], frustum);
}

void VisibleSet::MarkVisibleFaces(int32_t leaf, const ViewFrustum& frustum) {
    const MapLeafView& view = map->leafViews[leaf];
    if (view.leafFaceCount == 0 || !ContainsLeaf(leaf) || !frustum.BoxInFrustum(view.mins, view.maxs)) return;
    for (int32_t i = 0; i < view.leafFaceCount; ++i) {
        const int32_t face = map->leafFaces[view.firstLeafFace + i];
        // A face in several leaves keeps the place where it was met first.
        if (!areFound[face]) faces.push_back(&map->faces[face]);
        areFound[face] = true;
    }
}
