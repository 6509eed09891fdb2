#pragma once

#include <cstdint>

class Character;
class Entity;

// Whether a fighter seeks cover instead of pressing on.

// For Hunt::holdsOutUntil: looks for no cover any more until it has attacked.
inline constexpr float HoldsOutUntilAttack = 99999;

// What an enemy does, and how much health somebody needs to stand up to it: so much for each degree of boldness that he
// lacks.
enum class Threat : int32_t { LooksAway = 8, Looks = 13, Aims = 18 };
Threat ThreatOf(const Entity& enemy, const Character& character);
float HealthNeeded(const Character& character, Threat threat);

// Whether the character takes cover instead of attacking; it has a goal then.
bool TakeCover(Character& character);
