#include "game/MapHolder.h"

#include "characters/base/ActorRelationTable.h"
#include "characters/navigation/NavigationGraph.h"
#include "entities/EntityTable.h"

MapHolder::MapHolder(std::string mapName)
    : descriptor(std::move(mapName)), relations(std::make_unique<ActorRelationTable>()),
      entities(std::make_unique<EntityTable>()) {}
MapHolder::~MapHolder() = default;
