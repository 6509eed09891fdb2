#include "assets/map/BrushGrid.h"
#include "assets/map/MapData.h"
#include "world/collision/CollisionWorld.h"
#include "world/collision/TraceSweep.h"

#include <algorithm>

// Short sweeps through the world, past the few brushes near them. Whatever could come out otherwise than on the way
// down the tree, as it may pass a brush that the move only grazes, is left to the tree.

namespace {

// Tells brushes that a sweep stays clear of by one of their sides along the axes, as a comparison with all sides would:
// the way leads along that side or away from it, or it ends well in front.
class WayPast {
public:
    explicit WayPast(const TraceSweep& sweep) : boxMins(sweep.boxMins), boxMaxs(sweep.boxMaxs) {
        constexpr float wellInFront = 2 * ClipEpsilon;
        for (int axis = 0; axis < 3; ++axis) {
            const float start = sweep.moveStart[axis], end = sweep.moveEnd[axis];
            lowest[axis] = std::min(start, end);
            highest[axis] = std::max(start, end);
            gapAbove[axis] = end < start ? wellInFront : 0;
            gapBelow[axis] = end > start ? wellInFront : 0;
        }
    }

    bool IsClearOf(const BrushGrid::BoxedBrush& brush) const {
        bool isClear = false;
        for (int axis = 0; axis < 3; ++axis) {
            isClear |= lowest[axis] - (brush.maxs[axis] - boxMins[axis]) > gapAbove[axis];
            isClear |= -highest[axis] - (boxMaxs[axis] - brush.mins[axis]) > gapBelow[axis];
        }
        return isClear;
    }

private:
    Vector3 boxMins, boxMaxs, lowest, highest, gapAbove, gapBelow;
};

// Whether the tree would answer the same, whichever of the two it meets first.
bool IsSameHit(const TraceResult& a, const TraceResult& b) {
    return a.fraction == b.fraction && a.surface == b.surface && a.contents == b.contents &&
           Identical(a.plane.normal, b.plane.normal) && a.plane.distance == b.plane.distance;
}

} // namespace

TraceResult CollisionWorld::TraceThroughWorld(Vector3 start, Vector3 mins, Vector3 maxs, Vector3 end,
                                              int32_t contentMask) {
    TraceResult result;
    const TraceSweep sweep{start, end, mins, maxs, {}, contentMask, Identical(mins, maxs) && Identical(mins, {})};
    if (TracePastNearBrushes(sweep, result)) return result;
    return TraceThroughTree(start, mins, maxs, end, map->models[0].headNode, contentMask);
}

// False when only the tree knows the answer.
bool CollisionWorld::TracePastNearBrushes(const TraceSweep& sweep, TraceResult& result) const {
    constexpr float margin = 0.25f;
    constexpr float together = 1 / 1024.0f; // of the way: too close to tell which comes first
    Vector3 mins, maxs;                     // of all that the box touches on its way
    for (int axis = 0; axis < 3; ++axis) {
        mins[axis] = std::min(sweep.moveStart[axis], sweep.moveEnd[axis]) + sweep.boxMins[axis] - margin;
        maxs[axis] = std::max(sweep.moveStart[axis], sweep.moveEnd[axis]) + sweep.boxMaxs[axis] + margin;
    }
    if (!map->brushGrid) map->brushGrid = std::make_unique<BrushGrid>(*map);
    const BrushGrid& grid = *map->brushGrid;
    std::span<const uint16_t> near;
    if (!grid.FindNear(mins, maxs, near)) return false;

    const WayPast way(sweep);
    const MapBrush* stopper = nullptr;
    result.fraction = 1;
    result.surface = &defaultSurface;
    for (const uint16_t number : near) {
        const BrushGrid::BoxedBrush& boxed = grid.Brush(number);
        if ((boxed.contents & sweep.contentMask) == 0 || way.IsClearOf(boxed)) continue;
        TraceResult hit;
        hit.fraction = 1;
        const MapBrush& brush = map->brushes[boxed.brush];
        ClipToBrush(sweep, hit, brush);
        if (hit.startSolid) return false;
        if (hit.fraction == 1 || hit.fraction > result.fraction + together) continue;
        if (stopper && hit.fraction > result.fraction - together) {
            if (!IsSameHit(hit, result)) return false;
            continue;
        }
        result = hit;
        stopper = &brush;
    }
    if (stopper && !GoesInto(sweep, *stopper)) return false;
    result.endPosition = stopper ? Between(sweep.moveStart, sweep.moveEnd, result.fraction) : sweep.moveEnd;
    return true;
}

// Whether the box would get well into a brush if nothing stopped it.
bool CollisionWorld::GoesInto(const TraceSweep& sweep, const MapBrush& brush) const {
    constexpr float depth = ClipEpsilon;
    float enter = 0, leave = 1;
    for (int32_t i = 0; i < brush.sideCount; ++i) {
        const MapPlane& plane = map->planes[map->brushSides[brush.firstSide + i].planeIndex];
        const float distance =
            plane.distance - Dot(NearCorner(sweep.boxMins, sweep.boxMaxs, plane.normal), plane.normal);
        const float from = Dot(sweep.moveStart, plane.normal) - distance + depth;
        const float to = Dot(sweep.moveEnd, plane.normal) - distance + depth;
        if (from > 0 && to > 0) return false;
        if (from > 0) enter = std::max(enter, from / (from - to));
        if (to > 0) leave = std::min(leave, from / (from - to));
    }
    return enter < leave;
}
