#include "entities/MapDescriptor.h"

#include "entities/MapNames.h"

#include <utility>

MapDescriptor::MapDescriptor(std::string name)
    : mapName(std::move(name)), characterControl(mapName.starts_with(ShopMapPrefix)),
      fallbackWeaponMap(mapName.starts_with(RestMapPrefix)) {}
