#pragma once

#include "foundation/Vector.h"

#include <vector>

// Holds the points p with normal . p = distance; the normal points away from the solid behind it.
struct SourcePlane {
    Vector3 normal;
    float distance = 0;

    float DistanceTo(Vector3 point) const { return Dot(point, normal) - distance; }
    SourcePlane Flipped() const { return {-normal, -distance}; }
};

// How far a point may lie off a plane and still count as on it.
inline constexpr float PlaneTolerance = 0.05f;

// The corners of a convex, flat shape, clockwise as seen from its front.
using Polygon = std::vector<Vector3>;

struct SplitPolygon {
    Polygon front, back; // empty: nothing lies on that side
};

// How far the nearest and the farthest point of something lie before a plane; less than 0: behind it.
struct Reach {
    float nearest = 0, farthest = 0;
};

struct Bounds {
    Vector3 mins{1e9f, 1e9f, 1e9f};
    Vector3 maxs{-1e9f, -1e9f, -1e9f};

    void Add(Vector3 point);
    void Add(const Polygon& polygon);
    void Add(const Bounds& other);
    bool Touches(const Bounds& other, float margin = 0) const;
    float DistanceTo(Vector3 point) const;
    Reach ReachFrom(const SourcePlane& plane) const;
    Vector3 Centre() const { return (mins + maxs) * 0.5f; }
};

// The part of a plane that any map can reach.
Polygon WholePlane(const SourcePlane& plane);
// The plane itself always lies within it.
Reach ReachFrom(const SourcePlane& plane, const Polygon& polygon);
// A polygon on the plane itself goes to the front.
SplitPolygon Split(const Polygon& polygon, const SourcePlane& plane);
// The same where only one part is wanted, without new memory for a polygon that isn't cut.
void KeepFront(Polygon& polygon, const SourcePlane& plane);
void KeepBack(Polygon& polygon, const SourcePlane& plane);
Polygon Flipped(Polygon polygon);
Vector3 Centre(const Polygon& polygon);
float Area(const Polygon& polygon);
// Too narrow for anything to be seen or to pass there.
inline constexpr float SliverWidth = 0.2f;
bool IsSliver(const Polygon& polygon, float width = SliverWidth);
