/*
 * Makes the tables of a map holder and hands the services bare pointers to them.
 */
#include "game/MapHolder.h"

#include "entities/EntityTable.h"
#include "world/CharacterRelations.h"
#include "world/EntityWorld.h"
#include "world/navigation/NavigationGraph.h"
#include "world/RelationTable.h"

MapHolder::MapHolder(std::string mapName)
    : descriptor(std::move(mapName)), relations(std::make_unique<RelationTable>()),
      entities(std::make_unique<EntityTable>()) {}
MapHolder::~MapHolder() = default;

// All four services change together, so none is left on the old map. Pass null before the holder
// in use is destroyed.
void SetLevel(MapHolder* level) {
    service<MapDescriptor> = level ? &level->descriptor : nullptr;
    Relations().SetTable(level ? level->relations.get() : nullptr);
    World().AttachEntityTable(level ? level->entities.get() : nullptr);
    Navigation().SetNodes(level ? level->navNodes.get() : nullptr);
}
