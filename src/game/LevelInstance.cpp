/*
 * Makes a map's data, lights, effect state and contents together, so that none of the four
 * pointers is null after construction, and copies the group index into the map data.
 */
#include "game/LevelInstance.h"

#include "assets/map/MapData.h"
#include "game/flow/MapGroupTable.h"
#include "game/LevelContents.h"
#include "render/effects/EffectsManager.h"
#include "world/lights/Lighting.h"

LevelInstance::LevelInstance(const MapEntry& entry, int32_t index)
    : mapName(entry.name), mapIndex(index), mapData(std::make_unique<MapData>()),
      lights(std::make_unique<LevelLights>()), effectState(std::make_unique<LevelEffectState>()),
      contents(std::make_unique<LevelContents>(entry.name)) {
    mapData->mapIndex = index;
}
LevelInstance::~LevelInstance() = default;
