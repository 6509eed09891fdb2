#pragma once

#include <cstdint>
#include <string_view>

class MapData;

// The models that are loaded, by index.
class ModelCache {
public:
    // Whose inline models are meant.
    void SetMap(MapData* newMap) { map = newMap; }
    // -1 when there is no such model.
    int32_t GetModelIndex(std::string_view name);
    void Clear();

private:
    MapData* map = nullptr;
};
