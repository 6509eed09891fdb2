#include "assets/sounds/SoundEventCatalogue.h"
#include "combat/items/ItemTable.h"
#include "combat/weapons/WeaponSystem.h"
#include "entities/ItemIndex.h"
#include "entities/MapDescriptor.h"
#include "entities/PlayerClient.h"
#include "foundation/Numbers.h"
#include "player/PlayerCommands.h"
#include "player/PlayerEntity.h"
#include "world/sound/SoundSystem.h"

#include <algorithm>
#include <initializer_list>
#include <optional>

namespace {

constexpr std::initializer_list<int32_t> Upgrades{ItemIndex::HairTrigger, ItemIndex::QuickLoader, ItemIndex::LongBarrel,
                                                  ItemIndex::RifleDrum};

void Give(PlayerEntity& player, std::initializer_list<int32_t> items) {
    for (int32_t index : items)
        ItemTable::GetByIndex(index)->Pickup(player, false, 0);
}

void GiveAll(PlayerEntity& player, int32_t itemFlags, int32_t count) {
    for (const ItemDef& item : ItemTable::items) {
        if (item.itemFlags & itemFlags) item.Pickup(player, false, count);
    }
}

bool IsSelectable(const PlayerPersistent& carried, const ItemDef& item) {
    return carried.inventory[item.index] != 0 && item.IsUsable() && (item.itemFlags & ItemFlag::Weapon);
}

bool IsInState(const PlayerClient& client, WeaponState state) {
    return client.weaponState == static_cast<int32_t>(state);
}

void DrawHolstered(PlayerEntity& player) {
    PlayerPersistent& carried = player.Client().persistent;
    carried.newWeapon = carried.holsteredWeapon;
    Weapons().ChangeWeapon(player);
    carried.holsteredWeapon = nullptr;
}

// Asks for every weapon on the way round to the current one, so that the last of them comes up.
template <class Candidate> void CycleWeapon(PlayerEntity& player, const Candidate& candidate) {
    PlayerClient& client = player.Client();
    PlayerPersistent& carried = client.persistent;
    if (carried.holsteredWeapon) {
        if (!Level().isInn) DrawHolstered(player);
        return;
    }
    const ItemDef* current = IsInState(client, WeaponState::Deactivating) ? carried.newWeapon : carried.weapon;
    if (!carried.weapon || !current) return;
    for (int32_t step = 1; step <= ItemTable::Count(); ++step) {
        const ItemDef* item = ItemTable::GetByIndex(candidate(current->index, step));
        if (!item || !IsSelectable(carried, *item)) continue;
        if (item == current && carried.newWeapon) return;
        // These hand over to what shares their key.
        if (item->index == ItemIndex::Pipe || item->index == ItemIndex::Knife) carried.newWeapon = item;
        else if (item->index != ItemIndex::QuietPistol) item->Use(player);
    }
}

} // namespace

void PlayerCommands::Grant(PlayerEntity& player, const Words& words) {
    constexpr int32_t muchAmmunition = 500;
    if (words.size() < 2) return;
    const std::string& name = words[1];
    bool hasAmount = words.size() > 2;
    std::optional<int32_t> parsed = hasAmount ? ParseInt32(words[2]) : 0;
    int32_t amount = std::max(parsed.value_or(0), 0);
    PlayerPersistent& carried = player.Client().persistent;

    if (name == "keys") {
        GiveAll(player, ItemFlag::Key, 0);
    } else if (name == "gear" || name == "kit") {
        Give(player, {ItemIndex::SteelVest, ItemIndex::SteelGreaves, ItemIndex::SteelHelmet});
    } else if (name == "items") {
        Give(player, Upgrades);
    } else if (name == "weapons") {
        GiveAll(player, ItemFlag::Weapon, 0);
    } else if (name == "ammo") {
        GiveAll(player, ItemFlag::Ammunition, muchAmmunition);
    } else if (!parsed) {
        return;
    } else if (name == "money") {
        int64_t money = int64_t{carried.money} + (hasAmount ? amount : 100);
        carried.money = static_cast<int32_t>(std::min<int64_t>(money, INT32_MAX));
        Sound().StartSoundAtEntity(SoundEventCatalogue::Entry(SoundEventCatalogue::LootSound), &player);
    } else if (name == "health" || name == "everything") {
        player.health = hasAmount ? static_cast<float>(amount) : player.maxHealth;
        if (name == "health") return;
        Give(player, Upgrades);
        GiveAll(player, ItemFlag::Weapon, 0);
        GiveAll(player, ItemFlag::Ammunition, muchAmmunition);
        GiveAll(player, ItemFlag::Armour, 0);
        Give(player, {ItemIndex::Lamp});
    } else if (const ItemDef* item = ItemTable::FindByPickupName(name)) {
        if (item->itemFlags & ItemFlag::Ammunition) item->Pickup(player, false, amount);
    }
}

void PlayerCommands::WieldByName(PlayerEntity& player, const Words& words) {
    if (words.size() != 2 && words.size() != 3) return;
    const ItemDef* item = ItemTable::FindByPickupName(words.size() == 2 ? words[1] : words[1] + ' ' + words[2]);
    PlayerPersistent& carried = player.Client().persistent;
    if (!item || !item->IsUsable() || carried.inventory[item->index] == 0) return;

    const ItemDef* holstered = carried.holsteredWeapon;
    const ItemDef* inHand = carried.weapon;
    if (holstered) {
        if (Level().isInn) return;
        if (item == holstered || item == inHand) { // it may still be on its way down
            carried.holsteredWeapon = item;
            DrawHolstered(player);
            return;
        }
        if (!inHand) carried.weapon = holstered;
        carried.holsteredWeapon = nullptr;
    }
    item->Use(player);
    if (holstered && !carried.newWeapon) { // it was refused: the holstered weapon stays where it was
        carried.weapon = inHand;
        carried.holsteredWeapon = holstered;
    } else if (!inHand && carried.newWeapon) { // nothing has to be lowered first
        Weapons().ChangeWeapon(player);
    }
}

void PlayerCommands::UseSelectedItem(PlayerEntity& player) {
    const ItemDef* item = ItemTable::GetByIndex(player.Client().persistent.selectedItem);
    if (item && item->IsUsable()) item->Use(player);
}

void PlayerCommands::NextWeapon(PlayerEntity& player) {
    CycleWeapon(player, [](int32_t current, int32_t step) { return (current + step) % ItemTable::Count() + 1; });
}

void PlayerCommands::PreviousWeapon(PlayerEntity& player) {
    CycleWeapon(player, [](int32_t current, int32_t step) {
        return (current + ItemTable::Count() - step) % ItemTable::Count();
    });
}

void PlayerCommands::SwitchToLastWeapon(PlayerEntity& player) {
    const PlayerPersistent& carried = player.Client().persistent;
    if (carried.weapon && carried.lastWeapon && IsSelectable(carried, *carried.lastWeapon)) {
        carried.lastWeapon->Use(player);
    }
}

void PlayerCommands::HolsterOrDraw(PlayerEntity& player) {
    PlayerClient& client = player.Client();
    PlayerPersistent& carried = client.persistent;
    if (Level().isInn) return;
    if (carried.holsteredWeapon) {
        if (!client.viewState.gunModel) DrawHolstered(player); // not while it is still being put away
    } else if (carried.weapon) {
        carried.holsteredWeapon = carried.weapon;
        carried.newWeapon = nullptr;
        client.weaponState = static_cast<int32_t>(WeaponState::Deactivating);
        player.renderFlags &= ~RenderFlag::Firing;
        ShowInHud({.kind = HudEventKind::HintObeyed, .text = "HINT_FRIGHTENED"});
    }
}

void PlayerCommands::ToggleWeaponHolster(PlayerEntity& player) {
    PlayerClient& client = player.Client();
    PlayerPersistent& carried = client.persistent;
    if (carried.holsteredWeapon || !carried.weapon) return;
    carried.holsteredWeapon = carried.weapon;
    client.viewState.gunModel = nullptr;
}

void PlayerCommands::RequestReload(PlayerEntity& player) {
    PlayerClient& client = player.Client();
    const PlayerPersistent& carried = client.persistent;
    // Asked for during a shot, it waits until the weapon is at rest; while one is lowered, the next is meant.
    const ItemDef* weapon = IsInState(client, WeaponState::Deactivating) ? carried.newWeapon : carried.weapon;
    const ItemDef* rounds = weapon ? ItemTable::FindByPickupName(weapon->ammoName) : nullptr;
    if (!rounds) return;
    bool isFull = carried.magazine[weapon->weaponSlot] == weapon->magazineSize;
    if (!isFull && carried.inventory[rounds->index] > 0) client.reloadRequested = true;
}
