#pragma once

#include <cstdint>
#include <memory>
#include <string>

class MapData;
struct MapEntry;
struct LevelEffectState;
struct LevelLights;
struct LevelContents;

// One loaded map of the current group.
class LevelInstance {
public:
    LevelInstance(const MapEntry& entry, int32_t mapIndex);
    ~LevelInstance();

    const std::string mapName;
    const int32_t mapIndex; // place in the group

    std::unique_ptr<MapData> mapData;
    std::unique_ptr<LevelLights> lights;
    std::unique_ptr<LevelEffectState> effectState;
    std::unique_ptr<LevelContents> contents;
};
