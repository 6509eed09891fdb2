#pragma once

#include "foundation/Vector.h"

#include <array>
#include <optional>

class Entity;

// The lower face of an entity's box, or its middle part, and the ground under it.
class Footprint {
public:
    // `share` of the box's width and depth is looked at; the ground may lie `stepHeight` lower at a corner than under
    // the middle.
    Footprint(const Entity& entity, float share, float stepHeight);

    // The quick answer for the usual floor: there is plain solid just below all corners.
    bool RestsOnSolid() const;
    // Height of the ground under the middle, none when there is none within twice the step height.
    std::optional<float> GroundHeight() const;
    // Whether the ground carries each corner, given the height under the middle.
    // In the order (-x, -y), (-x, +y), (+x, -y), (+x, +y).
    std::array<bool, 4> CarriedCorners(float groundHeight) const;
    float LowestGround() const { return low.z - 2 * stepHeight; }

private:
    std::optional<float> GroundBelow(float x, float y) const;
    std::array<Vector2, 4> Corners() const;

    const Entity& entity;
    float stepHeight;
    Vector3 low, high;
};
