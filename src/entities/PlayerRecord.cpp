#include "entities/PlayerRecord.h"

#include "entities/Character.h"
#include "entities/GameState.h"
#include "foundation/Numbers.h"

#include <cmath>

void PlayerViewState::Reset() {
    PlayerMoveState keptMoveState = moveState;
    *this = {};
    moveState = keptMoveState;
    fieldOfView = 90;
}

void PlayerBelongings::Reset() {
    const ItemDef* keptExitWeapon = exitWeapon;
    *this = {};
    exitWeapon = keptExitWeapon;
}

void PlayerRecord::ResetForLevel() {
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
    return Player() && Player()->Record().film;
}

void PlayerRecord::RemoveArmour() {
    for (int32_t item = FirstArmourItem; item < FirstArmourItem + 6; ++item)
        SetArmour(item, 0);
}

float PlayerRecord::*const PlayerRecord::ArmourFields[6] = {
    &PlayerRecord::lightHeadArmour,  &PlayerRecord::heavyHeadArmour, &PlayerRecord::lightTorsoArmour,
    &PlayerRecord::heavyTorsoArmour, &PlayerRecord::lightLegArmour,  &PlayerRecord::heavyLegArmour,
};

void PlayerRecord::SetArmour(int32_t item, float value) {
    this->*ArmourFields[item - FirstArmourItem] = value;
    carried.inventory[item] = ToInt32(std::ceil(value));
}
