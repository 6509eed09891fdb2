#pragma once

#include "foundation/Service.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class MapData;
struct MapModel;
class ModelFile;
struct SurfaceBatchMesh;

// A loaded model. Whoever wears it keeps it, also after the cache has dropped it.
struct ModelCacheEntry {
    std::string name;
    std::shared_ptr<ModelFile> file; // none for the inline model of a map
    // Of the inline model: where it begins in the tree of its map, and what is drawn of it.
    std::optional<int32_t> headNode;
    std::vector<std::shared_ptr<SurfaceBatchMesh>> surfaceBatches, cutoutBatches;
    int32_t translucentFaceCount = 0;
    int32_t opaqueLiquidFaceCount = 0;
};

// The models that are loaded.
class ModelCache {
public:
    // Whose inline models are meant.
    void SetMap(MapData* newMap) { map = newMap; }
    // Reads it when nobody has yet. None when there is no such model, which the log tells once.
    std::shared_ptr<ModelCacheEntry> Load(std::string_view name);
    // Of a brush model of the map.
    std::shared_ptr<ModelCacheEntry> MakeBrushModel(const MapModel& model, std::string_view name) const;
    void Clear() { entries.clear(); }

private:
    std::vector<std::shared_ptr<ModelCacheEntry>> entries;
    MapData* map = nullptr;
};

inline ModelCache& Models() {
    return The<ModelCache>();
}
