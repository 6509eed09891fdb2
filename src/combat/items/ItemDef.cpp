/*
 * Describes what an item does when somebody takes it. GiveTo picks the handler for the item's
 * behaviour, which changes the player's belongings or health and returns false when he has no use
 * for it, leaving everything as it was. Limits depend on whether he carries the ammunition belt,
 * and on the highest skill a pickup holds fewer rounds. Names of models and sounds come from the
 * same definition.
 */
#include "combat/items/ItemDef.h"

#include "assets/sounds/ItemSounds.h"
#include "combat/items/ItemTable.h"
#include "combat/weapons/WeaponDef.h"
#include "combat/weapons/WeaponInHand.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/HudEvent.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "entities/Storyteller.h"

#include <algorithm>
#include <fmt/format.h>

namespace {

constexpr int32_t FullArmour = 100;

// An item held a number of times; false when that many are held.
bool Hold(int32_t& count, int32_t limit) {
    if (count >= limit) return false;
    ++count;
    return true;
}

bool TakeAmmunitionPack(PlayerBelongings& carried) {
    // Set before the loop, because LimitFor reads it: the rounds of this very pack may already
    // fill up to the belt's limit.
    carried.hasAmmunitionBelt = true;
    for (const ItemDef& rounds : ItemTable::items) {
        if (rounds.roundsInPickup == 0) continue;
        int32_t& held = carried.inventory[rounds.index];
        // With 190 held, 50 in a pickup and a limit of 200, the result is 200. The pack counts as
        // taken even if nothing fits.
        held = std::min(held + rounds.roundsInPickup, rounds.LimitFor(carried));
    }
    return true;
}

// What improves one handgun improves them all.
bool Improves(const ItemDef& upgrade, const ItemDef& weapon) {
    // An upgrade made for one handgun passes for any other. The lookup needs the upgrade's weapon
    // to be in the table.
    return weapon.index == upgrade.weapon ||
           (weapon.inHand->isHandgun && ItemTable::Find(upgrade.weapon)->inHand->isHandgun);
}

} // namespace

const ItemDef* ItemDef::Ammunition() const {
    return ItemTable::Find(ammunition);
}

int32_t ItemDef::LimitFor(const PlayerBelongings& carried) const {
    // The larger of the two, so the belt can't lower a limit.
    return carried.hasAmmunitionBelt ? std::max(limit, limitWithBelt) : limit;
}

int32_t ItemDef::RoundsGiven(int32_t count) const {
    // With a divisor of 2, 5 rounds become 2, and a single one stays 1 instead of turning into 0.
    return Game().skill == GameState::HighestSkill ? std::max(count / hardestDivisor, 1) : count;
}

int32_t ItemDef::TakenSound() const {
    // A sound of its own goes before the one for its behaviour.
    if (sound != 0) return sound;
    switch (behaviour) {
    case ItemBehaviour::Ammunition: return ItemSound::Ammunition;
    case ItemBehaviour::Health: return ItemSound::Healing;
    case ItemBehaviour::Money: return ItemSound::Money;
    case ItemBehaviour::Weapon:
    case ItemBehaviour::Upgrade: return ItemSound::Weapon;
    default: return ItemSound::Found;
    }
}

std::string ItemDef::PickupModel() const {
    return IsWeapon() ? fmt::format("models/weapons/{}/pickup.tri", name) : fmt::format("models/items/{}.tri", name);
}

std::string ItemDef::WeaponModel(std::string_view part) const {
    return fmt::format("models/weapons/{}/{}.trx", name, part);
}

bool ItemDef::GiveTo(PlayerCharacter& receiver, int32_t count) const {
    PlayerRecord& record = receiver.Record();
    switch (behaviour) {
    case ItemBehaviour::Ammunition: return TakeAmmunition(record, count);
    case ItemBehaviour::LightArmour: return TakeLightArmour(record);
    case ItemBehaviour::HeavyArmour: return TakeHeavyArmour(record);
    case ItemBehaviour::Health: return TakeHealth(receiver);
    case ItemBehaviour::Money: return TakeMoney(record, count);
    case ItemBehaviour::Held: return Hold(record.carried.inventory[index], limit);
    case ItemBehaviour::StoryItem:
        // An item that is refused must not be noted in the story, so the limit is checked first.
        if (!Hold(record.carried.inventory[index], limit)) return false;
        Story().Now().NoteItem(index);
        return true;
    case ItemBehaviour::AmmunitionPack: return TakeAmmunitionPack(record.carried);
    case ItemBehaviour::Upgrade: return TakeUpgrade(receiver);
    case ItemBehaviour::Weapon: return TakeWeapon(receiver, count);
    }
    return false;
}

void ItemDef::Announce(PlayerCharacter& player) const {
    constexpr float textDuration = 5.5f;
    PlayerRecord& record = player.Record();
    record.bonusAlpha = 0.25f;
    record.taken = {index, Level().levelTime + textDuration};
    ShowInHud(News::ItemTaken{index});
}

bool ItemDef::TakeAmmunition(PlayerRecord& record, int32_t count) const {
    // A weapon names its rounds through `ammunition`. An item without that entry is taken to be
    // the rounds themselves.
    const ItemDef& rounds = ammunition != 0 ? *Ammunition() : *this;
    int32_t& held = record.carried.inventory[rounds.index];
    int32_t most = rounds.LimitFor(record.carried);
    if (held == most) return false;
    // A count below 1 stands for the usual content of a pickup. The skill reduction applies to
    // both.
    const int32_t given = rounds.RoundsGiven(count < 1 ? rounds.roundsInPickup : count);
    // Added up in 64 bits, so that a huge count is cut to the limit instead of overflowing.
    held = static_cast<int32_t>(std::min<int64_t>(int64_t{held} + given, most));
    return true;
}

// A light piece mends the heavy one of its pair as long as there is one.
bool ItemDef::TakeLightArmour(PlayerRecord& record) const {
    const auto& inventory = record.carried.inventory;
    // The heavy piece must come right after its light one in the table. Taking heavy armour relies
    // on the same order.
    int32_t heavy = index + 1;
    if (inventory[index] == FullArmour || inventory[heavy] == FullArmour) return false;
    bool mendsHeavy = inventory[heavy] > 0;
    int32_t piece = mendsHeavy ? heavy : index;
    // Heavy armour at 60 goes to 85, and at 90 it stops at 100. Without any heavy armour, light
    // armour at 30 goes to 80.
    record.SetArmour(piece, std::min<float>(record.GetArmour(piece) + (mendsHeavy ? 25 : 50), FullArmour));
    return true;
}

bool ItemDef::TakeHeavyArmour(PlayerRecord& record) const {
    if (record.carried.inventory[index] == FullArmour) return false;
    // The light piece is emptied, so the two aren't worn together.
    record.SetArmour(index - 1, 0);
    record.SetArmour(index, FullArmour);
    return true;
}

bool ItemDef::TakeHealth(PlayerCharacter& receiver) const {
    bool complete = heals == Everything; // also brings down what is above the maximum
    // Full healing is refused at exactly the maximum and otherwise sets it, so 120 of 100 becomes
    // 100. A healing of 25 is refused from 100 up and takes 90 to 100.
    if (complete ? receiver.health == receiver.maxHealth : receiver.health >= receiver.maxHealth) return false;
    receiver.health =
        complete ? receiver.maxHealth : std::min(receiver.health + static_cast<float>(heals), receiver.maxHealth);
    return true;
}

bool ItemDef::TakeMoney(PlayerRecord& record, int32_t count) const {
    // A count of 0 stands for the item's own worth. A negative count takes money away, and the sum
    // is held within 32 bits.
    int32_t given = count != 0 ? count : worth;
    int64_t money = int64_t{record.carried.money} + given;
    record.carried.money = static_cast<int32_t>(std::clamp<int64_t>(money, INT32_MIN, INT32_MAX));
    return true;
}

// The weapon it belongs to is raised anew, so that it looks the part.
bool ItemDef::TakeUpgrade(PlayerCharacter& receiver) const {
    PlayerBelongings& carried = receiver.Record().carried;
    int32_t& charge = carried.inventory[index];
    // An upgrade that still has its full charge is refused. A partly used one is filled up, not
    // added to.
    if (charge == uses) return false;
    charge = uses;
    // Nothing is raised while the weapon is holstered or the upgrade belongs to another one.
    // Asking for the weapon already in hand is what makes it come up again.
    if (carried.weapon && !carried.holsteredWeapon && Improves(*this, *carried.weapon)) {
        carried.requestedWeapon = carried.weapon;
        HoldRequestedWeapon(receiver);
    }
    return true;
}
