/*
 * Clears the player's data at three depths: the view, what he carries, and what belongs to one
 * level. Armour is held twice, as a fractional field and as a whole count in the inventory, and
 * SetArmour writes both.
 */
#include "entities/PlayerClient.h"

#include "entities/Character.h"
#include "entities/GameState.h"
#include "foundation/Numbers.h"

#include <cmath>

void PlayerViewState::Reset() {
    // Copied out first, since the assignment below resets the whole struct.
    PlayerMoveState keptMoveState = moveState;
    *this = {};
    moveState = keptMoveState;
    fov = 90;
}

void PlayerPersistent::Reset() {
    const ItemDef* keptExitWeapon = exitWeapon;
    *this = {};
    exitWeapon = keptExitWeapon;
}

void PlayerClient::ResetForLevel() {
    deathYaw = 0;
    weaponKickTime = damagePitch = damageRoll = damageKickTime = 0;
    kickOrigin = kickAngles = damageFrom = damageBlend = {};
    damageAlpha = bonusAlpha = 0;
    bobTime = respawnTime = 0;
    film = nullptr;
    takenItem = lastWord = 0;
    fallValue = fallTime = 0;
    RemoveArmour();
}

bool IsFilmRunning() {
    return Player() && Player()->Client().film;
}

void PlayerClient::RemoveArmour() {
    for (int32_t item = FirstArmourItem; item < FirstArmourItem + 6; ++item)
        SetArmour(item, 0);
}

// Must follow the item numbers from FirstArmourItem on, since SetArmour indexes it by the
// difference.
float PlayerClient::*const PlayerClient::ArmourFields[6] = {
    &PlayerClient::lightHeadArmour,  &PlayerClient::heavyHeadArmour, &PlayerClient::lightTorsoArmour,
    &PlayerClient::heavyTorsoArmour, &PlayerClient::lightLegArmour,  &PlayerClient::heavyLegArmour,
};

void PlayerClient::SetArmour(int32_t item, float value) {
    this->*ArmourFields[item - FirstArmourItem] = value;
    // Rounded up, so a piece with 0.2 left still counts as 1.
    persistent.inventory[item] = ToInt32(std::ceil(value));
}
