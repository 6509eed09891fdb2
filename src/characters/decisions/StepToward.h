#pragma once

class Character;
class Entity;

// How characters take a step. Any may lead one into a trap that kills it, so what decides for it stops when CanGoOn
// says no.

inline constexpr float LongestStep = 32; // that a character takes at once

// Straight at the target if possible, else past what is in the way. False when it got nowhere, or only aside.
bool MoveTowardEntity(Character& character, Entity& target, float distance);
// Aside, past a comrade or a post that only just hides the enemy from its gun.
bool StepIntoView(Character& character, const Entity& enemy);
