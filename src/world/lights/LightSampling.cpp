/*
 * Picks the lamps that light an entity and copies their values into it. A lamp must reach the
 * entity with its radius; for an entity that has a kind it must also lie in the visible set and
 * have an open line to the eye or a corner of the box. The nearest ones then fill parallel arrays,
 * the same index meaning the same lamp in each. The list of candidates is a member that each call
 * clears and fills again.
 */
#include "assets/map/MapFormat.h"
#include "entities/Entity.h"
#include "foundation/SpaceConversions.h"
#include "world/collision/CollisionWorld.h"
#include "world/collision/MapVisibility.h"
#include "world/lights/Lighting.h"
#include "world/physics/Pose.h"

#include <algorithm>

static float SquaredDistance(const LevelLamp& light, const Entity& entity) {
    return SqrLength(light.origin - entity.position);
}

// The eye or any corner of the box will do.
bool Lighting::IsLightVisible(const Entity& entity, const LevelLamp& light) const {
    const Vector3 &low = entity.absBoundsMin, &high = entity.absBoundsMax;
    const Vector3 points[] = {EyesOf(entity),
                              low,
                              {high.x, low.y, low.z},
                              {low.x, high.y, low.z},
                              {low.x, low.y, high.z},
                              {high.x, high.y, low.z},
                              {high.x, low.y, high.z},
                              {low.x, high.y, high.z},
                              high};
    return std::ranges::any_of(points, [&](Vector3 point) {
        // A fraction of 1 means that the trace got all the way to the lamp.
        return Collision().Trace(point, light.origin, &entity, ContentMask::Opaque).fraction == 1;
    });
}

bool Lighting::ShinesOn(const LevelLamp& light, const Entity& entity) const {
    const bool isNear = SquaredDistance(light, entity) < light.radiusSquared;
    if (!isNear || entity.kindId == Entity::NoKind) return isNear; // mere helpers are lit through walls
    // The visible set is asked first, so the up to nine traces run only for lamps that it lets
    // through.
    return Collision().Visibility().IsInVisibleSet(entity.position, light.origin) && IsLightVisible(entity, light);
}

void Lighting::AssignEntityLights(Entity& entity) {
    NearLights& near = entity.lighting.lamps;
    candidates.clear();
    for (const auto& light : levelLights->lights)
        if (ShinesOn(*light, entity)) candidates.push_back(light);
    // Equally distant lamps keep the level's order, so the choice between them doesn't change from
    // call to call.
    std::ranges::stable_sort(candidates, {}, [&](const auto& light) { return SquaredDistance(*light, entity); });
    candidates.resize(std::min(candidates.size(), near.lamps.size()));

    near = {};
    near.count = static_cast<int32_t>(candidates.size());
    for (size_t i = 0; i < candidates.size(); ++i) {
        near.radii[i] = candidates[i]->radius;
        near.styles[i] = static_cast<float>(candidates[i]->style);
        near.positions[i] = candidates[i]->lightPosition;
        near.colours[i] = candidates[i]->colour;
        // Comes last, since the candidate is empty once it has been moved from.
        near.lamps[i] = std::move(candidates[i]);
    }
}

void Lighting::CopyState(const Entity& from, Entity& to, Vector3 position) {
    to.lighting.sampledAt = position;
    to.lighting.lamps = from.lighting.lamps;
    if (to.lighting.lamps.count > 0) return;
    // From the dark: the glow of what broke it.
    const Vector3 place = ToEngineAxes(position);
    // No LevelLamp stands behind this one, so only the count tells that the slot is in use.
    to.lighting.lamps = {.count = 1,
                         .radii = {500},
                         .positions = {Vector4{place.x, place.y, place.z, 0}},
                         .colours = {Vector4{1, 0.5f, 0.5f, 0}}};
}
