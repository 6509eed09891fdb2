#include "characters/decisions/PlayerWeapon.h"

#include "combat/items/ItemDef.h"
#include "entities/Entity.h"
#include "entities/PlayerClient.h"

bool IsArmedPlayer(const Entity& entity) {
    const PlayerPersistent& carried = entity.Client().persistent;
    return entity.isPlayer && !carried.holsteredWeapon && carried.weapon;
}

bool IsPlayerWithGun(const Entity& entity) {
    const ItemDef* weapon = entity.Client().persistent.weapon;
    return entity.isPlayer && weapon && !weapon->ammoName.empty();
}
