#include "assets/ModelCache.h"

#include "foundation/Unbuilt.h"

int32_t ModelCache::GetModelIndex(std::string_view) {
    return Unbuilt<int32_t>("ModelCache::GetModelIndex");
}
void ModelCache::Clear() {
    Unbuilt("ModelCache::Clear");
}
