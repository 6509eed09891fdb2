/*
 * Gives planes that all but coincide one shared index. Find straightens a plane, turns it to its
 * positive side, searches the near distances and stores a new pair only when nothing matches.
 */
#include "mapcompiler/PlaneTable.h"

namespace {

int LongestAxis(Vector3 v) {
    Vector3 size{std::fabs(v.x), std::fabs(v.y), std::fabs(v.z)};
    return size.x >= size.y && size.x >= size.z ? 0 : size.y >= size.z ? 1 : 2;
}

// Normals that all but follow an axis do so exactly: traces take a short way for them.
SourcePlane Straightened(SourcePlane plane) {
    int axis = LongestAxis(plane.normal);
    if (std::fabs(plane.normal[axis]) > 0.99999f) {
        float sign = plane.normal[axis] > 0 ? 1.0f : -1.0f;
        plane.normal = {};
        plane.normal[axis] = sign;
    }
    float whole = std::round(plane.distance);
    if (std::fabs(plane.distance - whole) < 0.005f) plane.distance = whole;
    return plane;
}

bool IsSame(const SourcePlane& a, const SourcePlane& b) {
    return std::fabs(a.distance - b.distance) < 0.02f && Length(a.normal - b.normal) < 0.0001f;
}

} // namespace

// Plane (0, 0, -1) at -64 is looked up as (0, 0, 1) at 64, and the 1 added to the even index names
// the side asked for.
int PlaneTable::Find(SourcePlane plane) {
    plane = Straightened(plane);
    bool flipped = plane.normal[LongestAxis(plane.normal)] < 0;
    if (flipped) plane = plane.Flipped();

    auto whole = static_cast<int32_t>(std::floor(plane.distance));
    // Planes 0.01 apart can fall into different whole distances, 63.99 into 63 and 64 into 64, so
    // both neighbours are searched too.
    auto end = byDistance.upper_bound(whole + 1);
    for (auto i = byDistance.lower_bound(whole - 1); i != end; ++i) {
        if (IsSame(planes[i->second], plane)) return i->second + flipped;
    }
    int index = static_cast<int>(planes.size());
    planes.push_back(plane);
    planes.push_back(plane.Flipped());
    byDistance.emplace(whole, index);
    return index + flipped;
}
