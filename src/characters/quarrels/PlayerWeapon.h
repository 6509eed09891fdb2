#pragma once

class Entity;

// What characters make of the weapon in the player's hand. Nobody else's weapon counts.

bool IsArmedPlayer(const Entity& entity);
// With one that needs ammunition, put away or not.
bool IsPlayerWithGun(const Entity& entity);
