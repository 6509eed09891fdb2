#include "support/PlainTrace.h"

#include "world/map/MapData.h"

#include <algorithm>
#include <limits>

namespace {

constexpr float Epsilon = 0.03125f;

struct Overlap {
    float enter = std::numeric_limits<float>::lowest();
    float leave = 1;
    const MapPlane* plane = nullptr;
    bool startsOutside = false;
    bool endsOutside = false;
};

// Distance between a plane and the box corner that comes first to it.
float DistanceTo(const MapPlane& plane, Vector3 point, Vector3 mins, Vector3 maxs) {
    Vector3 corner;
    for (int axis = 0; axis < 3; ++axis)
        corner[axis] = plane.normal[axis] < 0 ? maxs[axis] : mins[axis];
    return Dot(point, plane.normal) - (plane.distance - Dot(corner, plane.normal));
}

bool GoesDeep(const MapData& map, const MapBrush& brush, Vector3 start, Vector3 end, Vector3 mins, Vector3 maxs) {
    float enter = 0;
    float leave = 1;
    for (int32_t i = 0; i < brush.sideCount; ++i) {
        const MapPlane& plane = map.planes[map.brushSides[brush.firstSide + i].planeIndex];
        float from = DistanceTo(plane, start, mins, maxs) + Epsilon;
        float to = DistanceTo(plane, end, mins, maxs) + Epsilon;
        if (from > 0 && to > 0) return false;
        if (from > 0) enter = std::max(enter, from / (from - to));
        if (to > 0) leave = std::min(leave, from / (from - to));
    }
    return enter < leave;
}

Overlap Clip(const MapData& map, const MapBrush& brush, Vector3 start, Vector3 end, Vector3 mins, Vector3 maxs) {
    Overlap overlap;
    for (int32_t i = 0; i < brush.sideCount; ++i) {
        const MapPlane& plane = map.planes[map.brushSides[brush.firstSide + i].planeIndex];
        float from = DistanceTo(plane, start, mins, maxs);
        float to = DistanceTo(plane, end, mins, maxs);
        if (from > 0) overlap.startsOutside = true;
        if (to > 0) overlap.endsOutside = true;
        if (from > 0 && to >= from) return {.enter = 1, .leave = -1, .startsOutside = true, .endsOutside = true};
        if (from <= 0 && to <= 0) continue;
        if (from > to && (from - Epsilon) / (from - to) > overlap.enter) {
            overlap.enter = (from - Epsilon) / (from - to);
            overlap.plane = &plane;
        } else if (from <= to) {
            overlap.leave = std::min(overlap.leave, (from + Epsilon) / (from - to));
        }
    }
    return overlap;
}

} // namespace

TraceResult PlainTrace(const MapData& map, Vector3 start, Vector3 end, Vector3 mins, Vector3 maxs, int32_t contentMask,
                       Graze graze) {
    TraceResult result;
    result.fraction = 1;
    bool stands = Identical(start, end);
    for (int32_t i = 0; i < map.brushCount; ++i) {
        const MapBrush& brush = map.brushes[i];
        if (!(brush.contents & contentMask)) continue;
        Overlap overlap = Clip(map, brush, start, end, mins, maxs);
        if (!overlap.startsOutside) {
            result.startSolid = true;
            result.allSolid |= !overlap.endsOutside;
            if (!stands) continue;
            result.fraction = 0;
            result.contents = brush.contents;
            break;
        }
        if (graze == Graze::Ignored && !GoesDeep(map, brush, start, end, mins, maxs)) continue;
        if (overlap.enter < overlap.leave && overlap.enter < result.fraction) {
            result.fraction = std::max(overlap.enter, 0.0f);
            result.plane = *overlap.plane;
            result.contents = brush.contents;
        }
    }
    result.endPosition = result.fraction == 1 || stands ? end : start + result.fraction * (end - start);
    return result;
}
