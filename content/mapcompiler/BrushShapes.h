#pragma once

#include "mapcompiler/Polygon.h"

#include <array>
#include <optional>
#include <string_view>

// Outward planes of the shapes that a level is put together from. All but the hull fill a box.

std::vector<SourcePlane> BoxShape(const Bounds& box);
// A box cut from its lower edge on one side to its upper edge on the side that `rise` points to.
std::vector<SourcePlane> WedgeShape(const Bounds& box, Vector3 rise);
// Upright, with as many sides as asked for.
std::vector<SourcePlane> ColumnShape(const Bounds& box, int sides);
// A passage along the given axis whose upper end is half a circle.
std::vector<SourcePlane> ArchShape(const Bounds& box, Vector3 along);
// What is spanned by a few points.
std::vector<SourcePlane> HullShape(const std::vector<Vector3>& points);

// The six slabs that close an open box, floor and ceiling first.
std::array<Bounds, 6> WallsAround(const Bounds& inside, float thickness);

// East is +x, north +y.
std::optional<Vector3> DirectionNamed(std::string_view name);
