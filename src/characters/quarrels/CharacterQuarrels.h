#pragma once

#include "foundation/Service.h"

#include <cstdint>

class Character;
class Entity;
struct Relation;

// How characters come to have enemies, and which of them they go for.
//
// Nearly every call that leaves here can bring about another one: whoever turns hostile may take a group along, and the
// story may answer with a death.
class CharacterQuarrels {
public:
    // With each of the player's steps everybody looks for him, and by turns for so many pairs of others.
    void LookRound(int32_t budget);
    // One notices the other: may warn it, turn against it, or go and see.
    void EvaluatePair(Character& from, Character& to, float distance);
    // The other takes over the quarrels of a friend.
    void ShareQuarrels(Character& from, Character& other);

    void MakeHostile(Character& entity, Character& enemy);
    // Over the weapon in the player's hand, and nothing else: until it is put away.
    void FightWeapon(Character& entity, Character& player);
    // Whoever leads its enemy is one too. If he was before, that is no new reason.
    void FightLeaderOf(Character& entity, const Character& enemy);
    // With the player also with those who follow him.
    void MakePeace(Character& entity, Character& enemy);
    // As MakeHostile for somebody who has waited out of sight: he has heard where the fight is.
    void JoinFight(Character& entity, Character& enemy);
    // A standing character of another side hears the player's shots.
    bool HearPlayer(Character& entity);
    // The nearest one it has a quarrel with becomes its enemy.
    bool ChooseEnemyFromRelations(Character& entity);
    // Followers who were told to keep close don't run off after everybody.
    bool MayEngage(Character& entity, const Entity& target);

private:
    void LookFor(Character& from, Character& to);
    void LookRoundByTurns(int32_t budget);
    void TakeGroupAlong(Character& entity, Character& enemy);
    static bool NeedsAMoment(Character& entity, Character& enemy, const Relation& relation);
    Character* FindNearestEnemy(Character& entity);

    int32_t selfCursor = 0, otherCursor = 0; // the pair whose turn is next
};

// Whoever minds a drawn weapon only points his own at the player for a while: that one may still put it away.
bool IsStillAiming(const Character& entity);

// Fast enough to be noticed by those who look elsewhere.
bool IsRunning(const Entity& other);

// While a film runs, the player's side takes no part in what happens around it, and nobody hunts it.
bool WatchesFilm(const Entity& entity);

inline CharacterQuarrels& Quarrels() {
    return The<CharacterQuarrels>();
}
