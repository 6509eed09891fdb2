#pragma once

#include "entities/LevelRecord.h"

#include <memory>
#include <string>

class RelationTable;
class EntityTable;
class NavNodeSet;

// The part of a loaded map that the simulation sees.
struct LevelContents {
    explicit LevelContents(std::string mapName);
    ~LevelContents();

    LevelRecord record;
    std::unique_ptr<RelationTable> relations;
    std::unique_ptr<NavNodeSet> navNodes; // none until the map is populated
    std::unique_ptr<EntityTable> entities;
};

// The level that runs; none in the main menu and while maps change.
void SetLevel(LevelContents* level);
