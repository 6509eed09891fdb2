#pragma once

#include "combat/items/ItemDef.h"
#include "combat/weapons/WeaponSystem.h"
#include "entities/Character.h"
#include "entities/PlayerRecord.h"

#include <algorithm>
#include <cstdint>

// Whether the weapon needs no ammunition, is loaded, or finds enough for a shot in reserve.
bool HasShotLeft(const PlayerBelongings& carried, const ItemDef& weapon);

// The weapon in the player's hand during one think or shot: what the frames, the magazine and the shots of all weapons
// work on. Rounds leave the magazine through Take alone; loading only moves them between magazine and reserve.
struct HeldWeapon {
    explicit HeldWeapon(Character& player)
        : player(player), record(player.Record()), item(record.carried.weapon), frame(record.viewState.heldFrame),
          rounds(record.carried.magazine[static_cast<size_t>(item->magazineSlot)]),
          reserve(record.carried.inventory[static_cast<size_t>(item->ammunition)]) {}

    WeaponState State() const { return static_cast<WeaponState>(record.weaponState); }
    void SetState(WeaponState state) { record.weaponState = static_cast<int32_t>(state); }
    void EndAttack(int32_t idleFrame) {
        SetState(WeaponState::Ready);
        frame = idleFrame;
    }
    // Also when the button was only tapped since the last think.
    bool IsAttackHeld() const {
        return isTriggered || ((record.buttons | record.latchedButtons) & UserButton::Attack) != 0;
    }
    void PullTrigger() {
        isTriggered = true;
        record.latchedButtons &= ~UserButton::Attack;
    }
    bool Carries(int32_t itemIndex) const { return record.carried.inventory[static_cast<size_t>(itemIndex)] != 0; }

    void Fill(int32_t capacity) {
        reserve += rounds;
        rounds = std::min(reserve, capacity);
        reserve -= rounds;
    }
    void LoadOne() {
        --reserve;
        ++rounds;
    }
    void Take() { rounds = std::max(rounds - 1, 0); }
    bool IsEmpty() const { return rounds == 0 && reserve == 0; }
    bool CanFire() const { return HasShotLeft(record.carried, *item); }

    // A shot may have set something off that killed the player or took the weapon away.
    bool IsStillHeld() const { return player.isActive && player.IsAlive() && record.carried.weapon == item; }

    Character& player;
    PlayerRecord& record;
    const ItemDef* item;
    int32_t& frame;
    int32_t& rounds;
    int32_t& reserve;

private:
    bool isTriggered = false; // an attack was begun in this think
};
