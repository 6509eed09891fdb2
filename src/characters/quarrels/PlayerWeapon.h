#pragma once

class Entity;
struct ItemDef;

// What characters make of the weapon in the player's hand. Nobody else's weapon counts.

// Put away or not; none for anybody else.
const ItemDef* WeaponOfPlayer(const Entity& entity);
bool IsArmedPlayer(const Entity& entity);
// With one that needs ammunition, put away or not.
bool IsPlayerWithGun(const Entity& entity);
