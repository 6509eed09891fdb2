/*
 * Describes convex shapes as outward planes, each a unit normal and its distance along it; the
 * shape is the space behind all of them. A wedge and an arch are therefore a box with further
 * planes that cut it. Box planes that end up without a face may stay in the list, since
 * ConvexSolid drops them.
 */
#include "mapcompiler/BrushShapes.h"

#include <algorithm>
#include <numbers>

namespace {

constexpr int ArchSides = 8;

// The normal may have any length but zero.
SourcePlane PlaneThrough(Vector3 point, Vector3 normal) {
    normal = Normalized(normal);
    return {normal, Dot(normal, point)};
}

} // namespace

std::vector<SourcePlane> BoxShape(const Bounds& box) {
    std::vector<SourcePlane> planes;
    for (int axis = 0; axis < 3; ++axis) {
        Vector3 normal;
        normal[axis] = 1;
        planes.push_back({normal, box.maxs[axis]});
        // The lower side looks the other way, so its distance changes sign: a box that begins at
        // 10 has -10 here.
        planes.push_back({-normal, -box.mins[axis]});
    }
    return planes;
}

std::vector<SourcePlane> WedgeShape(const Bounds& box, Vector3 rise) {
    Vector3 size = box.maxs - box.mins;
    float run = std::fabs(Dot(rise, size));
    // A point on the lower edge where the slope begins. On the horizontal axis that `rise` doesn't
    // use either end will do, as the slope's normal has no part along it.
    Vector3 low{rise.x > 0 ? box.mins.x : box.maxs.x, rise.y > 0 ? box.mins.y : box.maxs.y, box.mins.z};
    std::vector<SourcePlane> planes = BoxShape(box);
    // Upright to the slope: 64 long and 32 high with a rise to the east gives (-32, 0, 64), whose
    // product with the slope's direction (64, 0, 32) is 0.
    planes.push_back(PlaneThrough(low, rise * -size.z + Vector3{0, 0, run}));
    return planes;
}

std::vector<SourcePlane> ColumnShape(const Bounds& box, int sides) {
    std::vector<SourcePlane> planes{{{0, 0, 1}, box.maxs.z}, {{0, 0, -1}, -box.mins.z}};
    Vector3 centre = box.Centre(), radius = (box.maxs - box.mins) * 0.5f;
    for (int i = 0; i < sides; ++i) {
        // Each plane touches the ellipse that fills the box.
        float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(i) / static_cast<float>(sides);
        // Dividing by the radii gives the normal of an ellipse, which leans toward its shorter
        // axis; a plain (cos, sin) is right only for a circle. Neither radius may be zero.
        Vector3 outward{std::cos(angle) / radius.x, std::sin(angle) / radius.y, 0};
        planes.push_back(
            PlaneThrough(centre + Vector3{std::cos(angle) * radius.x, std::sin(angle) * radius.y, 0}, outward));
    }
    return planes;
}

std::vector<SourcePlane> ArchShape(const Bounds& box, Vector3 along) {
    std::vector<SourcePlane> planes = BoxShape(box);
    // `along` has to be level and of length 1; an upright one leaves no direction across.
    Vector3 across = Cross({0, 0, 1}, along);
    float radius = std::fabs(Dot(across, box.maxs - box.mins)) / 2;
    Vector3 centre = box.Centre();
    // One radius below the top: a box 64 wide whose top is at 96 has its centre at 64.
    centre.z = box.maxs.z - radius;
    // Steps of 22.5 degrees. 0 and 180 are left out because the box's own walls stand there.
    for (int i = 1; i < ArchSides; ++i) {
        float angle = std::numbers::pi_v<float> * static_cast<float>(i) / ArchSides;
        Vector3 outward = across * std::cos(angle) + Vector3{0, 0, std::sin(angle)};
        planes.push_back(PlaneThrough(centre + outward * radius, outward));
    }
    return planes;
}

// Takes three points at a time in each order, so that both directions of a plane get their turn,
// and keeps those with no point in front. The work grows with the fourth power of the number of
// points.
std::vector<SourcePlane> HullShape(const std::vector<Vector3>& points) {
    std::vector<SourcePlane> planes;
    for (Vector3 a : points) {
        for (Vector3 b : points) {
            for (Vector3 c : points) {
                Vector3 normal = Cross(b - a, c - a);
                // Points that coincide or lie in a line span no plane.
                if (Length(normal) < 0.1f) continue;
                SourcePlane plane = PlaneThrough(a, normal);
                bool holdsAll = std::all_of(points.begin(), points.end(),
                                            [&](Vector3 point) { return plane.DistanceTo(point) < PlaneTolerance; });
                bool isKnown = std::any_of(planes.begin(), planes.end(), [&](const SourcePlane& other) {
                    // Comparing normals is enough: two planes that look the same way and both just
                    // hold the points are one.
                    return Dot(other.normal, plane.normal) > 0.9999f;
                });
                if (holdsAll && !isKnown) planes.push_back(plane);
            }
        }
    }
    return planes;
}

std::array<Bounds, 6> WallsAround(const Bounds& inside, float thickness) {
    std::array<Bounds, 6> walls;
    for (int i = 0; i < 6; ++i) {
        // Gives z, z, y, y, x, x. Floor and ceiling widen along x and y, the next pair along x,
        // the last not at all.
        int axis = 2 - i / 2;
        Bounds& wall = walls[i] = inside;
        // Each pair reaches over the edges of the pairs still to come, so that no two walls share space.
        for (int wider = 0; wider < axis; ++wider) {
            wall.mins[wider] -= thickness;
            wall.maxs[wider] += thickness;
        }
        bool isUpper = i % 2 == 1;
        wall.mins[axis] = isUpper ? inside.maxs[axis] : inside.mins[axis] - thickness;
        wall.maxs[axis] = wall.mins[axis] + thickness;
    }
    return walls;
}

std::optional<Vector3> DirectionNamed(std::string_view name) {
    if (name == "east") return Vector3{1, 0, 0};
    if (name == "west") return Vector3{-1, 0, 0};
    if (name == "north") return Vector3{0, 1, 0};
    if (name == "south") return Vector3{0, -1, 0};
    if (name == "top") return Vector3{0, 0, 1};
    if (name == "bottom") return Vector3{0, 0, -1};
    return {};
}
