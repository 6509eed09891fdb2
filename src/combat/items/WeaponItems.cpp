#include "combat/items/ItemTable.h"
#include "combat/weapons/WeaponSystem.h"
#include "entities/Entity.h"
#include "entities/GameState.h"
#include "entities/ItemIndex.h"
#include "entities/PlayerClient.h"
#include "world/EntityWorld.h"

#include <algorithm>

// What taking, using and dropping a weapon means. The weapon system does the rest.

bool ItemDef::TakeWeapon(Entity& receiver, bool dropped, int32_t count) const {
    PlayerPersistent& carried = receiver.Client().persistent;
    int32_t& held = carried.inventory[index];
    bool isSingleCopy = amount > 1;
    if (isSingleCopy && held > 0) return false;
    bool isNew = held == 0;
    held = amount;
    const ItemDef* rounds = ItemTable::FindByPickupName(ammoName);
    if (!rounds) return true;

    if (!dropped) {
        rounds->Pickup(receiver, false, count < 1 ? rounds->quantity : count);
        int32_t& loaded = carried.magazine[weaponSlot];
        int32_t& reserve = carried.inventory[rounds->index];
        if (isNew && loaded == 0) {
            loaded = std::min(reserve, magazineSize);
            reserve -= loaded;
        }
    }
    if (isNew && carried.weapon != this) carried.NextWeapon() = this;
    return true;
}

// Pipe and knife share a key, and so do the two pistols. It changes from the one in hand to the other; the wheel names
// each of them.
const ItemDef* ItemDef::ChooseOfPair(const PlayerClient& client) const {
    const PlayerPersistent& carried = client.persistent;
    if (Game().choosingFromWheel && index != ItemIndex::Pistol) return this;
    int32_t inHand = carried.weapon ? carried.weapon->index : 0;
    auto other = [this](int32_t item) { return ItemTable::GetByIndex(item); };
    switch (index) {
    case ItemIndex::Pipe:
        if (carried.inventory[ItemIndex::Knife] != 0 && inHand != ItemIndex::Knife) return other(ItemIndex::Knife);
        return inHand == ItemIndex::Pipe ? nullptr : this;
    case ItemIndex::Knife: return inHand == ItemIndex::Knife ? other(ItemIndex::Pipe) : this;
    case ItemIndex::Pistol:
        if (inHand == ItemIndex::Pistol && !Game().choosingFromWheel)
            return carried.inventory[ItemIndex::QuietPistol] > 0 ? other(ItemIndex::QuietPistol) : nullptr;
        return carried.inventory[ItemIndex::Bullets] > 0 || carried.magazine[weaponSlot] > 0 ? this : nullptr;
    default: return other(ItemIndex::Pistol);
    }
}

void ItemDef::Use(Entity& player) const {
    if (behaviour != ItemBehaviour::Weapon) return;
    if (index > ItemIndex::QuietPistol) { // it has a key of its own
        Weapons().UseWeapon(player, *this);
        return;
    }
    PlayerClient& client = player.Client();
    if (const ItemDef* chosen = ChooseOfPair(client)) client.persistent.newWeapon = chosen;
}

void ItemDef::WeaponThink(Entity& player) const {
    switch (index) {
    case ItemIndex::Pipe: Weapons().PipeFrames(player); break;
    case ItemIndex::Knife: Weapons().KnifeFrames(player); break;
    case ItemIndex::Pistol: Weapons().PistolFrames(player); break;
    case ItemIndex::QuietPistol: Weapons().QuietPistolFrames(player); break;
    case ItemIndex::Shotgun: Weapons().ShotgunFrames(player); break;
    case ItemIndex::MachinePistol: Weapons().MachinePistolFrames(player); break;
    case ItemIndex::Rifle: Weapons().RifleFrames(player); break;
    case ItemIndex::GrenadeLauncher: Weapons().GrenadeLauncherFrames(player); break;
    case ItemIndex::RocketLauncher: Weapons().RocketLauncherFrames(player); break;
    case ItemIndex::Flamethrower: Weapons().FlamethrowerFrames(player); break;
    }
}

void ItemDef::Drop(Entity& player) const {
    if (behaviour != ItemBehaviour::Weapon || !IsDroppable()) return;
    PlayerPersistent& carried = player.Client().persistent;
    int32_t& held = carried.inventory[index];
    if ((carried.weapon == this || carried.newWeapon == this) && held == 1) return;
    if (World().CreateItemEntity(player, className)) held = 0;
}
