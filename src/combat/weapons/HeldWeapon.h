#pragma once

#include "combat/damage/DamageTypes.h"
#include "combat/items/ItemDef.h"
#include "combat/weapons/WeaponDef.h"
#include "combat/weapons/WeaponInHand.h"
#include "entities/Character.h"
#include "entities/PlayerRecord.h"
#include "foundation/GameMath.h"
#include "world/sound/SoundSystem.h"

#include <algorithm>
#include <cstdint>

// Whether the weapon needs no ammunition, is loaded, or finds enough for a shot in reserve.
bool HasShotLeft(const PlayerBelongings& carried, const ItemDef& weapon);

// The weapon in the player's hand during one think: what the frames, the magazine and the shots of all weapons work on.
// Rounds leave the magazine through Take alone; loading only moves them between magazine and reserve.
struct HeldWeapon {
    explicit HeldWeapon(PlayerCharacter& player)
        : player(player), record(player.Record()), item(record.carried.weapon), weapon(*item->inHand),
          frame(record.viewState.heldFrame), rounds(record.carried.magazine[item->magazineSlot]),
          reserve(record.carried.inventory[item->ammunition]) {}

    WeaponState State() const { return record.weaponState; }
    void SetState(WeaponState state) { record.weaponState = state; }
    void Rest() {
        SetState(WeaponState::Ready);
        frame = weapon.FirstIdle();
    }
    // Also when the button was only tapped since the last think.
    bool IsAttackHeld() const {
        return isTriggered || ((record.buttons | record.latchedButtons) & UserButton::Attack) != 0;
    }
    void PullTrigger() {
        isTriggered = true;
        record.latchedButtons &= ~UserButton::Attack;
    }
    bool Carries(int32_t itemIndex) const { return record.carried.Has(itemIndex); }

    // --- Rounds
    void Fill() {
        reserve += rounds;
        rounds = std::min(reserve, item->magazineSize);
        reserve -= rounds;
    }
    void LoadOne() {
        --reserve;
        ++rounds;
    }
    void Take() { rounds = std::max(rounds - 1, 0); }
    bool IsEmpty() const { return rounds == 0 && reserve == 0; }
    bool CanFire() const { return HasShotLeft(record.carried, *item); }
    // While the weapon idles: when asked to, or when the magazine is empty.
    void LoadWhenIdle();
    // Clicks, and another weapon comes up.
    void GiveWay();

    // --- Shots
    // True when the player stands in it to the waist, which also ends the attack.
    bool StopUnderWater();
    // The muzzle is ahead, aside and up from the eyes.
    Vector3 PlaceOfMuzzle(Vector3 muzzle, const Axes& aim) const;
    void KickView(Vector3 forward, float back, float pitch);
    // What one sees and hears of a shot; 0: no light, no sound.
    void Flash(float light, int32_t sound = 0, float distance = SoundReach::Usual);
    // People hear where it came from.
    void Alarm();
    void ThrowOutCase(int32_t kind);
    // The round is gone, and the weapon idles: until the next shot, to load, or for another one to come up.
    void FinishShot();
    // A launcher's two fire frames: on the first `launch` sends the round along the aim, the second ends the recoil.
    void FireLauncher(void (*launch)(HeldWeapon& held, const Axes& aim));
    // A blow at who stands within arm's reach. A second one follows the first as long as the player attacks.
    void Strike(int32_t damage, DamageCause cause);

    // A shot may have set something off that killed the player or took the weapon away.
    bool IsStillHeld() const { return player.isActive && player.IsAlive() && record.carried.weapon == item; }

    PlayerCharacter& player;
    PlayerRecord& record;
    const ItemDef* item;
    const WeaponDef& weapon;
    int32_t& frame;
    int32_t& rounds;
    int32_t& reserve;

private:
    bool isTriggered = false; // an attack was begun in this think
};
