/*
 * Turns outward planes into a solid with a polygon for each face, and cuts solids in two. The
 * constructor and Split both hand their faces to AddSide, which drops slivers and keeps the bounds
 * in step with the sides. Planes are indices into a shared table, so a solid has to be used with
 * the table it was made from. A side's origin is its place in the list given to the constructor,
 * or -1 where a box or a cut made it.
 */
#include "mapcompiler/ConvexSolid.h"

#include "mapcompiler/BrushShapes.h"

#include <algorithm>

ConvexSolid::ConvexSolid(const PlaneTable& planes, const std::vector<int>& outwardPlanes) {
    for (size_t i = 0; i < outwardPlanes.size(); ++i) {
        auto end = outwardPlanes.begin() + static_cast<ptrdiff_t>(i);
        // A plane listed twice would otherwise give two equal faces; the first one counts.
        if (std::find(outwardPlanes.begin(), end, outwardPlanes[i]) != end) continue;
        Polygon shape = WholePlane(planes[outwardPlanes[i]]);
        for (int other : outwardPlanes) {
            if (other != outwardPlanes[i]) KeepBack(shape, planes[other]);
            if (shape.empty()) break;
        }
        // The origin counts places in the given list, so dropped planes don't shift it.
        AddSide({outwardPlanes[i], static_cast<int>(i), std::move(shape)});
    }
}

ConvexSolid ConvexSolid::Box(PlaneTable& planes, const Bounds& box) {
    std::vector<int> outward;
    for (const SourcePlane& plane : BoxShape(box))
        outward.push_back(planes.Find(plane));
    ConvexSolid solid(planes, outward);
    for (Side& side : solid.sides)
        side.origin = -1;
    return solid;
}

void ConvexSolid::AddSide(Side side) {
    if (side.shape.size() < 3 || IsSliver(side.shape)) return;
    bounds.Add(side.shape);
    sides.push_back(std::move(side));
}

const ConvexSolid::Side* ConvexSolid::SideOn(int plane) const {
    for (const Side& side : sides) {
        // A pair is a plane and its opposite, so a side that looks either way is found.
        if (PlaneTable::Pair(side.plane) == PlaneTable::Pair(plane)) return &side;
    }
    return nullptr;
}

// Cuts the whole plane back by each side; empty when the plane misses the solid.
Polygon ConvexSolid::CrossSection(const PlaneTable& planes, int plane) const {
    Polygon section = WholePlane(planes[plane]);
    for (const Side& side : sides) {
        KeepBack(section, planes[side.plane]);
        if (section.empty()) break;
    }
    return section;
}

std::pair<ConvexSolid, ConvexSolid> ConvexSolid::Split(const PlaneTable& planes, int plane) const {
    Reach reach;
    for (const Side& side : sides) {
        const Reach ofSide = ReachFrom(planes[plane], side.shape);
        reach = {std::min(reach.nearest, ofSide.nearest), std::max(reach.farthest, ofSide.farthest)};
    }
    std::pair<ConvexSolid, ConvexSolid> parts;
    // A plane that misses the solid or merely touches it leaves it whole, and the other part has
    // no sides. A box from 0 to 64 cut at x = 64 reaches 0 in front and goes to the back part.
    if (reach.farthest <= PlaneTolerance || reach.nearest >= -PlaneTolerance) {
        ConvexSolid& whole = reach.farthest <= PlaneTolerance ? parts.second : parts.first;
        whole = *this;
        for (Side& side : whole.sides) {
            // A face on the cutting plane counts as made by the cut, just as the new faces below
            // do.
            if (PlaneTable::Pair(side.plane) == PlaneTable::Pair(plane)) side.origin = -1;
        }
        return parts;
    }
    for (const Side& side : sides) {
        SplitPolygon shapes = ::Split(side.shape, planes[plane]);
        parts.first.AddSide({side.plane, side.origin, std::move(shapes.front)});
        parts.second.AddSide({side.plane, side.origin, std::move(shapes.back)});
    }
    Polygon section = CrossSection(planes, plane);
    // The front part ends at the plane from the other side, so its new face looks the opposite way
    // and its corners run in reverse. The back part comes second because it takes the section
    // away.
    parts.first.AddSide({PlaneTable::Opposite(plane), -1, Flipped(section)});
    parts.second.AddSide({plane, -1, std::move(section)});
    return parts;
}
