#pragma once

#include "game/MapDescriptor.h"

#include <string>
#include <utility>

// The part of a loaded map that the simulation sees.
struct MapHolder {
    explicit MapHolder(std::string mapName) : descriptor(std::move(mapName)) {}

    MapDescriptor descriptor;
};
