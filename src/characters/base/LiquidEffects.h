#pragma once

class Character;
class Entity;

// Drowning, lava and slime, in each think of a character.
void ApplyLiquidEffects(Character& entity);
