/*
 * Keeps the places of characters in the relation table and the records between them. A character
 * first registers for a place, and its number then picks the row of what it thinks and the column
 * of what others think of it. CreateRecord fills a cell from the two teams, and SetRelationState
 * changes it later. The table belongs to somebody else and must be set before these calls.
 */
#include "world/EntityPairTable.h"

#include "entities/Character.h"
#include "entities/MapDescriptor.h"
#include "entities/Sides.h"

void EntityPairTable::Clear() {
    *table = {};
}

// A place that somebody left is empty, but what was thought there, and of it, isn't the next one's.
bool EntityPairTable::Register(Character& entity) {
    if (entity.isPlayer) {
        table->participants[0] = &entity;
        table->participantCount = std::max(table->participantCount, 1);
        entity.participantIndex = 0;
        return true;
    }
    // Whoever is registered already keeps its place and its relations. Others get the first gap:
    // with places 0 to 3 and 2 empty, the new one gets 2 and the count stays 4.
    int32_t place = 1;
    while (place < table->participantCount && table->participants[static_cast<size_t>(place)] != &entity)
        ++place;
    if (place >= table->participantCount) {
        place = 1;
        while (place < table->participantCount && table->participants[static_cast<size_t>(place)])
            ++place;
        if (place >= ActorRelationTable::Size) return false;
        table->ErasePlace(place);
        table->participants[static_cast<size_t>(place)] = &entity;
    }
    table->participantCount = std::max(table->participantCount, place + 1);
    entity.participantIndex = place;
    return true;
}

// Only empties the place. The count, the records and the entity's own index stay, and Register
// wipes the records when the place is given away again.
void EntityPairTable::RemoveParticipant(Entity& entity) {
    for (CharacterRef& participant : table->participants)
        if (participant == &entity) participant = nullptr;
}

void EntityPairTable::ForgetEntity(Character& entity) {
    int32_t place = entity.participantIndex;
    if (!entity.IsActor() || entity.isPlayer || !ActorRelationTable::IsPlace(place)) return;
    for (int32_t other = 0; other < table->participantCount; ++other) {
        table->Erase(place, other);
        const Entity* participant = table->participants[static_cast<size_t>(other)];
        // The entity's own thoughts are all erased, but those about it stay with the player and
        // the dead.
        if (participant && !participant->isPlayer && participant->deathState != DeathState::Dead)
            table->Erase(other, place);
    }
}

void EntityPairTable::ForgetEnemies(const Character& entity) {
    for (int32_t other = 0; other < table->participantCount; ++other) {
        const ActorRelation* relation = table->Cell(entity.participantIndex, other);
        // Goes one way only: what the others think of the entity remains.
        if (relation && relation->state == RelationState::Hostile) table->Erase(entity.participantIndex, other);
    }
}

bool EntityPairTable::HasPlaces(const Character& a, const Character& b) const {
    return table && &a != &b && ActorRelationTable::IsPlace(a.participantIndex) &&
           ActorRelationTable::IsPlace(b.participantIndex);
}

// Both need a place, since the cell is dereferenced at once. One side without a team is enough to
// make it neutral.
ActorRelation& EntityPairTable::CreateRecord(const Character& from, const Character& to) {
    bool isNeutral = from.team == Team::None || to.team == Team::None;
    RelationState state = isNeutral              ? RelationState::Neutral
                          : from.team == to.team ? RelationState::Allied
                                                 : RelationState::Hostile;
    table->Set(from.participantIndex, to.participantIndex, {.otherSlot = to.slotIndex, .state = state});
    return *FindRelation(from, to);
}

void EntityPairTable::SetRelationState(ActorRelation& relation, RelationState state) const {
    relation.state = state;
    // Setting the same state again also renews its time.
    relation.stateTime = Level().levelTime;
}
