#pragma once

#include "assets/map/MapRecords.h"
#include "foundation/Vector.h"

#include <cstdint>

// What the traces through the tree and those past the brushes nearby share. Callers compare results exactly, so the
// order of every sum and product is part of what they do.

// What stays the same during one sweep.
struct TraceSweep {
    Vector3 moveStart, moveEnd;
    Vector3 boxMins, boxMaxs; // relative to the moving point
    Vector3 extents;          // on each axis how far the box reaches from that point
    int32_t contentMask = 0;
    bool isPoint = false;
};

inline constexpr float ClipEpsilon = 0.03125f; // moves end this far in front of what they hit

inline Vector3 Between(Vector3 start, Vector3 end, float fraction) {
    return {start.x + fraction * (end.x - start.x), start.y + fraction * (end.y - start.y),
            start.z + fraction * (end.z - start.z)};
}

// The corner of a box that lies farthest against a normal.
inline Vector3 NearCorner(Vector3 mins, Vector3 maxs, Vector3 normal) {
    return {normal.x < 0 ? maxs.x : mins.x, normal.y < 0 ? maxs.y : mins.y, normal.z < 0 ? maxs.z : mins.z};
}
