#include "characters/quarrels/PlayerWeapon.h"

#include "combat/items/ItemDef.h"
#include "entities/Character.h"
#include "entities/PlayerRecord.h"

bool IsArmedPlayer(const Entity& entity) {
    const PlayerBelongings& carried = entity.Record().carried;
    return entity.isPlayer && !carried.holsteredWeapon && carried.weapon;
}

bool IsPlayerWithGun(const Entity& entity) {
    const ItemDef* weapon = entity.Record().carried.weapon;
    return entity.isPlayer && weapon && weapon->ammunition != 0;
}
