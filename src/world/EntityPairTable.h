#pragma once

#include "entities/Entity.h"
#include "foundation/Service.h"
#include "world/ActorRelationTable.h"

#include <cstdint>

// What the characters of the current level think of each other and of the player.
//
// Nearly every call that leaves here can bring about another one: whoever turns hostile may take a group along, and the
// story may answer with a death. So participants are walked by number, and counts are read anew.
class EntityPairTable {
public:
    void SetTable(ActorRelationTable* newTable) { table = newTable; }
    ActorRelationTable* GetTable() const { return table; }
    void Clear();

    // False when the level has no place for another character. The first place is the player's.
    bool Register(Entity& entity);
    void RemoveParticipant(Entity& entity);
    // When a character dies or leaves: nobody but the player remembers it.
    void ForgetEntity(Entity& entity);

    // What `from` thinks of `to`; none when they never met.
    ActorRelation* FindRelation(const Entity& from, const Entity& to) const {
        return table ? table->Cell(from.participantIndex, to.participantIndex) : nullptr;
    }
    // They think of each other as their teams do.
    ActorRelation& CreateRecord(const Entity& from, const Entity& to);
    void SetRelationState(ActorRelation& relation, RelationState state) const;
    // Every character but the player.
    template <class Visit> void ForEachParticipant(const Visit& visit) const {
        for (int32_t i = 1; table && i < table->participantCount; ++i)
            if (Entity* entity = table->participants[static_cast<size_t>(i)]) visit(*entity);
    }
    // All whom the character regards like that.
    template <class Visit> void ForEachRelation(const Entity& from, RelationState state, const Visit& visit) const {
        for (int32_t i = 0; table && i < table->participantCount; ++i)
            if (ActorRelation* relation = table->Cell(from.participantIndex, i); relation && relation->state == state)
                visit(*relation);
    }

    // The player's command looks after all pairs by turns.
    void UpdateForPlayer(int32_t budget);
    // One notices the other: may warn it, turn against it, or go and see.
    void EvaluatePair(Entity& from, Entity& to, float distance);
    // The other takes over the quarrels of a friend.
    void UpdateRelatedPairs(Entity& from, Entity& other);

    void MakeHostile(Entity& entity, Entity& enemy);
    // A standing character of another side hears the player's shots.
    bool NoticePlayer(Entity& entity);
    // The nearest one it has a quarrel with becomes its enemy.
    bool ChooseEnemyFromRelations(Entity& entity);
    // Followers who were told to keep close don't run off after everybody.
    bool MayEngage(Entity& entity, const Entity& target);

private:
    bool HasPlaces(const Entity& a, const Entity& b) const;
    void TryEvaluatePair(Entity& from, Entity& to);
    void EvaluateNextPairs(int32_t budget);
    void TakeGroupAlong(Entity& entity, Entity& enemy);
    Entity* FindNearestEnemy(Entity& entity);

    ActorRelationTable* table = nullptr;
    int32_t pairCursorA = 0, pairCursorB = 0; // the pair whose turn is next
};

inline EntityPairTable& Pairs() {
    return *service<EntityPairTable>;
}
