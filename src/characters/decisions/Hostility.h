#pragma once

#include "foundation/Service.h"

#include <cstdint>

class Entity;
struct ActorRelation;

// How characters come to have enemies, and which of them they go for.
//
// Nearly every call that leaves here can bring about another one: whoever turns hostile may take a group along, and the
// story may answer with a death.
class Hostility {
public:
    // The player's command looks after all pairs by turns.
    void UpdateForPlayer(int32_t budget);
    // One notices the other: may warn it, turn against it, or go and see.
    void EvaluatePair(Entity& from, Entity& to, float distance);
    // The other takes over the quarrels of a friend.
    void UpdateRelatedPairs(Entity& from, Entity& other);

    void MakeHostile(Entity& entity, Entity& enemy);
    // The same for somebody who has waited out of sight: he has heard where the fight is.
    void JoinFight(Entity& entity, Entity& enemy);
    // A standing character of another side hears the player's shots.
    bool NoticePlayer(Entity& entity);
    // The nearest one it has a quarrel with becomes its enemy.
    bool ChooseEnemyFromRelations(Entity& entity);
    // Followers who were told to keep close don't run off after everybody.
    bool MayEngage(Entity& entity, const Entity& target);

private:
    void TryEvaluatePair(Entity& from, Entity& to);
    void EvaluateNextPairs(int32_t budget);
    void TakeGroupAlong(Entity& entity, Entity& enemy);
    static bool NeedsAMoment(Entity& entity, Entity& enemy, const ActorRelation& relation);
    Entity* FindNearestEnemy(Entity& entity);

    int32_t selfCursor = 0, otherCursor = 0; // the pair whose turn is next
};

// Whatever timid people of no side feel, they do nothing until they are hurt, and bystanders not even then.
bool IsHarmless(const Entity& entity);

// While a film runs, the player's side takes no part in what happens around it, and nobody hunts it.
bool WatchesFilm(const Entity& entity);

inline Hostility& Quarrels() {
    return The<Hostility>();
}
