#pragma once

class Character;
class Entity;
struct ItemDef;
struct Lines;

// What characters make of the weapon in the player's hand. Nobody else's weapon counts.

// Put away or not; none for anybody else.
const ItemDef* WeaponOfPlayer(const Entity& entity);
bool IsArmedPlayer(const Entity& entity);
// With one that needs ammunition, put away or not.
bool IsPlayerWithGun(const Entity& entity);

// Somebody tells the player to put it away. One speaks for all who stand around.
void SpeakOfWeapon(Character& speaker, const Lines& words);
bool WasWeaponSpokenOf();
