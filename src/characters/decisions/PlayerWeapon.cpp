/*
 * Answers what the player holds and whether others are after him. The first two read his
 * belongings; the third searches the characters for hunters close by.
 */
#include "characters/decisions/PlayerWeapon.h"

#include "combat/items/ItemDef.h"
#include "entities/Character.h"
#include "entities/PlayerRecord.h"
#include "entities/Sides.h"
#include "world/CharacterRelations.h"

bool IsArmedPlayer(const Entity& entity) {
    const PlayerBelongings& carried = entity.Record().carried;
    // A weapon in hand is enough, whether it uses ammunition or not.
    return entity.isPlayer && !carried.holsteredWeapon && carried.weapon;
}

bool IsPlayerWithGun(const Entity& entity) {
    const ItemDef* weapon = entity.Record().carried.weapon;
    // Unlike IsArmedPlayer this doesn't ask whether a weapon is holstered.
    return entity.isPlayer && weapon && weapon->ammunition != 0;
}

bool DefendsHimself(const Character& player, const Entity& witness) {
    constexpr float closeBy = 1000;
    return Relations().HasParticipant([&](const Character& hunter) {
        // Hunters of the witness's own side don't count.
        const bool isOther = hunter.side > Side::Player && hunter.side != witness.side;
        return isOther && hunter.enemy == &player && Distance(hunter.position, player.position) < closeBy;
    });
}
