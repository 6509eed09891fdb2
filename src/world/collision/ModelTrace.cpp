/*
 * Shifts a move or a point into a model's own space, turns it there if the model is turned, and
 * asks the tree from the model's head node. The fraction holds in both spaces, so only the hit
 * normal and the end point are brought back to the world.
 */
#include "assets/map/MapData.h"
#include "foundation/GameMath.h"
#include "world/collision/CollisionWorld.h"

// Traces against brush models that stand somewhere else than in the map file and may be turned: the move is carried
// into the model's own space.

namespace {

Vector3 IntoModel(Vector3 offset, Vector3 angles) {
    auto [forward, right, up] = GameMath::AnglesToAxes(angles);
    // The model's y axis points against right, hence the minus here and in OutOfModel, which turns
    // the other way.
    return {Dot(offset, forward), -Dot(offset, right), Dot(offset, up)};
}

Vector3 OutOfModel(Vector3 way, Vector3 angles) {
    auto [forward, right, up] = GameMath::AnglesToAxes(angles);
    return forward * way.x - right * way.y + up * way.z;
}

} // namespace

bool CollisionWorld::IsTurned(int32_t headNode, Vector3 angles) const {
    // The head node just past the map's own is the box from BoxModelFor, which stays along the
    // axes.
    return headNode != map->nodeCount && !Identical(angles, ZeroVector);
}

TraceResult CollisionWorld::TraceInModel(Vector3 start, Vector3 mins, Vector3 maxs, Vector3 end, int32_t headNode,
                                         int32_t contentMask, Vector3 position, Vector3 angles) {
    Vector3 localStart = start - position;
    Vector3 localEnd = end - position;
    bool turned = IsTurned(headNode, angles);
    if (turned) {
        localStart = IntoModel(localStart, angles);
        localEnd = IntoModel(localEnd, angles);
    }
    TraceResult result = TraceThroughTree(localStart, mins, maxs, localEnd, headNode, contentMask);
    if (turned && result.fraction != 1) result.plane.normal = OutOfModel(result.plane.normal, angles);
    // The tree's end point lies in model space, so it is worked out anew from the world's start
    // and end.
    result.endPosition = {start.x + result.fraction * (end.x - start.x), start.y + result.fraction * (end.y - start.y),
                          start.z + result.fraction * (end.z - start.z)};
    return result;
}

int32_t CollisionWorld::ContentsInModel(Vector3 point, int32_t headNode, Vector3 position, Vector3 angles) const {
    Vector3 local = point - position;
    if (IsTurned(headNode, angles)) local = IntoModel(local, angles);
    return ContentsFromNode(local, headNode);
}
