/*
 * Attaches a level's map to the collision world and its visibility, and makes the map's sector
 * tree if it has none yet.
 */
#include "world/collision/CollisionWorld.h"

#include "assets/map/MapData.h"
#include "world/collision/MapVisibility.h"

CollisionWorld::CollisionWorld() : visibility(std::make_unique<MapVisibility>(*this)) {}

// Stands here because unique_ptr needs the whole MapVisibility to delete it.
CollisionWorld::~CollisionWorld() = default;

void CollisionWorld::AttachMap(MapData* attached) {
    map = attached;
    if (map && !map->sectors) {
        const MapModel& level = map->models.front();
        map->sectors = std::make_shared<SectorTree>(level.mins, level.maxs);
    }
    visibility->AttachMap(attached);
}

void CollisionWorld::ResetVisibilityCache() {
    visibility->ResetRows();
}
