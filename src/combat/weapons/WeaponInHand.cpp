/*
 * Runs the weapon in the player's hand through the functions stored in its definition. ThinkWeapon
 * checks the time, the player and the hand, and then hands a HeldWeapon to the weapon's think.
 * RequestWeapon and RequestBestWeapon only fill requestedWeapon, and HoldRequestedWeapon makes the
 * change and has BuildHeldWeapon load the models. All of them work on the belongings in the
 * player's record.
 */
#include "combat/weapons/WeaponInHand.h"

#include "assets/ModelCache.h"
#include "combat/items/ItemTable.h"
#include "combat/weapons/HeldWeapon.h"
#include "entities/Character.h"
#include "entities/ItemIndex.h"
#include "entities/LevelRecord.h"

#include <fmt/format.h>

// The weapon must have an inHand definition, which is read unchecked. Its partCount includes the
// main model, so 3 means that model plus part1 and part2.
void BuildHeldWeapon(PlayerViewState& view, const ItemDef& weapon, const PlayerBelongings& carried) {
    const int32_t upgrade = weapon.inHand->upgradeItem;
    bool isUpgraded = upgrade != 0 && carried.Has(upgrade);
    view.heldModel = Models().Load(weapon.WeaponModel(isUpgraded ? "upgraded" : "view"));

    view.heldParts = {};
    view.heldParts[0].model = view.heldModel;
    for (int32_t i = 1; i < weapon.inHand->partCount; ++i)
        view.heldParts[i].model = Models().Load(weapon.WeaponModel(fmt::format("part{}", i)));
}

// Weapons with ammunition 0 need none and always pass. Otherwise one loaded round is enough, while
// the reserve must cover roundsOfShot.
bool HasShotLeft(const PlayerBelongings& carried, const ItemDef& weapon) {
    if (weapon.ammunition == 0 || carried.magazine[weapon.magazineSlot] > 0) return true;
    return carried.inventory[weapon.ammunition] >= weapon.roundsOfShot;
}

bool IsWeaponDue(const PlayerRecord& record) {
    constexpr float tolerance = 0.001f; // as all thinks have
    // The times are sums of floats, and 0.1 has no exact float. Without the tolerance a tiny
    // excess would put the think off to a later frame.
    return record.nextWeaponThink <= Level().levelTime + tolerance;
}

void ThinkWeapon(PlayerCharacter& player) {
    PlayerRecord& record = player.Record();
    PlayerBelongings& carried = record.carried;
    if (!IsWeaponDue(record)) return;
    record.nextWeaponThink = Level().levelTime + 0.1f;
    player.drawn.flags &= ~DrawFlag::Firing;

    // Comes before the test for places that keep weapons away, so the dead lose theirs there too.
    if (!player.IsAlive()) {
        carried.requestedWeapon = nullptr;
        HoldRequestedWeapon(player);
        return;
    }
    if (Level().KeepsWeaponsAway()) return;
    if (!carried.weapon) {
        bool attacks = (record.buttons | record.latchedButtons) & UserButton::Attack;
        if (!carried.holsteredWeapon || !attacks) return;
        // Without this the press that draws the weapon would still be latched at the next think.
        record.latchedButtons &= ~UserButton::Attack; // this press only draws
        carried.requestedWeapon = std::exchange(carried.holsteredWeapon, nullptr);
        HoldRequestedWeapon(player);
        return;
    }
    // The think may change the kick, so the old values are kept to tell whether its time has to
    // start again.
    Vector3 angles = record.weaponKick.angles, origin = record.weaponKick.origin;
    HeldWeapon held(player);
    held.weapon.think(held);
    if (!Identical(angles, record.weaponKick.angles) || !Identical(origin, record.weaponKick.origin))
        record.weaponKick.until = Level().levelTime + 0.3f;
}

void HoldRequestedWeapon(PlayerCharacter& player) {
    PlayerRecord& record = player.Record();
    PlayerBelongings& carried = record.carried;
    carried.lastWeapon = carried.weapon;
    // Empties the request as it is taken; with none pending, the hand becomes empty.
    carried.weapon = std::exchange(carried.requestedWeapon, nullptr);

    const ItemDef* weapon = carried.weapon;
    if (!weapon) {
        record.viewState.heldModel = nullptr;
        return;
    }
    record.weaponState = WeaponState::Activating;
    record.viewState.heldFrame = 0;
    player.renderSnapshot.heldFrame = 0;
    // Set along with the current frame, so that no blend starts from a frame of the previous
    // weapon.
    player.renderSnapshot.blendFromHeldFrame = 0;
    record.lastShotNoisy = false;
    BuildHeldWeapon(record.viewState, *weapon, carried);
}

void RequestBestWeapon(PlayerCharacter& player) {
    PlayerBelongings& carried = player.Record().carried;
    // Starting with the pipe means that there is always a result, carried or not. A weapon must
    // rank strictly higher to replace it, so among equals the earlier item stays.
    const ItemDef* best = ItemTable::Find(ItemIndex::Pipe);
    for (const ItemDef& weapon : ItemTable::items)
        if (weapon.rank > best->rank && carried.Has(weapon.index) && HasShotLeft(carried, weapon)) best = &weapon;
    carried.requestedWeapon = best;
}

void RequestWeapon(PlayerCharacter& player, const ItemDef& weapon) {
    PlayerBelongings& carried = player.Record().carried;
    // With a change pending, asking for the weapon in hand goes through and replaces that request.
    if (&weapon == carried.weapon && !carried.requestedWeapon) return;
    // Any carried reserve is enough here, even less than the full shot that HasShotLeft demands.
    if (weapon.ammunition != 0 && !carried.Has(weapon.ammunition) && carried.magazine[weapon.magazineSlot] == 0) return;
    carried.requestedWeapon = &weapon;
}
