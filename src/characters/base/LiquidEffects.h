#pragma once

class Character;

// Drowning, lava and slime, in each think of a character.
void ApplyLiquidEffects(Character& entity);
