#include "assets/ModelCache.h"

#include "foundation/Unbuilt.h"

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

void ModelCache::SetEntityInlineModel(Entity&, std::string_view) {
    Unbuilt("ModelCache::SetEntityInlineModel");
}
