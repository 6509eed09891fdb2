#include "combat/items/ItemDef.h"
#include "combat/weapons/WeaponDef.h"
#include "combat/weapons/WeaponInHand.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "player/PlayerEntity.h"

#include <utility>

// From the player's buttons to the weapon in his hand. No press is lost, and none fires when he no longer expects it.

// The weapon answers to a new press at once, not only with the next step.
void PlayerEntity::LatchButtons(int32_t buttons) {
    constexpr float triggerMemory = 0.2f;
    PlayerRecord& record = Record();
    const int32_t pressed = buttons & ~std::exchange(record.buttons, buttons);
    record.latchedButtons |= pressed;
    if (pressed & UserButton::Attack) record.triggerMemory = triggerMemory;
    if ((record.latchedButtons & UserButton::Attack) && IsWeaponDue(record) && !record.weaponThinkDone) {
        record.weaponThinkDone = true;
        ThinkWeapon(*this);
    }
}

// A press while the weapon comes up, or until its last shot is over, fires as soon as it can.
static bool WaitsForWeapon(const PlayerRecord& record) {
    const ItemDef* weapon = record.carried.weapon;
    if (!weapon || Level().KeepsWeaponsAway()) return false;
    const auto state = record.weaponState;
    return state == WeaponState::Activating || state == WeaponState::Ready ||
           (state == WeaponState::Firing && !weapon->inHand->isAutomatic);
}

void PlayerEntity::StepWeapon() {
    PlayerRecord& record = Record();
    record.triggerMemory -= StepSeconds;
    if (record.triggerMemory < 0) record.latchedButtons &= ~UserButton::Attack;
    const bool weaponIsDue = record.weaponThinkDone || IsWeaponDue(record);
    if (!record.weaponThinkDone) ThinkWeapon(*this);
    record.weaponThinkDone = false;
    if (deathState != DeathState::Alive) return; // his buttons ask for a save
    record.latchedButtons &= weaponIsDue && !WaitsForWeapon(record) ? 0 : UserButton::Attack;
}
