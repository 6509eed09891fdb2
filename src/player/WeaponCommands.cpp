/*
 * Turns the player's weapon commands into changes of three pointers in his belongings: the weapon
 * in hand, the requested one and the holstered one. A change normally goes through RequestWeapon,
 * which may refuse; callers read requestedWeapon afterwards to learn the outcome. While a weapon
 * is holstered, Wield, ChangeWeaponBy and HolsterOrDraw first ask MustStayPutAway, since a level
 * can forbid drawing. DrawHolstered then brings the weapon back. Where the state is Deactivating,
 * the requested weapon counts as the current one, so that further commands build on the change
 * already under way.
 */
#include "combat/items/ItemTable.h"
#include "combat/weapons/WeaponInHand.h"
#include "entities/HudEvent.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "player/PlayerCommands.h"
#include "player/PlayerEntity.h"
#include "world/speech/Occasions.h"
#include "world/speech/VoiceLineBank.h"

namespace {

bool CarriesWeapon(const PlayerBelongings& carried, const ItemDef& item) {
    return item.IsWeapon() && carried.Has(item.index);
}

bool IsInState(const PlayerRecord& record, WeaponState state) {
    return record.weaponState == state;
}

// HoldRequestedWeapon is given no weapon, so the request has to be set before it is called.
// Clearing holsteredWeapon ends the holstered state; until then every command here would still
// take the weapon for put away.
void DrawHolstered(PlayerEntity& player) {
    PlayerBelongings& carried = player.Record().carried;
    carried.requestedWeapon = carried.holsteredWeapon;
    HoldRequestedWeapon(player);
    carried.holsteredWeapon = nullptr;
}

// He says why he draws no weapon.
bool MustStayPutAway(PlayerEntity& player) {
    if (!Level().KeepsWeaponsAway()) return false;
    VoiceLines().Say(player, nullptr, Occasion::PlayerKeepsWeaponAway);
    return true;
}

// To the nearest one with rounds, up (-1) or down the list of weapons, and round its ends.
void ChangeWeaponBy(PlayerEntity& player, int32_t direction) {
    PlayerRecord& record = player.Record();
    PlayerBelongings& carried = record.carried;
    if (carried.holsteredWeapon) {
        if (!MustStayPutAway(player)) DrawHolstered(player);
        return;
    }
    // While one weapon is lowered, counting starts from the one requested, so quick repeated
    // presses move on through the list instead of finding the same neighbour again.
    const ItemDef* current = IsInState(record, WeaponState::Deactivating) ? carried.requestedWeapon : carried.weapon;
    if (!carried.weapon || !current) return;
    const auto count = static_cast<int32_t>(ItemTable::items.size());
    for (int32_t step = 1; step < count; ++step) {
        // Item indices start at 1 and positions at 0. Adding count keeps the sum from going
        // negative: with 10 items, index 1 and direction -1, the first step gives (0 + 10 - 1) %
        // 10 = 9, the last item. As step stays below count, the current item itself is never
        // reached.
        const ItemDef& item = ItemTable::items[(current->index - 1 + count + direction * step) % count];
        if (!CarriesWeapon(carried, item) || item.WearsOut()) continue; // that has to be asked for
        RequestWeapon(player, item);
        // A refused request leaves something else in requestedWeapon, and the search goes on to
        // the next candidate.
        if (carried.requestedWeapon == &item) return;
    }
}

} // namespace

void PlayerCommands::Wield(PlayerEntity& player, const Words& words) {
    const ItemDef* weapon = words.size() == 2 ? ItemTable::Find(words[1]) : nullptr;
    if (weapon) Wield(player, *weapon);
}

// Draws or changes to a weapon he carries. With A holstered, nothing in hand and B wanted, A
// stands in as the weapon in hand during the request. If B is accepted, it is held at once; if it
// is refused, the hand is empty and A holstered again, as before.
void PlayerCommands::Wield(PlayerEntity& player, const ItemDef& weapon) {
    PlayerBelongings& carried = player.Record().carried;
    if (!CanAct(player) || !CarriesWeapon(carried, weapon)) return;

    const ItemDef* holstered = carried.holsteredWeapon;
    const ItemDef* inHand = carried.weapon;
    if (holstered) {
        if (MustStayPutAway(player)) return;
        if (&weapon == holstered || &weapon == inHand) { // it may still be on its way down
            // The wanted weapon may be the one in hand and not the holstered one, so it is put in
            // the holster's place for DrawHolstered to find.
            carried.holsteredWeapon = &weapon;
            DrawHolstered(player);
            return;
        }
        if (!inHand) carried.weapon = holstered;
        carried.holsteredWeapon = nullptr;
    }
    RequestWeapon(player, weapon);
    if (holstered && !carried.requestedWeapon) { // it was refused: the holstered weapon stays where it was
        carried.weapon = inHand;
        carried.holsteredWeapon = holstered;
    } else if (!inHand && carried.requestedWeapon) { // nothing has to be lowered first
        HoldRequestedWeapon(player);
    }
}

// A holstered weapon on this key comes first, whatever its rank. Otherwise the highest rank wins,
// and of equal ranks the earlier in the table. Since the weapon in hand is passed over, pressing
// again alternates between the best two: with ranks 1, 2 and 3, he goes from 3 to 2 and from 2
// back to 3.
void PlayerCommands::PressWeaponKey(PlayerEntity& player, PlayerAction key) {
    const PlayerBelongings& carried = player.Record().carried;
    const ItemDef* holstered = carried.holsteredWeapon;
    if (holstered && holstered->key == key) return Wield(player, *holstered);
    const ItemDef* best = nullptr;
    for (const ItemDef& weapon : ItemTable::items) {
        if (weapon.key != key || !CarriesWeapon(carried, weapon) || &weapon == carried.weapon) continue;
        if (!best || weapon.rank > best->rank) best = &weapon;
    }
    if (best) Wield(player, *best);
}

void PlayerCommands::UseSelectedItem(PlayerEntity& player) {
    const ItemDef* item = ItemTable::Find(player.Record().carried.selectedItem);
    if (item && item->IsWeapon()) RequestWeapon(player, *item);
}

// Next goes towards the start of the table: from index 5 it tries index 4 first.
void PlayerCommands::NextWeapon(PlayerEntity& player) {
    ChangeWeaponBy(player, -1);
}

void PlayerCommands::PreviousWeapon(PlayerEntity& player) {
    ChangeWeaponBy(player, 1);
}

void PlayerCommands::SwitchToLastWeapon(PlayerEntity& player) {
    const PlayerBelongings& carried = player.Record().carried;
    if (carried.weapon && carried.lastWeapon && CarriesWeapon(carried, *carried.lastWeapon)) {
        RequestWeapon(player, *carried.lastWeapon);
    }
}

void PlayerCommands::HolsterOrDraw(PlayerEntity& player) {
    PlayerRecord& record = player.Record();
    PlayerBelongings& carried = record.carried;
    // CanAct is asked first, so that a player who cannot act does not speak the line either.
    if (!CanAct(player) || MustStayPutAway(player)) return;
    if (carried.holsteredWeapon) {
        if (!record.viewState.heldModel) DrawHolstered(player); // not while it is still being put away
    } else if (carried.weapon) {
        carried.holsteredWeapon = carried.weapon;
        // With no weapon requested, the lowering ends in empty hands, and a reload asked for
        // meanwhile finds no weapon.
        carried.requestedWeapon = nullptr;
        record.weaponState = WeaponState::Deactivating;
        player.drawn.flags &= ~DrawFlag::Firing;
        ShowInHud(News::HintOver{"HINT_FRIGHTENED"});
    }
}

// Puts the weapon away at once, without the Deactivating state. As heldModel is cleared here,
// HolsterOrDraw can draw it again right away. carried.weapon stays set, which is why Wield
// compares with the weapon in hand as well as with the holstered one.
void PlayerCommands::PutWeaponAway(PlayerEntity& player) {
    PlayerRecord& record = player.Record();
    PlayerBelongings& carried = record.carried;
    if (carried.holsteredWeapon || !carried.weapon) return;
    carried.holsteredWeapon = carried.weapon;
    record.viewState.heldModel = nullptr;
}

void PlayerCommands::RequestReload(PlayerEntity& player) {
    PlayerRecord& record = player.Record();
    const PlayerBelongings& carried = record.carried;
    // Asked for during a shot, it waits until the weapon is at rest; while one is lowered, the next is meant.
    const ItemDef* weapon = IsInState(record, WeaponState::Deactivating) ? carried.requestedWeapon : carried.weapon;
    const ItemDef* rounds = weapon ? weapon->Ammunition() : nullptr;
    if (!rounds) return;
    // Only a wish is recorded, and only where it can be met: with 3 of 8 in the magazine and
    // rounds carried it is set, with 8 of 8 it is not.
    bool isFull = carried.magazine[weapon->magazineSlot] == weapon->magazineSize;
    if (!isFull && carried.Has(rounds->index)) record.reloadRequested = true;
}
