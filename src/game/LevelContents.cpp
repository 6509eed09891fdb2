/*
 * Makes the tables for one map, and points the shared services at them or, when SetLevel gets
 * null, at nothing.
 */
#include "game/LevelContents.h"

#include "entities/EntityTable.h"
#include "world/CharacterRelations.h"
#include "world/EntityWorld.h"
#include "world/navigation/NavigationGraph.h"
#include "world/RelationTable.h"

LevelContents::LevelContents(std::string mapName)
    : record(std::move(mapName)), relations(std::make_unique<RelationTable>()),
      entities(std::make_unique<EntityTable>()) {}
LevelContents::~LevelContents() = default;

// The services get bare pointers and own nothing, so call this with null or another level before
// the current one is destroyed.
void SetLevel(LevelContents* level) {
    service<LevelRecord> = level ? &level->record : nullptr;
    Relations().SetTable(level ? level->relations.get() : nullptr);
    World().AttachEntityTable(level ? level->entities.get() : nullptr);
    Navigation().SetNodes(level ? level->navNodes.get() : nullptr);
}
