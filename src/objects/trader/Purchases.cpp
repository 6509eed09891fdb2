/*
 * Decides whether the player may have the offer the menu is on, and hands it over once it is paid
 * for. Trader::Confirm asks ValidateSelection first; a yes there leaves the purchase pending, and
 * a second confirmation goes to Buy, which looks at the price and calls GiveSelectedItem. The
 * checks speak the trader's answer themselves, and none of them looks at the purse.
 */
#include "combat/items/ItemDef.h"
#include "entities/Character.h"
#include "entities/ItemIndex.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "foundation/RandomNumbers.h"
#include "objects/trader/Trader.h"

// Selling.

bool Trader::HasInStore(const TraderOffer& offer) const {
    return IsOnOffer(Level().chapter, shop, offer);
}

bool Trader::ValidateSelection(PlayerCharacter& player) {
    int32_t row = category - 1;
    if (!HasChosenInStore()) {
        SayOneOfTwo(Reply, NotInStore);
        return false;
    }
    // Healing has no case of its own: it takes the default and is judged below by health alone.
    switch (row) {
    case TraderCategory::Weapons: return ValidateWeapon(player);
    case TraderCategory::Upgrades: return ValidateUpgrade(player);
    case TraderCategory::Ammunition:
    case TraderCategory::HeavyAmmunition: return ValidateAmmunition(player);
    case TraderCategory::Armour: return ValidateArmour(player);
    default: break;
    }
    bool isHurt = player.health != player.maxHealth;
    if (isHurt) Say(HealingOffer, place == 1 ? 0 : 1);
    else Say(Reply, IsHealthy);
    return isHurt;
}

bool Trader::ValidateWeapon(const PlayerCharacter& player) {
    if (player.Record().carried.Has(Selected().Item()->index)) {
        SayOneOfTwo(Reply, HasIt);
        return false;
    }
    Say(Browsing, Random().RandomInt(9));
    return true;
}

// Parts for guns that one has. The quiet pistol lies among those for the other.
bool Trader::ValidateUpgrade(const PlayerCharacter& player) {
    constexpr int32_t needsGun = 4;
    const ItemDef& part = *Selected().Item();
    // A part needs the gun its `weapon` refers to; an entry that is itself a weapon needs the
    // pistol instead.
    if (!player.Record().carried.Has(part.IsWeapon() ? ItemIndex::Pistol : part.weapon)) {
        SayOneOfTwo(Upgrade, needsGun);
        return false;
    }
    if (player.Record().carried.Has(Selected().Item()->index)) {
        SayOneOfTwo(Reply, HasIt);
        return false;
    }
    SayOneOfTwo(Upgrade, Selected().praise);
    return true;
}

bool Trader::ValidateAmmunition(PlayerCharacter& player) {
    const ItemDef& rounds = *Selected().Item();
    PlayerBelongings& carried = player.Record().carried;
    // One round below the limit the whole quantity is still sold.
    if (carried.inventory[rounds.index] >= rounds.LimitFor(carried)) {
        Say(Reply, HasEnough);
        return false;
    }
    SayOneOfTwo(Ammunition, Selected().praise);
    return true;
}

// It comes in pairs, a light piece and the heavy one after it. Each is full at 100.
bool Trader::ValidateArmour(const PlayerCharacter& player) {
    constexpr int32_t full = 100;
    const auto& carried = player.Record().carried.inventory;
    auto isFull = [&](int32_t item) { return carried[item] == full; };
    const ItemDef& piece = *Selected().Item();
    bool isLight = piece.behaviour == ItemBehaviour::LightArmour;
    // Relies on the heavy piece having the next item index. With the light piece at 60 and the
    // heavy one at 100 the light one is refused; with both at 60 it is sold.
    if (isFull(piece.index) || (isLight && isFull(piece.index + 1))) {
        Say(Reply, HasIt);
        return false;
    }
    SayOneOfTwo(Armour, Selected().praise);
    return true;
}

void Trader::GiveSelectedItem(PlayerCharacter& player) {
    const ItemDef* item = Selected().Item();
    item->GiveTo(player, Selected().quantity);
    if (item->IsWeapon()) player.Record().carried.NextWeapon() = item;
    item->Announce(player);
    PlayerRecord& record = player.Record();
    record.bonusAlpha = 0; // that is for what lies about
    if (category - 1 != TraderCategory::Healing) record.taken.shownUntil = Level().levelTime + 2;
}
