#pragma once

#include <cstdint>

struct ItemDef;
struct PlayerBelongings;
class PlayerCharacter;
struct PlayerRecord;
struct PlayerViewState;

// What the weapon in the player's hand is doing; PlayerRecord::weaponState.
enum class WeaponState : int32_t {
    None = 0,
    Ready = 1,
    Activating = 2,
    Deactivating = 3,
    Firing = 4,
    Reloading = 5,
    WeaponDriven = 6, // an animation that the shotgun starts and ends by itself
};

// Moves the weapon in hand on by one frame, ten times a second at most.
void ThinkWeapon(PlayerCharacter& player);
bool IsWeaponDue(const PlayerRecord& record);
// The models of one that he carries.
void BuildHeldWeapon(PlayerViewState& view, const ItemDef& weapon, const PlayerBelongings& carried);

// A requested weapon, PlayerBelongings::requestedWeapon, comes into the hand as soon as the other one is lowered.

// Unless it is in hand or empty.
void RequestWeapon(PlayerCharacter& player, const ItemDef& weapon);
// The best one that still has ammunition.
void RequestBestWeapon(PlayerCharacter& player);
// At once; the hand is empty if none is requested.
void HoldRequestedWeapon(PlayerCharacter& player);
