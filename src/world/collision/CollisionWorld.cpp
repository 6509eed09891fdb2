#include "world/collision/CollisionWorld.h"

#include "foundation/Unbuilt.h"
#include "world/map/MapVisibility.h"

CollisionWorld::CollisionWorld() : visibility(std::make_unique<MapVisibility>(*this)) {}

CollisionWorld::~CollisionWorld() = default;

void CollisionWorld::AttachMap(MapData* attached) {
    map = attached;
    visibility->AttachMap(attached);
}

void CollisionWorld::ResetVisibilityCache() {
    visibility->ResetRows();
}

int32_t CollisionWorld::BuildSectorTree(int32_t, Vector3, Vector3) {
    return Unbuilt<int32_t>("CollisionWorld::BuildSectorTree");
}

void CollisionWorld::ClearSectorLists() {
    Unbuilt("CollisionWorld::ClearSectorLists");
}

void CollisionWorld::LinkEntity(Entity&) {
    Unbuilt("CollisionWorld::LinkEntity");
}

void CollisionWorld::UnlinkEntity(Entity&) {
    Unbuilt("CollisionWorld::UnlinkEntity");
}

int32_t CollisionWorld::QueryEntitiesInBox(Vector3, Vector3, std::span<Entity*>, SectorListKind) const {
    return Unbuilt<int32_t>("CollisionWorld::QueryEntitiesInBox");
}

TraceResult CollisionWorld::Trace(Vector3, Vector3, Vector3, Vector3, const Entity*, int32_t) {
    return Unbuilt<TraceResult>("CollisionWorld::Trace");
}

int32_t CollisionWorld::PointContents(Vector3) {
    return Unbuilt<int32_t>("CollisionWorld::PointContents");
}

std::optional<int32_t> CollisionWorld::ModelHeadNodeFor(const Entity&) {
    return Unbuilt<std::optional<int32_t>>("CollisionWorld::ModelHeadNodeFor");
}
