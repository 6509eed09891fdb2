#pragma once

class Entity;

// Drowning, lava and slime, in each think of a character.
void ApplyLiquidEffects(Entity& entity);
