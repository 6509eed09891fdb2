#pragma once

#include "characters/base/ActorRelationTable.h"
#include "entities/Entity.h"

#include <cstdint>

// What the characters of the current level think of each other and of the player.
class EntityPairTable {
public:
    void SetTable(ActorRelationTable* newTable) { table = newTable; }
    ActorRelationTable* GetTable() const { return table; }

    // False when the level has no place for another character.
    bool Register(Entity& entity);
    void RemoveParticipant(Entity& entity);
    void ForgetEntity(Entity& entity);
    void CreateRelationSets(Entity& entity);
    void Clear();

    // What `from` thinks of `to`; none when they never met.
    ActorRelation* FindRelation(const Entity& from, const Entity& to) const {
        return table ? table->Cell(from.participantIndex, to.participantIndex) : nullptr;
    }
    // Every character but the player.
    template <class Visit> void ForEachParticipant(const Visit& visit) const {
        for (int32_t i = 1; table && i < table->participantCount; ++i)
            if (Entity* entity = table->participants[static_cast<size_t>(i)]) visit(*entity);
    }

    void EvaluatePair(Entity& from, Entity& to, float distance);
    void UpdateForPlayer(int32_t steps);
    void UpdateRelatedPairs(Entity& victim, Entity& other);
    void MakeHostile(Entity& entity, Entity& enemy);
    void AddToRelationSet(Entity& owner, ActorRelation& relation, RelationState state);
    void RemoveFromRelationSets(Entity& owner, ActorRelation& relation);

private:
    ActorRelationTable* table = nullptr;
};
