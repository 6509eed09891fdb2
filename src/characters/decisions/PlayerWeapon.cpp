#include "characters/decisions/PlayerWeapon.h"

#include "combat/items/ItemDef.h"
#include "entities/Character.h"
#include "entities/PlayerClient.h"
#include "entities/Sides.h"
#include "world/CharacterRelations.h"

bool IsArmedPlayer(const Entity& entity) {
    const PlayerPersistent& carried = entity.Client().persistent;
    return entity.isPlayer && !carried.holsteredWeapon && carried.weapon;
}

bool IsPlayerWithGun(const Entity& entity) {
    const ItemDef* weapon = entity.Client().persistent.weapon;
    return entity.isPlayer && weapon && weapon->ammunition != 0;
}

bool DefendsHimself(const Character& player, const Entity& witness) {
    constexpr float closeBy = 1000;
    bool isHunted = false;
    Relations().ForEachParticipant([&](const Character& hunter) {
        const bool isOther = hunter.team > Team::Player && hunter.team != witness.team;
        isHunted |= isOther && hunter.enemy == &player && Distance(hunter.position, player.position) < closeBy;
    });
    return isHunted;
}
