#include "render/world/VisibleSet.h"

#include "assets/map/MapData.h"
#include "render/views/ViewFrustum.h"
#include "world/collision/CollisionWorld.h"
#include "world/collision/MapVisibility.h"

#include <cmath>

void VisibleSet::LookFrom(MapData& newMap, Vector3 place) {
    map = &newMap;
    eye = place;
    const int32_t leaf = Collision().LeafAtPoint(eye);
    cluster = leaf < 0 ? -1 : map->leaves[leaf].cluster;
    Collision().Visibility().DecodeVisibleRow(cluster);
    area = leaf < 0 ? 0 : map->leaves[leaf].area;
}

bool VisibleSet::FindSeenNodes(int32_t node) {
    if (node < 0) {
        const int32_t leaf = -1 - node;
        return map->leafViews[leaf].leafFaceCount > 0 &&
               Collision().Visibility().IsClusterVisible(map->leaves[leaf].cluster);
    }
    const auto [front, back] = map->nodes[node].children;
    const bool isFrontSeen = FindSeenNodes(front), isBackSeen = FindSeenNodes(back);
    return seenNodes[node] = isFrontSeen || isBackSeen;
}

bool VisibleSet::ContainsLeaf(int32_t leaf) const {
    const MapVisibility& visibility = Collision().Visibility();
    if (!visibility.HasVisibleRow()) return true;
    return visibility.IsClusterVisible(map->leaves[leaf].cluster) &&
           visibility.AreasConnected(area, map->leaves[leaf].area);
}

bool VisibleSet::ContainsBox(Vector3 mins, Vector3 maxs) const {
    constexpr Vector3 margin{2, 2, 2}; // a closed door fills its doorway and is seen from both sides
    return MeetsBox(map->models.front().headNode, mins - margin, maxs + margin);
}

bool VisibleSet::MeetsBox(int32_t node, Vector3 mins, Vector3 maxs) const {
    if (node < 0) return ContainsLeaf(-1 - node);
    const MapNode& split = map->nodes[node];
    const Vector3& normal = split.plane->normal;
    const Vector3 half = (maxs - mins) * 0.5f;
    const float distance = Dot(normal, mins + half) - split.plane->distance;
    const float reach = half.x * std::abs(normal.x) + half.y * std::abs(normal.y) + half.z * std::abs(normal.z);
    return (distance > -reach && MeetsBox(split.children[0], mins, maxs)) ||
           (distance < reach && MeetsBox(split.children[1], mins, maxs));
}

const std::vector<MapFace*>& VisibleSet::FindFaces(const ViewFrustum& frustum) {
    const int32_t root = map->models.front().headNode;
    if (seenFrom != cluster) {
        seenFrom = cluster;
        seenNodes.resize(map->nodes.size());
        FindSeenNodes(root);
    }
    faces.clear();
    ++frameStamp;
    MarkVisibleNodes(root, frustum);
    return faces;
}

void VisibleSet::MarkVisibleNodes(int32_t node, const ViewFrustum& frustum) {
    if (node < 0) return MarkVisibleFaces(-1 - node, frustum);
    if (!seenNodes[node] || !frustum.BoxInFrustum(map->nodeViews[node].mins, map->nodeViews[node].maxs)) return;
    const MapNode& split = map->nodes[node];
    const bool inFront = Dot(split.plane->normal, eye) - split.plane->distance >= 0;
    MarkVisibleNodes(split.children[inFront ? 1 : 0], frustum);
    MarkVisibleNodes(split.children[inFront ? 0 : 1], frustum);
}

void VisibleSet::MarkVisibleFaces(int32_t leaf, const ViewFrustum& frustum) {
    const MapLeafView& view = map->leafViews[leaf];
    if (view.leafFaceCount == 0 || !ContainsLeaf(leaf) || !frustum.BoxInFrustum(view.mins, view.maxs)) return;
    for (int32_t i = 0; i < view.leafFaceCount; ++i) {
        MapFace& face = map->faces[map->leafFaces[view.firstLeafFace + i]];
        if (face.visitStamp == frameStamp) continue;
        face.visitStamp = frameStamp;
        faces.push_back(&face);
    }
}
