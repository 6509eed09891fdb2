#pragma once

#include "entities/MapDescriptor.h"

#include <memory>
#include <string>

class RelationTable;
class EntityTable;
class NavNodeSet;

// The part of a loaded map that the simulation sees.
struct MapHolder {
    explicit MapHolder(std::string mapName);
    ~MapHolder();

    MapDescriptor descriptor;
    std::unique_ptr<RelationTable> relations;
    std::unique_ptr<NavNodeSet> navNodes; // none until the map is populated
    std::unique_ptr<EntityTable> entities;
};

// The level that runs; none in the front end and while maps change.
void SetLevel(MapHolder* level);
