#pragma once

#include "mapcompiler/PlaneTable.h"

#include <utility>

// A convex piece of space with flat sides. Splitting cuts it in two and closes both parts.
class ConvexSolid {
public:
    struct Side {
        int plane = 0;   // looks outward
        int origin = -1; // the side of the source brush it is part of; -1: it lies on a cut
        Polygon shape;
    };

    ConvexSolid() = default;
    // Planes that bound nothing, and the second of two equal ones, make no side.
    ConvexSolid(const PlaneTable& planes, const std::vector<int>& outwardPlanes);
    static ConvexSolid Box(PlaneTable& planes, const Bounds& bounds);

    // First the part in front of the plane; a part without sides is empty.
    std::pair<ConvexSolid, ConvexSolid> Split(const PlaneTable& planes, int plane) const;

    bool IsEmpty() const { return sides.size() < 4; }
    const std::vector<Side>& Sides() const { return sides; }
    const Bounds& Extent() const { return bounds; }
    // The side on the plane, whichever way it looks; null when there is none.
    const Side* SideOn(int plane) const;

private:
    void AddSide(Side side);
    Polygon CrossSection(const PlaneTable& planes, int plane) const;

    std::vector<Side> sides;
    Bounds bounds;
};
