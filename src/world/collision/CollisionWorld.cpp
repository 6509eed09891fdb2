#include "world/collision/CollisionWorld.h"

#include "world/collision/MapVisibility.h"

CollisionWorld::CollisionWorld() : visibility(std::make_unique<MapVisibility>(*this)) {}

CollisionWorld::~CollisionWorld() = default;

void CollisionWorld::AttachMap(MapData* attached) {
    map = attached;
    grid = map ? BrushGrid(*map) : BrushGrid();
    visibility->AttachMap(attached);
}

void CollisionWorld::ResetVisibilityCache() {
    visibility->ResetRows();
}
