#include "combat/items/ItemDef.h"
#include "entities/Storyteller.h"

#include "combat/items/ItemTable.h"
#include "combat/weapons/WeaponSystem.h"
#include "entities/Entity.h"
#include "entities/GameState.h"
#include "entities/HudStat.h"
#include "entities/ItemIndex.h"
#include "entities/MapDescriptor.h"
#include "entities/PlayerClient.h"

#include <algorithm>

namespace {

constexpr int32_t FullArmour = 100;

// An item held a number of times; false when that many are held.
bool Hold(int32_t& count, int32_t limit) {
    if (count >= limit) return false;
    ++count;
    return true;
}

bool TakeAmmunitionPack(PlayerPersistent& carried) {
    constexpr int32_t raisedLimits[] = {300, 200, 100, 15, 300, 120};
    for (int32_t kind = 1; kind <= 6; ++kind) {
        int32_t& limit = carried.AmmoLimit(kind);
        limit = std::max(limit, raisedLimits[kind - 1]);
    }
    for (int32_t index : {ItemIndex::Cartridges, ItemIndex::Bullets, ItemIndex::Fuel, ItemIndex::Grenades,
                          ItemIndex::Rockets, ItemIndex::Shells}) {
        const ItemDef& rounds = *ItemTable::GetByIndex(index);
        int32_t& held = carried.inventory[index];
        held = std::min(held + rounds.quantity, carried.AmmoLimit(rounds.ammoKind));
    }
    return true;
}

} // namespace

bool ItemDef::Pickup(Entity& receiver, bool dropped, int32_t count) const {
    PlayerClient& client = receiver.Client();
    switch (behaviour) {
    case ItemBehaviour::Ammunition: return TakeAmmunition(client, count);
    case ItemBehaviour::LightArmour: return TakeLightArmour(client);
    case ItemBehaviour::HeavyArmour: return TakeHeavyArmour(client);
    case ItemBehaviour::Health: return TakeHealth(receiver);
    case ItemBehaviour::Money: return TakeMoney(client, count);
    case ItemBehaviour::Held: return Hold(client.persistent.inventory[index], amount);
    case ItemBehaviour::StoryItem:
        if (!Hold(client.persistent.inventory[index], amount)) return false;
        Story().Now().NoteItem(receiver, index);
        return true;
    case ItemBehaviour::AmmunitionPack: return TakeAmmunitionPack(client.persistent);
    case ItemBehaviour::Upgrade: return TakeUpgrade(receiver);
    case ItemBehaviour::Weapon: return TakeWeapon(receiver, dropped, count);
    }
    return false;
}

void ItemDef::Announce(Entity& player) const {
    constexpr float textDuration = 5.5f;
    PlayerClient& client = player.Client();
    client.bonusAlpha = 0.25f;
    client.viewState.stats[HudStat::NoticeText] = HudStat::FirstItemNotice + index;
    client.messageTime = Level().levelTime + textDuration;
    ShowInHud({.kind = HudEventKind::ItemTaken, .number = index});
}

bool ItemDef::TakeAmmunition(PlayerClient& client, int32_t count) const {
    const ItemDef& rounds = index == ItemIndex::Magazines ? *ItemTable::GetByIndex(ItemIndex::Bullets) : *this;
    int32_t& held = client.persistent.inventory[rounds.index];
    int32_t limit = client.persistent.AmmoLimit(ammoKind);
    if (held == limit) return false;
    int32_t given = count < 1 ? rounds.quantity : count;
    if (Game().skill == GameState::HighestSkill) given = std::max(given / amount, 1);
    held = static_cast<int32_t>(std::min<int64_t>(int64_t{held} + given, limit));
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

bool ItemDef::TakeHealth(Entity& receiver) const {
    bool complete = amount == 0; // also brings down what is above the maximum
    if (complete ? receiver.health == receiver.maxHealth : receiver.health >= receiver.maxHealth) return false;
    receiver.health =
        complete ? receiver.maxHealth : std::min(receiver.health + static_cast<float>(amount), receiver.maxHealth);
    return true;
}

bool ItemDef::TakeMoney(PlayerClient& client, int32_t count) const {
    int32_t given = count != 0 ? count : amount;
    int64_t money = int64_t{client.persistent.money} + given;
    client.viewState.stats[HudStat::AmountTaken] = given;
    client.persistent.money = static_cast<int32_t>(std::clamp<int64_t>(money, INT32_MIN, INT32_MAX));
    return true;
}

// The weapon it belongs to is raised anew, so that it looks the part.
bool ItemDef::TakeUpgrade(Entity& receiver) const {
    PlayerPersistent& carried = receiver.Client().persistent;
    int32_t& charge = carried.inventory[index];
    if (charge == amount) return false;
    charge = amount;
    int32_t inHand = carried.weapon && !carried.holsteredWeapon ? carried.weapon->index : 0;
    bool isPistol = inHand == ItemIndex::Pistol || inHand == ItemIndex::QuietPistol;
    if (index == ItemIndex::RifleDrum ? inHand == ItemIndex::Rifle : isPistol) {
        carried.newWeapon = carried.weapon;
        Weapons().ChangeWeapon(receiver);
    }
    return true;
}
