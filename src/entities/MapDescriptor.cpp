/*
 * Keeps a map's name and tells from its prefix whether it is a shop or an inn.
 */
#include "entities/MapDescriptor.h"

#include "entities/MapNames.h"

#include <utility>

MapDescriptor::MapDescriptor(std::string name)
    : mapName(std::move(name)), isShop(mapName.starts_with(ShopMapPrefix)), isInn(mapName.starts_with(InnMapPrefix)) {}
