/*
 * Chooses the next weapon and puts it into the hand in two separate steps. UseWeapon and
 * SwitchToBestWeapon only write newWeapon; the weapon in hand stays until ChangeWeapon takes that
 * request over. ChangeWeapon then resets the state and the frames and has BuildViewModel assemble
 * the models. The request, the inventory and the magazines all live in the player's persistent
 * data, so the order is always request first, change afterwards.
 */
#include "assets/ModelCache.h"
#include "combat/items/ItemTable.h"
#include "combat/weapons/HeldWeapon.h"
#include "combat/weapons/WeaponSystem.h"
#include "combat/weapons/WeaponTable.h"
#include "entities/ItemIndex.h"

#include <fmt/format.h>

// Which weapon is in the hand, and what it is put together from.

namespace {

constexpr uint8_t AllMeshes = 0;
constexpr uint8_t NoMeshes = 3; // hides the two meshes that such a part has

// Part 0 is the main model and the numbered parts follow it: a partCount of 4 loads part1.trx to
// part3.trx. The caller must pass a weapon that has a row in the weapon table.
void BuildViewModel(PlayerViewState& view, const ItemDef& weapon, const PlayerPersistent& carried) {
    const WeaponRow& row = WeaponRowOf(weapon.index);
    std::string folder = fmt::format("models/weapons/weapon{}/", weapon.index);
    bool isUpgraded = row.upgradeItem != 0 && carried.inventory[static_cast<size_t>(row.upgradeItem)] != 0;
    std::string mainModel = isUpgraded ? folder + "upgraded.trx" : std::string(weapon.viewModel);
    Models().GetModelIndexAndEntry(mainModel, view.gunModel);

    // Clears the parts of the previous weapon, which may have had more of them, along with their
    // mesh masks.
    view.gunParts = {};
    view.gunParts[0].model = view.gunModel;
    for (int32_t i = 1; i < row.partCount; ++i)
        Models().GetModelIndexAndEntry(fmt::format("{}part{}.trx", folder, i), view.gunParts[i].model);
    if (weapon.index == ItemIndex::QuietPistol) {
        view.gunParts[1].hiddenMeshMask = NoMeshes;
        view.gunParts[2].hiddenMeshMask = AllMeshes;
        view.gunParts[3].hiddenMeshMask = NoMeshes;
    }
}

// Loaded, or enough of them in reserve for a shot.
bool HasRounds(const PlayerPersistent& carried, const ItemDef& weapon) {
    if (carried.magazine[static_cast<size_t>(weapon.weaponSlot)] > 0) return true;
    const ItemDef* ammo = ItemTable::FindByPickupName(weapon.ammoName);
    return ammo && carried.inventory[static_cast<size_t>(ammo->index)] >= std::max(weapon.quantity, 1);
}

} // namespace

void WeaponSystem::ChangeWeapon(Entity& player) {
    PlayerClient& client = player.Client();
    PlayerPersistent& carried = client.persistent;
    carried.lastWeapon = carried.weapon;
    // Taking the request also clears it; left in place, it would make the frame code lower the new
    // weapon again.
    carried.weapon = std::exchange(carried.newWeapon, nullptr);

    const ItemDef* weapon = carried.weapon;
    const ItemDef* ammo = weapon && !weapon->ammoName.empty() ? ItemTable::FindByPickupName(weapon->ammoName) : nullptr;
    // Index 0 stands for no ammunition, both for an empty hand and for a weapon without an
    // ammunition name.
    client.ammoIndex = ammo ? ammo->index : 0;
    if (!weapon) {
        client.viewState.gunModel = nullptr;
        return;
    }
    client.weaponState = static_cast<int32_t>(WeaponState::Activating);
    client.viewState.gunFrame = 0;
    // Both frames go to 0 together, so that the new model isn't blended from a frame of the old
    // one.
    player.renderSnapshot.viewModelFrame = 0;
    player.renderSnapshot.blendFromViewModelFrame = 0;
    client.lastShotNoisy = false;
    BuildViewModel(client.viewState, *weapon, carried);
}

void WeaponSystem::SwitchToBestWeapon(Entity& player) {
    constexpr int32_t bestFirst[] = {ItemIndex::GrenadeLauncher, ItemIndex::Rifle,         ItemIndex::Flamethrower,
                                     ItemIndex::RocketLauncher,  ItemIndex::MachinePistol, ItemIndex::Shotgun,
                                     ItemIndex::Pistol};
    PlayerPersistent& carried = player.Client().persistent;
    // The first weapon that is carried and has rounds wins, so the order of the list is the
    // ranking.
    for (int32_t index : bestFirst) {
        const ItemDef* weapon = ItemTable::GetByIndex(index);
        if (carried.inventory[static_cast<size_t>(index)] == 0 || !HasRounds(carried, *weapon)) continue;
        carried.newWeapon = weapon;
        return;
    }
    // The pipe is the last resort and is requested without a look at the inventory.
    bool hasKnife = carried.inventory[ItemIndex::Knife] != 0;
    carried.newWeapon = ItemTable::GetByIndex(hasKnife ? ItemIndex::Knife : ItemIndex::Pipe);
}

void WeaponSystem::UseWeapon(Entity& player, const ItemDef& weapon) {
    PlayerPersistent& carried = player.Client().persistent;
    // Compares addresses, so callers must pass the table's own definition and not a copy.
    if (&weapon == carried.weapon) return;
    // An item flagged as ammunition itself skips this test. For the others a single round in
    // reserve will do, which is less strict than HasRounds.
    if (!weapon.ammoName.empty() && !(weapon.itemFlags & ItemFlag::Ammunition)) {
        const ItemDef* ammo = ItemTable::FindByPickupName(weapon.ammoName);
        bool hasReserve = ammo && carried.inventory[static_cast<size_t>(ammo->index)] != 0;
        if (!hasReserve && carried.magazine[static_cast<size_t>(weapon.weaponSlot)] == 0) return;
    }
    carried.newWeapon = &weapon;
}
