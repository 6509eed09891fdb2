/*
 * Sets the shop and inn flags from mapName, which is declared first and so already filled.
 */
#include "entities/LevelRecord.h"

#include "entities/MapNames.h"

#include <utility>

LevelRecord::LevelRecord(std::string name)
    : mapName(std::move(name)), isShop(mapName.starts_with(ShopMapPrefix)), isInn(mapName.starts_with(InnMapPrefix)) {}
