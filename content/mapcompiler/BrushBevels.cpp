/*
 * Proposes planes for a brush and returns the table indices of those it lacks. The six planes of
 * its extent come first and touch it by construction; those through sloped edges have to pass
 * IsBehind.
 */
#include "mapcompiler/BrushBevels.h"

#include "mapcompiler/BrushShapes.h"

#include <algorithm>

namespace {

bool IsAxial(Vector3 direction) {
    return std::fabs(direction.x) > 0.9999f || std::fabs(direction.y) > 0.9999f || std::fabs(direction.z) > 0.9999f;
}

bool IsBehind(const ConvexSolid& brush, const SourcePlane& plane) {
    for (const ConvexSolid::Side& side : brush.Sides()) {
        for (Vector3 corner : side.shape) {
            if (plane.DistanceTo(corner) > PlaneTolerance) return false;
        }
    }
    return true;
}

} // namespace

std::vector<int> FindBevels(PlaneTable& planes, const ConvexSolid& brush) {
    std::vector<int> known, bevels;
    for (const ConvexSolid::Side& side : brush.Sides())
        known.push_back(side.plane);
    auto add = [&](const SourcePlane& plane) {
        int index = planes.Find(plane);
        // Bevels already found count as known too: two sides share an edge, so it comes up twice.
        if (std::find(known.begin(), known.end(), index) != known.end()) return;
        known.push_back(index);
        bevels.push_back(index);
    };

    for (const SourcePlane& plane : BoxShape(brush.Extent()))
        add(plane);
    for (const ConvexSolid::Side& side : brush.Sides()) {
        for (size_t i = 0; i < side.shape.size(); ++i) {
            Vector3 corner = side.shape[i];
            Vector3 edge = Normalized(side.shape[(i + 1) % side.shape.size()] - corner);
            // Crossed with its own axis such an edge gives no direction, and with the others only
            // axial normals, which the box planes cover.
            if (IsAxial(edge)) continue;
            for (Vector3 axis : {Vector3{1, 0, 0}, Vector3{0, 1, 0}, Vector3{0, 0, 1}}) {
                Vector3 normal = Normalized(Cross(edge, axis));
                // Either direction may be the outward one; IsBehind decides.
                for (Vector3 outward : {normal, -normal}) {
                    SourcePlane plane{outward, Dot(corner, outward)};
                    if (IsBehind(brush, plane)) add(plane);
                }
            }
        }
    }
    return bevels;
}
