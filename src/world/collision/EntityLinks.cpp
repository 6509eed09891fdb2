/*
 * Enters entities in the sector tree of the attached map, and finds them there by box. LinkEntity
 * derives size, solid code and world boxes from position, angles and bounds, so these are out of
 * date after a change until it runs again. It takes the entity out of its old list before it adds
 * it to a new one.
 */
#include "assets/map/MapData.h"
#include "entities/Entity.h"
#include "entities/SectorTree.h"
#include "foundation/GameMath.h"
#include "foundation/Numbers.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"

#include <algorithm>

namespace {

// At least 1, so that no box packs to 0, the code for what isn't solid.
int32_t InEighths(float length, int32_t max) {
    return std::clamp(ToInt32(length / 8), 1, max);
}

// The box in 16 bits: how far it reaches sideways, down and up.
int32_t PackBox(Vector3 mins, Vector3 maxs) {
    // Six bits up, five down, five sideways. With mins.z -24 and maxs of 16 sideways and 32 up,
    // the parts are 8, 3 and 2, which makes 8290. Only maxs.x tells the width, so the box should
    // be even on all sides.
    return InEighths(maxs.z + 32, 63) << 10 | InEighths(-mins.z, 31) << 5 | InEighths(maxs.x, 31);
}

int32_t SolidCodeOf(const Entity& entity) {
    // No packed box has this value, as its upper parts are never 0.
    constexpr int32_t brushCode = 31;
    if (entity.collisionKind == CollisionKind::Brush) return brushCode;
    bool isBox = entity.collisionKind == CollisionKind::Box && !(entity.worldFlags & WorldFlag::Body);
    return isBox ? PackBox(entity.boundsMin, entity.boundsMax) : 0;
}

// The upright box around a box that is turned about the entity's position.
void TurnBox(const Entity& entity, Vector3 mins, Vector3 maxs, Vector3& absMin, Vector3& absMax) {
    auto [forward, left, up] = GameMath::AxesOfModel(entity.eulerAngles);
    for (int corner = 0; corner < 8; ++corner) {
        // Each bit of the number picks a side: corner 5 has the greatest x and z and the least y.
        Vector3 c{corner & 1 ? maxs.x : mins.x, corner & 2 ? maxs.y : mins.y, corner & 4 ? maxs.z : mins.z};
        Vector3 turned{Dot(forward, c), Dot(left, c), Dot(up, c)};
        // The first corner starts both ends; zeros would draw the position into the box.
        if (corner == 0) absMin = absMax = turned;
        absMin = {std::min(absMin.x, turned.x), std::min(absMin.y, turned.y), std::min(absMin.z, turned.z)};
        absMax = {std::max(absMax.x, turned.x), std::max(absMax.y, turned.y), std::max(absMax.z, turned.z)};
    }
    absMin += entity.position;
    absMax += entity.position;
}

void ComputeWorldBoxes(Entity& entity) {
    bool turned = !Identical(entity.eulerAngles, ZeroVector);
    // Only brush models turn for collisions; the picture always does.
    if (turned && entity.collisionKind == CollisionKind::Brush) {
        TurnBox(entity, entity.boundsMin, entity.boundsMax, entity.absBoundsMin, entity.absBoundsMax);
    } else {
        entity.absBoundsMin = entity.position + entity.boundsMin;
        entity.absBoundsMax = entity.position + entity.boundsMax;
    }
    if (turned) {
        TurnBox(entity, entity.model.boundsMin, entity.model.boundsMax, entity.drawn.boundsMin, entity.drawn.boundsMax);
    } else {
        entity.drawn.boundsMin = entity.position + entity.model.boundsMin;
        entity.drawn.boundsMax = entity.position + entity.model.boundsMax;
    }
    // For the collision box alone, turned or not: 32 units become 34. The drawn box stays as it
    // is.
    constexpr Vector3 margin{1, 1, 1};
    entity.absBoundsMin -= margin;
    entity.absBoundsMax += margin;
}

} // namespace

void CollisionWorld::LinkEntity(Entity& entity) {
    // Returns before unlinking: an inactive entity stays in the list that it is in.
    if (&entity == World().GetWorldEntity() || !entity.isActive) return;
    UnlinkEntity(entity);
    entity.size = entity.boundsMax - entity.boundsMin;
    entity.solidCode = SolidCodeOf(entity);
    ComputeWorldBoxes(entity);
    // At its first link it has no earlier place, so it counts as not having moved.
    if (entity.linkCount == 0) entity.previousPosition = entity.position;
    ++entity.linkCount;
    // Without collision it still gets its boxes, but no search finds it.
    if (entity.collisionKind != CollisionKind::None) map->sectors->Add(entity);
}

void CollisionWorld::UnlinkEntity(Entity& entity) {
    // An entity in no list is passed over, as at its first link.
    if (entity.sector.list) entity.sector.list->Remove(entity);
}

int32_t CollisionWorld::QueryEntitiesInBox(Vector3 mins, Vector3 maxs, std::span<Entity*> found,
                                           SectorListKind kind) const {
    return map->sectors->Find(mins, maxs, found, kind);
}
