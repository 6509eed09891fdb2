#include "entities/MapDescriptor.h"

#include "game/MapNames.h"

#include <utility>

MapDescriptor::MapDescriptor(std::string name)
    : mapName(std::move(name)), characterControl(mapName.starts_with(ShopMapPrefix)),
      fallbackWeaponMap(mapName.starts_with(RestMapPrefix)) {}
