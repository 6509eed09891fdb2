/*
 * Sweeps a box or a point down the tree, splitting the move at the planes it crosses, and clips it
 * against the brushes of the leaves it reaches; the earliest hit stays in the result. A move that
 * goes nowhere is tested for brushes that hold the box instead. Each trace takes a new stamp and
 * leaves it on the brushes it meets, so a brush that lies in several leaves is tested once, and
 * two traces through one map must not overlap in time. The same tree tells the contents at a
 * point, and a spare box behind the map's own nodes lets entities without brushes be traced alike.
 */
#include "assets/map/MapData.h"
#include "world/collision/CollisionWorld.h"
#include "world/collision/TraceSweep.h"

#include <limits>

// Sweeps through the map's tree of planes.

namespace {

float DistanceTo(const MapPlane& plane, Vector3 point) {
    return Dot(plane.normal, point) - plane.distance;
}

// The corner of a box that lies farthest along a normal.
Vector3 FarCorner(Vector3 mins, Vector3 maxs, Vector3 normal) {
    return {normal.x < 0 ? mins.x : maxs.x, normal.y < 0 ? mins.y : maxs.y, normal.z < 0 ? mins.z : maxs.z};
}

float Extent(float min, float max) {
    // The longer reach counts for both directions: -16 to 24 gives 24. This may lead a sweep into
    // more leaves than needed, but ClipToBrush uses the true corners.
    return -min > max ? -min : max;
}

enum class PlaneSide { Front = 1, Back = 2, Both = 3 };

PlaneSide BoxPlaneSide(Vector3 boxMin, Vector3 boxMax, const MapPlane& plane) {
    bool front = DistanceTo(plane, FarCorner(boxMin, boxMax, plane.normal)) >= 0;
    bool back = DistanceTo(plane, NearCorner(boxMin, boxMax, plane.normal)) < 0;
    // A box that only touches the plane from the front is in front, since its near corner isn't
    // below 0. One that touches it from behind counts as both.
    return front == back ? PlaneSide::Both : front ? PlaneSide::Front : PlaneSide::Back;
}

} // namespace

TraceResult CollisionWorld::TraceThroughTree(Vector3 start, Vector3 mins, Vector3 maxs, Vector3 end, int32_t headNode,
                                             int32_t contentMask) {
    TraceResult result;
    // Unsigned, since it may run past the largest value in a long game.
    checkStamp = static_cast<int32_t>(static_cast<uint32_t>(checkStamp) + 1);
    result.fraction = 1;
    // Set before the first return, so that a trace that hits nothing still has a surface.
    result.surface = &defaultSurface;
    if (!map || map->nodeCount == 0) return result;

    TraceSweep sweep{start, end, mins, maxs, {}, contentMask, false};
    if (Identical(start, end)) {
        constexpr Vector3 margin{1, 1, 1};
        // The wider box only chooses the leaves, so that a brush touching the box from a
        // neighbouring leaf is found; TestInBrush measures with the true box.
        TestPosition(sweep, result, headNode, start + mins - margin, start + maxs + margin);
        result.endPosition = start;
        return result;
    }

    sweep.isPoint = Identical(mins, ZeroVector) && Identical(maxs, ZeroVector);
    if (!sweep.isPoint) sweep.extents = {Extent(mins.x, maxs.x), Extent(mins.y, maxs.y), Extent(mins.z, maxs.z)};
    TraceNodeStep(sweep, result, headNode, 0, 1, start, end);
    // A full move gets the end itself, as the sum in Between could round to something slightly
    // different.
    result.endPosition = result.fraction == 1 ? end : Between(start, end, result.fraction);
    return result;
}

// `start` to `end` is the part of the whole move between the two fractions.
void CollisionWorld::TraceNodeStep(const TraceSweep& sweep, TraceResult& result, int32_t number, float startFraction,
                                   float endFraction, Vector3 start, Vector3 end) {
    while (true) {
        // A hit before this part of the move can't be beaten by anything in it.
        if (startFraction >= result.fraction) return;
        if (number < 0) {
            // Negative numbers are leaves: -1 is leaf 0, -3 is leaf 2.
            ForEachBrush(sweep, result, -1 - number, [&](const MapBrush& brush) { ClipToBrush(sweep, result, brush); });
            return;
        }
        const MapNode& node = map->nodes[number];
        Vector3 normal = node.plane->normal;
        float startDistance = DistanceTo(*node.plane, start);
        float endDistance = DistanceTo(*node.plane, end);
        float offset = 0;
        // How far the box reaches along the normal: extents of 16, 16 and 32 give 32 for a level
        // plane and 22.4 for the normal (0.6, 0.8, 0).
        if (!sweep.isPoint)
            offset = (std::fabs(sweep.extents.x * normal.x) + std::fabs(sweep.extents.y * normal.y)) +
                     std::fabs(sweep.extents.z * normal.z);
        // A move that ends right at the plane may end right at a brush behind it, and has to stop before that. One that
        // runs along the plane meets nothing behind it.
        if (startDistance >= offset && (endDistance > offset || endDistance == startDistance)) {
            number = node.children[0];
            continue;
        }
        if (startDistance < -offset && endDistance < -offset) {
            number = node.children[1];
            continue;
        }

        // The near side takes the move up to `nearPart`, the far side from `farPart` on; they overlap a little, so that
        // a brush close to the plane is met from both.
        int side = 0;
        // These values stay when the move keeps its distance to a plane that the box straddles:
        // both sides then take all of it.
        float nearPart = 1;
        float farPart = 0;
        if (startDistance < endDistance) {
            float inverse = 1 / (startDistance - endDistance);
            // The move starts behind the plane, so the back child is the near one.
            side = 1;
            farPart = (startDistance + offset + ClipEpsilon) * inverse;
            nearPart = (startDistance - offset + ClipEpsilon) * inverse;
        } else if (startDistance > endDistance) {
            // From 40 in front to 40 behind with an offset of 16, the far side begins at about
            // 0.2996 and the near side ends at about 0.7004.
            float inverse = 1 / (startDistance - endDistance);
            farPart = (startDistance - offset - ClipEpsilon) * inverse;
            nearPart = (startDistance + offset + ClipEpsilon) * inverse;
        }
        nearPart = Clamp01(nearPart);
        // The near side goes first, so that a hit there can spare the far side. It also needs the
        // old start and fraction, which are moved on only afterwards.
        TraceNodeStep(sweep, result, node.children[side], startFraction,
                      startFraction + (endFraction - startFraction) * nearPart, start, Between(start, end, nearPart));
        farPart = Clamp01(farPart);
        startFraction = startFraction + (endFraction - startFraction) * farPart;
        start = Between(start, end, farPart);
        number = node.children[1 - side];
    }
}

// Hands every matching brush of a leaf that this trace hasn't met yet to the test, until the fraction is 0.
template <class Test>
void CollisionWorld::ForEachBrush(const TraceSweep& sweep, const TraceResult& result, int32_t leafIndex,
                                  const Test& test) {
    const MapLeaf& leaf = map->leaves[leafIndex];
    if ((leaf.contents & sweep.contentMask) == 0) return;
    for (int32_t i = 0; i < leaf.leafBrushCount; ++i) {
        MapBrush& brush = map->brushes[map->leafBrushes[leaf.firstLeafBrush + i]];
        if (brush.checkStamp == checkStamp) continue;
        // Stamped before its contents are looked at, so a brush that doesn't match is passed over
        // quickly in the next leaf too.
        brush.checkStamp = checkStamp;
        if ((brush.contents & sweep.contentMask) == 0) continue;
        test(brush);
        if (result.fraction == 0) return;
    }
}

// A brush is the space behind all its sides. The move is inside from the last side it enters to
// the first it leaves, and hits only if the entry comes before the exit.
void CollisionWorld::ClipToBrush(const TraceSweep& sweep, TraceResult& result, const MapBrush& brush) const {
    if (brush.sideCount == 0) return;
    // No lower bound: a box pressed against a face that creeps on by a hair enters at a hugely negative fraction.
    float enterFraction = std::numeric_limits<float>::lowest();
    float leaveFraction = 1;
    const MapPlane* clipPlane = nullptr;
    const MapBrushSide* leadSide = nullptr;
    bool startsOutside = false;
    bool endsOutside = false;

    for (int32_t i = 0; i < brush.sideCount; ++i) {
        const MapBrushSide& side = map->brushSides[brush.firstSide + i];
        const MapPlane& plane = map->planes[side.planeIndex];
        float distance = plane.distance;
        // Moves the face out by the box's reach, so that the box can be treated as a point. A face
        // at x = 100 looking towards -x has distance -100; a box reaching 16 ahead makes that -84,
        // and its point meets the face at x = 84.
        if (!sweep.isPoint) distance -= Dot(NearCorner(sweep.boxMins, sweep.boxMaxs, plane.normal), plane.normal);
        float startDistance = Dot(sweep.moveStart, plane.normal) - distance;
        float endDistance = Dot(sweep.moveEnd, plane.normal) - distance;
        if (endDistance > 0) endsOutside = true;
        if (startDistance > 0) startsOutside = true;
        if (startDistance > 0 && endDistance >= startDistance) return; // never comes closer to this face
        // Behind this face all the way, so it sets neither an entry nor an exit.
        if (startDistance <= 0 && endDistance <= 0) continue;
        if (startDistance > endDistance) {
            // In the same example, a move from x = 0 to 200 gives (84 - 0.03125) / 200, which
            // stops the point at x = 83.96875.
            float fraction = (startDistance - ClipEpsilon) / (startDistance - endDistance);
            if (fraction > enterFraction) {
                enterFraction = fraction;
                clipPlane = &plane;
                leadSide = &side;
            }
        } else {
            float fraction = (startDistance + ClipEpsilon) / (startDistance - endDistance);
            if (fraction < leaveFraction) leaveFraction = fraction;
        }
    }

    // Starting inside leaves the fraction as it is, so another brush may still stop the move.
    if (!startsOutside) {
        result.startSolid = true;
        if (!endsOutside) result.allSolid = true;
        return;
    }
    if (clipPlane && enterFraction < leaveFraction && enterFraction < result.fraction) {
        // The entry is negative when the move starts closer to the face than ClipEpsilon; it then
        // makes no headway, rather than going backwards.
        result.fraction = enterFraction < 0 ? 0 : enterFraction;
        result.plane = *clipPlane;
        result.surface = leadSide->textureInfo < 0 ? &defaultSurface : &map->textureInfos[leadSide->textureInfo];
        result.contents = brush.contents;
    }
}

// A move that goes nowhere: looks for a brush that holds the box, in all leaves that the widened box touches.
void CollisionWorld::TestPosition(const TraceSweep& sweep, TraceResult& result, int32_t number, Vector3 boxMin,
                                  Vector3 boxMax) {
    while (!result.allSolid) {
        if (number < 0) {
            ForEachBrush(sweep, result, -1 - number, [&](const MapBrush& brush) { TestInBrush(sweep, result, brush); });
            return;
        }
        const MapNode& node = map->nodes[number];
        PlaneSide side = BoxPlaneSide(boxMin, boxMax, *node.plane);
        if (side == PlaneSide::Both) TestPosition(sweep, result, node.children[0], boxMin, boxMax);
        // When the box straddles the plane, the call above has done the front, and the loop goes
        // on with the back.
        number = node.children[side == PlaneSide::Front ? 0 : 1];
    }
}

void CollisionWorld::TestInBrush(const TraceSweep& sweep, TraceResult& result, const MapBrush& brush) const {
    if (brush.sideCount == 0) return;
    for (int32_t i = 0; i < brush.sideCount; ++i) {
        const MapPlane& plane = map->planes[map->brushSides[brush.firstSide + i].planeIndex];
        float distance = plane.distance - Dot(NearCorner(sweep.boxMins, sweep.boxMaxs, plane.normal), plane.normal);
        // One face with the whole box in front of it is enough to be outside. A box that just
        // touches a face isn't in front of it.
        if (Dot(sweep.moveStart, plane.normal) - distance > 0) return;
    }
    result.startSolid = true;
    result.allSolid = true;
    // Ends the search through the leaf in ForEachBrush, as allSolid ends the one through the tree.
    // No plane is set, because no face was crossed.
    result.fraction = 0;
    result.contents = brush.contents;
}

int32_t CollisionWorld::ContentsFromNode(Vector3 point, int32_t headNode) const {
    if (!map || map->nodeCount == 0) return 0;
    return map->leaves[LeafAtPointFrom(headNode, point)].contents;
}

// Needs a map with nodes; ContentsFromNode checks that for itself, other callers do so beforehand.
int32_t CollisionWorld::LeafAtPoint(Vector3 point) const {
    return LeafAtPointFrom(map->models[0].headNode, point);
}

int32_t CollisionWorld::LeafAtPointFrom(int32_t number, Vector3 point) const {
    while (number >= 0) {
        const MapNode& node = map->nodes[number];
        const MapPlane& plane = *node.plane;
        // Types 0 to 2 read one coordinate in place of the whole product, which is right only if
        // the normal is 1 along that axis.
        float distance = (plane.type == 0   ? point.x
                          : plane.type == 1 ? point.y
                          : plane.type == 2 ? point.z
                                            : Dot(point, plane.normal)) -
                         plane.distance;
        // A point exactly on the plane belongs to the back.
        number = node.children[distance > 0 ? 0 : 1];
    }
    return -1 - number;
}

// There is just one such box, and each call reshapes it. The returned head node stands for these
// bounds only until the next call, so trace against it first.
int32_t CollisionWorld::BoxModelFor(Vector3 mins, Vector3 maxs) {
    MapPlane* planes = &map->planes[map->planeCount];
    for (int axis = 0; axis < 3; ++axis) {
        // Four planes for each axis, of which only the distances change here: x from -16 to 24
        // writes 24, -24, -16 and 16.
        planes[4 * axis].distance = maxs[axis];
        planes[4 * axis + 1].distance = -maxs[axis];
        planes[4 * axis + 2].distance = mins[axis];
        planes[4 * axis + 3].distance = -mins[axis];
    }
    return map->nodeCount;
}
