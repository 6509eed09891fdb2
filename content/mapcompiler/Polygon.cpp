/*
 * Cuts convex polygons by planes and measures them and their boxes. A polygon usually begins as a
 * huge square from WholePlane and is then trimmed by Split, KeepFront or KeepBack. These three
 * first ask ReachFrom whether the plane cuts at all, and share one tolerance, so that they agree
 * on which side a polygon belongs to. Corner order is kept throughout, as it tells the front from
 * the back.
 */
#include "mapcompiler/Polygon.h"

#include "foundation/GameMath.h"

#include <algorithm>

namespace {

constexpr float WholePlaneSize = 8192;

// Corners that clipping moved off a whole unit by rounding go back onto it, so that neighbours meet.
float Snapped(float x) {
    float whole = std::round(x);
    return std::fabs(x - whole) < 0.01f ? whole : x;
}

// The distances must have opposite signs, which also keeps the divisor from being 0. With 3 and -1
// the point lies 3/4 of the way along.
Vector3 Crossing(Vector3 from, Vector3 to, float fromDistance, float toDistance) {
    Vector3 point = from + (to - from) * (fromDistance / (fromDistance - toDistance));
    return {Snapped(point.x), Snapped(point.y), Snapped(point.z)};
}

} // namespace

void Bounds::Add(Vector3 point) {
    GameMath::AddPointToBounds(point, mins, maxs);
}

void Bounds::Add(const Polygon& polygon) {
    for (Vector3 corner : polygon)
        Add(corner);
}

void Bounds::Add(const Bounds& other) {
    Add(other.mins);
    Add(other.maxs);
}

bool Bounds::Touches(const Bounds& other, float margin) const {
    for (int axis = 0; axis < 3; ++axis) {
        if (mins[axis] > other.maxs[axis] + margin || maxs[axis] < other.mins[axis] - margin) return false;
    }
    return true;
}

// On each axis at most one of the two differences is above 0, and inside the box neither is, so a
// point within gives 0.
float Bounds::DistanceTo(Vector3 point) const {
    Vector3 way;
    for (int axis = 0; axis < 3; ++axis)
        way[axis] = std::max({mins[axis] - point[axis], 0.0f, point[axis] - maxs[axis]});
    return Length(way);
}

// The signs of the normal pick the two corners that matter, so the other six needn't be measured.
// A box from z 0 to 64 against an upward plane at 100 gives -100 and -36. Unlike the reach of a
// polygon, this one need not contain 0.
Reach Bounds::ReachFrom(const SourcePlane& plane) const {
    Vector3 nearest, farthest;
    for (int axis = 0; axis < 3; ++axis) {
        bool negative = plane.normal[axis] < 0;
        nearest[axis] = negative ? maxs[axis] : mins[axis];
        farthest[axis] = negative ? mins[axis] : maxs[axis];
    }
    return {plane.DistanceTo(nearest), plane.DistanceTo(farthest)};
}

Polygon WholePlane(const SourcePlane& plane) {
    Vector3 n = plane.normal;
    // The helper direction must not run along the normal, or nothing would be left of it to
    // normalize. Steep normals therefore take y in place of z.
    Vector3 up = Normalized(ProjectOnPlane(std::fabs(n.z) > 0.7f ? Vector3{0, 1, 0} : Vector3{0, 0, 1}, n));
    Vector3 right = Cross(up, n) * WholePlaneSize;
    up *= WholePlaneSize;
    Vector3 centre = n * plane.distance;
    return {centre - right + up, centre + right + up, centre + right - up, centre - right - up};
}

Reach ReachFrom(const SourcePlane& plane, const Polygon& polygon) {
    // Both ends start at 0 and only move outward: a polygon 10 to 20 before the plane gives 0 to
    // 20. Callers can thus tell that nothing lies behind, but not how far off the polygon is.
    Reach reach;
    for (Vector3 corner : polygon) {
        const float distance = plane.DistanceTo(corner);
        reach.nearest = std::min(reach.nearest, distance);
        reach.farthest = std::max(reach.farthest, distance);
    }
    return reach;
}

SplitPolygon Split(const Polygon& polygon, const SourcePlane& plane) {
    const Reach reach = ReachFrom(plane, polygon);
    if (reach.nearest >= -PlaneTolerance) return {polygon, {}};
    if (reach.farthest <= PlaneTolerance) return {{}, polygon};

    std::vector<float> distances;
    for (Vector3 corner : polygon)
        distances.push_back(plane.DistanceTo(corner));
    SplitPolygon parts;
    for (size_t i = 0; i < polygon.size(); ++i) {
        size_t next = (i + 1) % polygon.size();
        // A corner within the tolerance goes to both parts and serves as the cut itself. That is
        // why an edge counts as crossing only if both its ends are clearly off the plane;
        // otherwise a second corner would appear right beside the first.
        if (distances[i] >= -PlaneTolerance) parts.front.push_back(polygon[i]);
        if (distances[i] <= PlaneTolerance) parts.back.push_back(polygon[i]);
        bool crosses = std::fabs(distances[i]) > PlaneTolerance && std::fabs(distances[next]) > PlaneTolerance &&
                       (distances[i] > 0) != (distances[next] > 0);
        if (!crosses) continue;
        Vector3 point = Crossing(polygon[i], polygon[next], distances[i], distances[next]);
        parts.front.push_back(point);
        parts.back.push_back(point);
    }
    return parts;
}

void KeepFront(Polygon& polygon, const SourcePlane& plane) {
    const Reach reach = ReachFrom(plane, polygon);
    // The order of the tests matters: a polygon on the plane passes both, and must stay here but
    // vanish in KeepBack, just as Split puts it in front.
    if (reach.nearest >= -PlaneTolerance) return;
    if (reach.farthest <= PlaneTolerance) polygon.clear();
    else polygon = Split(polygon, plane).front;
}

void KeepBack(Polygon& polygon, const SourcePlane& plane) {
    const Reach reach = ReachFrom(plane, polygon);
    if (reach.nearest >= -PlaneTolerance) polygon.clear();
    else if (reach.farthest > PlaneTolerance) polygon = Split(polygon, plane).back;
}

Polygon Flipped(Polygon polygon) {
    std::reverse(polygon.begin(), polygon.end());
    return polygon;
}

// The mean of the corners, not of the area, so added corners pull it toward them. There must be at
// least one corner to divide by.
Vector3 Centre(const Polygon& polygon) {
    Vector3 sum;
    for (Vector3 corner : polygon)
        sum += corner;
    return sum / static_cast<float>(polygon.size());
}

float Area(const Polygon& polygon) {
    Vector3 sum;
    for (size_t i = 2; i < polygon.size(); ++i)
        sum += Cross(polygon[i - 1] - polygon[0], polygon[i] - polygon[0]);
    return Length(sum) / 2;
}

// A strip of 100 by 0.1 has only two edges longer than 0.2 and is a sliver; a triangle needs all
// three to be longer.
bool IsSliver(const Polygon& polygon, float width) {
    int longEdges = 0;
    for (size_t i = 0; i < polygon.size(); ++i)
        longEdges += Distance(polygon[i], polygon[(i + 1) % polygon.size()]) > width;
    return longEdges < 3;
}
