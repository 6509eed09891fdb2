/*
 * Traces a moving box through a map by testing its brushes one by one, as a simple measure for a
 * faster trace. The constructor puts an axis-aligned box around each brush, by which `Trace`
 * passes over those that are out of reach. For the others `Clip` finds the part of the path inside
 * the brush, and the earliest entry wins. `GoesDeep` is asked only when grazes are to be ignored.
 */
#include "support/PlainTrace.h"

#include "assets/map/MapData.h"

#include <algorithm>
#include <limits>

namespace {

constexpr float Epsilon = 0.03125f;

struct Passage {
    // Both are fractions of the path. The lowest float lets the first plane that he enters through
    // replace it, even at a negative fraction.
    float enter = std::numeric_limits<float>::lowest();
    float leave = 1;
    const MapPlane* plane = nullptr;
    bool startsOutside = false;
    bool endsOutside = false;
};

// Distance between a plane and the box corner that comes first to it.
float DistanceTo(const MapPlane& plane, Vector3 point, Vector3 mins, Vector3 maxs) {
    Vector3 corner;
    // The box is treated as a point and the plane moved out to make up for it. With a normal of
    // +x, a distance of 100 and mins.x of -15, the plane moves to 115, and a point at 120 is 5
    // away.
    for (int axis = 0; axis < 3; ++axis)
        corner[axis] = plane.normal[axis] < 0 ? maxs[axis] : mins[axis];
    return Dot(point, plane.normal) - (plane.distance - Dot(corner, plane.normal));
}

bool GoesDeep(const MapData& map, const MapBrush& brush, Vector3 start, Vector3 end, Vector3 mins, Vector3 maxs) {
    float enter = 0;
    float leave = 1;
    for (int32_t i = 0; i < brush.sideCount; ++i) {
        const MapPlane& plane = map.planes[map.brushSides[brush.firstSide + i].planeIndex];
        // Adding 1/32 moves the sides inwards. A box that slides along 0.02 below the surface
        // comes out at 0.01125, still in front, and is no hit.
        float from = DistanceTo(plane, start, mins, maxs) + Epsilon;
        float to = DistanceTo(plane, end, mins, maxs) + Epsilon;
        if (from > 0 && to > 0) return false;
        if (from > 0) enter = std::max(enter, from / (from - to));
        if (to > 0) leave = std::min(leave, from / (from - to));
    }
    return enter < leave;
}

Passage Clip(const MapData& map, const MapBrush& brush, Vector3 start, Vector3 end, Vector3 mins, Vector3 maxs) {
    Passage passage;
    for (int32_t i = 0; i < brush.sideCount; ++i) {
        const MapPlane& plane = map.planes[map.brushSides[brush.firstSide + i].planeIndex];
        float from = DistanceTo(plane, start, mins, maxs);
        float to = DistanceTo(plane, end, mins, maxs);
        if (from > 0) passage.startsOutside = true;
        if (to > 0) passage.endsOutside = true;
        // He starts in front of this side and doesn't come closer, so he can't hit the brush. An
        // entry behind the exit makes `Trace` pass over it.
        if (from > 0 && to >= from) return {.enter = 1, .leave = -1, .startsOutside = true, .endsOutside = true};
        if (from <= 0 && to <= 0) continue;
        if (from > to && (from - Epsilon) / (from - to) > passage.enter) {
            // Stops 1/32 before the surface: from 10 in front to 10 behind it gives 9.96875 / 20,
            // just under one half.
            passage.enter = (from - Epsilon) / (from - to);
            passage.plane = &plane;
        } else if (from <= to) {
            passage.leave = std::min(passage.leave, (from + Epsilon) / (from - to));
        }
    }
    return passage;
}

bool Overlap(Vector3 mins, Vector3 maxs, Vector3 otherMins, Vector3 otherMaxs) {
    return mins.x <= otherMaxs.x && mins.y <= otherMaxs.y && mins.z <= otherMaxs.z && otherMins.x <= maxs.x &&
           otherMins.y <= maxs.y && otherMins.z <= maxs.z;
}

} // namespace

// The map is referred to and not copied, so it has to outlive the tracer. Without a side along an
// axis the box stays endless there, which costs time but misses nothing.
PlainTracer::PlainTracer(const MapData& map) : map(map) {
    constexpr float endless = std::numeric_limits<float>::infinity();
    for (int32_t i = 0; i < map.brushCount; ++i) {
        const MapBrush& brush = map.brushes[i];
        BoxedBrush boxed{{-endless, -endless, -endless}, {endless, endless, endless}, &brush};
        for (int32_t side = 0; side < brush.sideCount; ++side) {
            const MapPlane& plane = map.planes[map.brushSides[brush.firstSide + side].planeIndex];
            for (int axis = 0; axis < 3; ++axis) {
                if (plane.normal[axis] == 1) boxed.maxs[axis] = plane.distance;
                if (plane.normal[axis] == -1) boxed.mins[axis] = -plane.distance;
            }
        }
        brushes.push_back(boxed);
    }
}

TraceResult PlainTracer::Trace(Vector3 start, Vector3 end, Vector3 mins, Vector3 maxs, int32_t contentMask,
                               Graze graze) const {
    TraceResult result;
    result.fraction = 1;
    bool stands = Identical(start, end);
    Vector3 sweptMins, sweptMaxs;
    for (int axis = 0; axis < 3; ++axis) {
        // The extra unit covers the 1/32 by which a brush can stop the box before it touches.
        sweptMins[axis] = std::min(start[axis], end[axis]) + mins[axis] - 1;
        sweptMaxs[axis] = std::max(start[axis], end[axis]) + maxs[axis] + 1;
    }
    for (const BoxedBrush& boxed : brushes) {
        if (!Overlap(boxed.mins, boxed.maxs, sweptMins, sweptMaxs)) continue;
        const MapBrush& brush = *boxed.brush;
        if (!(brush.contents & contentMask)) continue;
        Passage passage = Clip(map, brush, start, end, mins, maxs);
        if (!passage.startsOutside) {
            result.startSolid = true;
            result.allSolid |= !passage.endsOutside;
            // Whoever moves may get out of a brush that he starts in, so it doesn't stop him and
            // others still can. Whoever stands is stuck, and no other brush changes that.
            if (!stands) continue;
            result.fraction = 0;
            result.contents = brush.contents;
            break;
        }
        if (graze == Graze::Ignored && !GoesDeep(map, brush, start, end, mins, maxs)) continue;
        if (passage.enter < passage.leave && passage.enter < result.fraction) {
            // A start closer than 1/32 gives a negative entry, which becomes 0. The plane is set
            // here, since a box that starts outside and isn't turned away has entered through one.
            result.fraction = std::max(passage.enter, 0.0f);
            result.plane = *passage.plane;
            result.contents = brush.contents;
        }
    }
    result.endPosition = result.fraction == 1 || stands ? end : start + result.fraction * (end - start);
    return result;
}
