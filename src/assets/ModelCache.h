#pragma once

#include "foundation/Service.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class Entity;
class MapData;
class ModelFile;
struct SurfaceBatchMesh;

// A loaded model. Whoever wears it keeps it, also after the cache has dropped it.
struct ModelCacheEntry {
    std::string name;
    std::shared_ptr<ModelFile> file; // none for the inline model of a map
    // Of the inline model: where it begins in the tree of its map, and what is drawn of it.
    std::optional<int32_t> headNode;
    std::vector<std::shared_ptr<SurfaceBatchMesh>> subMeshes, altSubMeshes;
    int32_t translucentFaceCount = 0;
    int32_t warpFaceCount = 0;
};

// The models that are loaded, by index.
class ModelCache {
public:
    // Whose inline models are meant.
    void SetMap(MapData* newMap) { map = newMap; }
    // -1 and none when there is no such model, which the log tells once.
    int32_t GetModelIndex(std::string_view name);
    int32_t GetModelIndexAndEntry(std::string_view name, std::shared_ptr<ModelCacheEntry>& entry);
    // The drawing box of the entity becomes that of its model, or grows to hold it too.
    static void SetEntityBoundsFromModel(Entity& entity, bool replace);
    // The same for one of several models.
    static void SetEntityBoundsFromModel(Entity& entity, const ModelCacheEntry* entry, bool replace);
    // Gives a brush entity the model of its map that the name ("*3") designates, and links it.
    void SetEntityInlineModel(Entity& entity, std::string_view name);
    void Clear() { entries.clear(); }

private:
    std::vector<std::shared_ptr<ModelCacheEntry>> entries;
    MapData* map = nullptr;
};

inline ModelCache& Models() {
    return *service<ModelCache>;
}
