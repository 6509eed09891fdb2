/*
 * Clears one character's relations, and rebuilds the whole table from a saved record: first the
 * cells, then the participants found among the living entities of the world.
 */
#include "characters/base/ActorRelationTable.h"

#include "entities/Entity.h"
#include "game/saves/WorldStateSnapshot.h"
#include "world/EntityWorld.h"

// Erases both what this character thinks of others and what they think of it, since each direction
// has its own cell.
void ActorRelationTable::ErasePlace(int32_t place) {
    for (int32_t other = 0; other < Size; ++other) {
        Erase(place, other);
        Erase(other, place);
    }
}

void ActorRelationTable::RebuildFromEntities(const WorldStateSnapshot& record) {
    cells = {};
    for (const RelationCellSnapshot& cell : record.relationCells) {
        // Pairs skipped here stay empty, as all cells were cleared before.
        if (!cell.hasRecord || !IsPlace(cell.row) || !IsPlace(cell.column)) continue;
        Set(cell.row, cell.column,
            {.otherSlot = cell.targetSlot,
             .position = cell.lastKnownPosition,
             .flags = cell.flags,
             .state = static_cast<RelationState>(cell.state),
             .stateTime = cell.contactTime,
             .distance = cell.distance,
             .holdUntil = cell.warnTime,
             .extra = cell.ignoreUntil,
             .tag = cell.note,
             .otherNode = cell.lastKnownNode,
             .counter = cell.spare});
    }
    // Set before the loop below, which uses it as the upper limit for an entity's place.
    participantCount = record.participantCount;
    participants = {};
    const EntityWorld& world = World();
    for (int32_t slot = 2; slot < world.GetEntityCount(); ++slot) {
        Entity* entity = world.GetEntity(slot);
        if (entity && entity->participantIndex > 0 && entity->participantIndex < participantCount)
            participants[static_cast<size_t>(entity->participantIndex)] = entity;
    }
}
