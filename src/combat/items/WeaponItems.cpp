/*
 * Puts weapons and their rounds into the player's record and takes them out again. TakeWeapon
 * relies on GiveUnloadedTo, which may refuse a weapon that wears out while one is still held, and
 * then no rounds are given either.
 */
#include "combat/items/ItemDef.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/ItemIndex.h"
#include "entities/PlayerRecord.h"
#include "world/EntityWorld.h"

#include <algorithm>

// What taking and dropping a weapon means.

bool ItemDef::GiveUnloadedTo(PlayerCharacter& receiver) const {
    PlayerBelongings& carried = receiver.Record().carried;
    int32_t& held = carried.inventory[index];
    if (WearsOut() && held > 0) return false;
    const bool isNew = held == 0;
    held = uses;
    if (isNew && Ammunition() && carried.weapon != this) carried.NextWeapon() = this;
    return true;
}

bool ItemDef::TakeWeapon(PlayerCharacter& receiver, int32_t count) const {
    PlayerBelongings& carried = receiver.Record().carried;
    // Asked before GiveUnloadedTo, which fills the slot and would make a new weapon look like an
    // old one.
    const bool isNew = !carried.Has(index);
    if (!GiveUnloadedTo(receiver)) return false;
    const ItemDef* rounds = Ammunition();
    if (!rounds) return true;

    rounds->GiveTo(receiver, count);
    int32_t& loaded = carried.magazine[magazineSlot];
    int32_t& reserve = carried.inventory[rounds->index];
    if (isNew && loaded == 0) {
        // With 20 in reserve and a magazine of 8, 8 are loaded and 12 remain.
        loaded = std::min(reserve, magazineSize);
        reserve -= loaded;
    }
    return true;
}

void ItemDef::Drop(PlayerCharacter& player) const {
    if (!IsWeapon() || index == ItemIndex::Pipe) return;
    PlayerBelongings& carried = player.Record().carried;
    int32_t& held = carried.inventory[index];
    if ((carried.weapon == this || carried.requestedWeapon == this) && held == 1) return;
    // The slot is emptied after the entity exists, so a failed creation costs the player nothing.
    if (World().CreateItemEntity(player, name)) held = 0;
}
