#include "characters/quarrels/PlayerWeapon.h"

#include "combat/items/ItemDef.h"
#include "entities/Character.h"
#include "entities/PlayerRecord.h"

const ItemDef* WeaponOfPlayer(const Entity& entity) {
    const PlayerCharacter* player = entity.AsPlayer();
    return player ? player->Record().carried.weapon : nullptr;
}

bool IsArmedPlayer(const Entity& entity) {
    return WeaponOfPlayer(entity) && !entity.AsPlayer()->Record().carried.holsteredWeapon;
}

bool IsPlayerWithGun(const Entity& entity) {
    const ItemDef* weapon = WeaponOfPlayer(entity);
    return weapon && weapon->ammunition != 0;
}
