#include "assets/ModelCache.h"

#include "entities/Entity.h"
#include "foundation/Log.h"
#include "foundation/Numbers.h"
#include "foundation/Unbuilt.h"
#include "game/Services.h"
#include "render/world/SurfaceBatchMesh.h"
#include "render/world/SurfaceBuilder.h"
#include "world/collision/CollisionWorld.h"
#include "world/map/MapData.h"

int32_t ModelCache::GetModelIndex(std::string_view) {
    return Unbuilt<int32_t>("ModelCache::GetModelIndex");
}
void ModelCache::Clear() {
    Unbuilt("ModelCache::Clear");
}

int32_t ModelCache::GetModelIndexAndEntry(std::string_view, std::shared_ptr<ModelCacheEntry>&) {
    Unbuilt("ModelCache::GetModelIndexAndEntry");
    return -1;
}

void ModelCache::SetEntityBoundsFromModel(Entity&, bool) {
    Unbuilt("ModelCache::SetEntityBoundsFromModel");
}

void ModelCache::SetEntityBoundsFromModel(Entity&, const ModelCacheEntry*, bool) {
    Unbuilt("ModelCache::SetEntityBoundsFromModel");
}

void ModelCache::SetEntityInlineModel(Entity& entity, std::string_view name) {
    auto number = name.empty() ? std::nullopt : ParseInt32(name.substr(1));
    if (number && *number > 0 && static_cast<size_t>(*number) < map->models.size()) {
        const MapModel& model = map->models[*number];
        auto entry = std::make_shared<ModelCacheEntry>();
        entry->name = name;
        entry->headNode = model.headNode;
        SurfaceBuilder builder(*map);
        builder.AddTree(model.headNode);
        entry->subMeshes = builder.TakeBatches();
        entry->altSubMeshes = builder.TakeAltBatches();
        entry->translucentFaceCount = builder.TranslucentFaceCount();
        entry->warpFaceCount = builder.WarpFaceCount();
        entity.boundsMin = entity.modelBoundsMin = model.mins;
        entity.boundsMax = entity.modelBoundsMax = model.maxs;
        entity.modelIndex = *number;
        entity.model = std::move(entry);
        entity.drawKind = 6;
    } else {
        LogWarning("{} has no brush model {}", entity.kindName, name);
    }
    Collision().LinkEntity(entity);
}
