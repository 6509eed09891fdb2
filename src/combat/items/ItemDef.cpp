#include "combat/items/ItemDef.h"

#include "assets/sounds/ItemSounds.h"
#include "combat/items/ItemTable.h"
#include "combat/weapons/WeaponSystem.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/ItemIndex.h"
#include "entities/MapDescriptor.h"
#include "entities/PlayerClient.h"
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

bool TakeAmmunitionPack(PlayerPersistent& carried) {
    for (const ItemDef& rounds : ItemTable::items) {
        if (rounds.limitKind == 0) continue;
        int32_t& limit = carried.AmmoLimit(rounds.limitKind);
        limit = std::max(limit, rounds.limitWithBelt);
        int32_t& held = carried.inventory[rounds.index];
        held = std::min(held + rounds.roundsInPickup, limit);
    }
    return true;
}

} // namespace

const ItemDef* ItemDef::Ammunition() const {
    return ItemTable::Find(ammunition);
}

int32_t ItemDef::TakenSound() const {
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

bool ItemDef::GiveTo(Character& receiver, int32_t count) const {
    PlayerClient& client = receiver.Client();
    switch (behaviour) {
    case ItemBehaviour::Ammunition: return TakeAmmunition(client, count);
    case ItemBehaviour::LightArmour: return TakeLightArmour(client);
    case ItemBehaviour::HeavyArmour: return TakeHeavyArmour(client);
    case ItemBehaviour::Health: return TakeHealth(receiver);
    case ItemBehaviour::Money: return TakeMoney(client, count);
    case ItemBehaviour::Held: return Hold(client.persistent.inventory[index], limit);
    case ItemBehaviour::StoryItem:
        if (!Hold(client.persistent.inventory[index], limit)) return false;
        Story().Now().NoteItem(receiver, index);
        return true;
    case ItemBehaviour::AmmunitionPack: return TakeAmmunitionPack(client.persistent);
    case ItemBehaviour::Upgrade: return TakeUpgrade(receiver);
    case ItemBehaviour::Weapon: return TakeWeapon(receiver, count);
    }
    return false;
}

void ItemDef::Announce(Character& player) const {
    constexpr float textDuration = 5.5f;
    PlayerClient& client = player.Client();
    client.bonusAlpha = 0.25f;
    client.takenItem = index;
    client.messageTime = Level().levelTime + textDuration;
    ShowInHud({.kind = HudEventKind::ItemTaken, .number = index});
}

bool ItemDef::TakeAmmunition(PlayerClient& client, int32_t count) const {
    const ItemDef& rounds = ammunition != 0 ? *Ammunition() : *this;
    int32_t& held = client.persistent.inventory[rounds.index];
    int32_t most = client.persistent.AmmoLimit(rounds.limitKind);
    if (held == most) return false;
    int32_t given = count < 1 ? rounds.roundsInPickup : count;
    if (Game().skill == GameState::HighestSkill) given = std::max(given / rounds.hardestDivisor, 1);
    held = static_cast<int32_t>(std::min<int64_t>(int64_t{held} + given, most));
    return true;
}

// A light piece mends the heavy one of its pair as long as there is one.
bool ItemDef::TakeLightArmour(PlayerClient& client) const {
    const auto& inventory = client.persistent.inventory;
    int32_t heavy = index + 1;
    if (inventory[index] == FullArmour || inventory[heavy] == FullArmour) return false;
    bool mendsHeavy = inventory[heavy] > 0;
    int32_t piece = mendsHeavy ? heavy : index;
    client.SetArmour(piece, std::min<float>(client.GetArmour(piece) + (mendsHeavy ? 25 : 50), FullArmour));
    return true;
}

bool ItemDef::TakeHeavyArmour(PlayerClient& client) const {
    if (client.persistent.inventory[index] == FullArmour) return false;
    client.SetArmour(index - 1, 0);
    client.SetArmour(index, FullArmour);
    return true;
}

bool ItemDef::TakeHealth(Character& receiver) const {
    bool complete = heals == Everything; // also brings down what is above the maximum
    if (complete ? receiver.health == receiver.maxHealth : receiver.health >= receiver.maxHealth) return false;
    receiver.health =
        complete ? receiver.maxHealth : std::min(receiver.health + static_cast<float>(heals), receiver.maxHealth);
    return true;
}

bool ItemDef::TakeMoney(PlayerClient& client, int32_t count) const {
    int32_t given = count != 0 ? count : worth;
    int64_t money = int64_t{client.persistent.money} + given;
    client.persistent.money = static_cast<int32_t>(std::clamp<int64_t>(money, INT32_MIN, INT32_MAX));
    return true;
}

// The weapon it belongs to is raised anew, so that it looks the part.
bool ItemDef::TakeUpgrade(Character& receiver) const {
    PlayerPersistent& carried = receiver.Client().persistent;
    int32_t& charge = carried.inventory[index];
    if (charge == uses) return false;
    charge = uses;
    int32_t inHand = carried.weapon && !carried.holsteredWeapon ? carried.weapon->index : 0;
    if (inHand == weapon || (inHand == ItemIndex::QuietPistol && weapon == ItemIndex::Pistol)) {
        carried.newWeapon = carried.weapon;
        Weapons().ChangeWeapon(receiver);
    }
    return true;
}
