/*
 * Measures how well the ground carries the lower face of a box. RestsOnSolid answers from point
 * contents alone; otherwise GroundHeight supplies the height that CarriedCorners compares each
 * corner with. The corners are fixed at construction, so an entity that moves needs a new
 * Footprint.
 */
#include "world/physics/Footprint.h"

#include "assets/map/MapFormat.h"
#include "entities/Entity.h"
#include "world/collision/CollisionWorld.h"

#include <algorithm>

Footprint::Footprint(const Entity& entity, float share, float stepHeight) : entity(entity), stepHeight(stepHeight) {
    Vector3 mins = entity.boundsMin;
    Vector3 maxs = entity.boundsMax;
    low = entity.position + Vector3{mins.x * share, mins.y * share, mins.z};
    high = entity.position + Vector3{maxs.x * share, maxs.y * share, maxs.z};
}

std::array<Vector2, 4> Footprint::Corners() const {
    return {{{low.x, low.y}, {low.x, high.y}, {high.x, low.y}, {high.x, high.y}}};
}

bool Footprint::RestsOnSolid() const {
    return std::ranges::all_of(Corners(), [this](Vector2 corner) {
        // The contents must equal Solid exactly, so false doesn't yet mean that the ground is
        // missing.
        return Collision().PointContents({corner.x, corner.y, low.z - 1}) == ContentFlag::Solid;
    });
}

std::optional<float> Footprint::GroundBelow(float x, float y) const {
    TraceResult trace = Collision().Trace({x, y, low.z}, {x, y, LowestGround()}, &entity, ContentMask::Walker);
    if (trace.fraction == 1) return std::nullopt;
    return trace.endPosition.z;
}

std::optional<float> Footprint::GroundHeight() const {
    return GroundBelow((low.x + high.x) * 0.5f, (low.y + high.y) * 0.5f);
}

std::array<bool, 4> Footprint::CarriedCorners(float groundHeight) const {
    std::array<bool, 4> carried{};
    std::ranges::transform(Corners(), carried.begin(), [&](Vector2 corner) {
        auto height = GroundBelow(corner.x, corner.y);
        // With ground at 100 and a step of 18, a corner at 82 is carried and one at 81 isn't;
        // higher ground counts too.
        return height && groundHeight - *height <= stepHeight;
    });
    return carried;
}
