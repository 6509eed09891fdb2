#pragma once

#include <cstdint>
#include <memory>
#include <string>

class MapData;
struct MapEntry;
struct LevelEffectState;
struct LightStyleTable;
struct MapHolder;
struct WorldStateSnapshot;

// One loaded map of the current unit.
class LevelInstance {
public:
    LevelInstance(const MapEntry& entry, int32_t mapIndex);
    ~LevelInstance();

    const std::string mapName;
    const int32_t mapIndex; // place in the unit

    std::unique_ptr<MapData> mapData;
    std::unique_ptr<LightStyleTable> lightState;
    std::unique_ptr<LevelEffectState> effectState;
    std::unique_ptr<MapHolder> holder;

    // Takes back what the level record said when the game was saved.
    void RestoreFromSave(const WorldStateSnapshot& record);
    void RestoreLightStyles(const WorldStateSnapshot& record);
};
