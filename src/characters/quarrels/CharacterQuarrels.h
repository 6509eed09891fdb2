#pragma once

#include <cstdint>

class Character;
class Entity;

// How characters come to have enemies, and which of them they go for.
//
// Nearly every call that leaves here can bring about another one: whoever turns hostile may take a group along, and the
// story may answer with a death.

// --- Beginning and end of a quarrel

void MakeHostile(Character& entity, Character& enemy);
// The same for somebody who has waited out of sight: he has heard where the fight is.
void JoinFight(Character& entity, Character& enemy);
// Over the weapon in the player's hand, and nothing else: until it is put away.
void FightWeapon(Character& entity, Character& player);
// Whoever leads its enemy is one too. If he was before, that is no new reason.
void FightLeaderOf(Character& entity, const Character& enemy);
// The other takes over the quarrels of a friend.
void ShareQuarrels(Character& from, Character& other);
// With the player also with those who follow him.
void MakePeace(Character& entity, Character& enemy);

// While a film runs, the player's side takes no part in what happens around it, and nobody hunts it.
bool WatchesFilm(const Entity& entity);

// --- Who becomes aware of whom (NoticingOthers.cpp, PairEvaluation.cpp)

// With each of the player's steps everybody looks for him, and by turns for so many pairs of others.
void LookRound(int32_t budget);
// One notices the other: may warn it, turn against it, or go and see.
void EvaluatePair(Character& from, Character& to, float distance);
// A standing character of another side hears the player's shots.
bool HearPlayer(Character& entity);
// Fast enough to be noticed by those who look elsewhere.
bool IsRunning(const Entity& other);

// --- Whom it goes for (EnemyChoice.cpp)

// The nearest one it has a quarrel with becomes its enemy.
bool ChooseEnemyFromRelations(Character& entity);
// Followers who were told to keep close don't run off after everybody.
bool MayEngage(Character& entity, const Entity& target);
