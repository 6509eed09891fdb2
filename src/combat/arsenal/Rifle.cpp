/*
 * Fires the rifle in bursts and lets a drum shorten the wait after them. Fire is called for five
 * frames: the first three shoot, the fourth ends the burst for a rifle with a drum, and the fifth
 * ends it for one without. The drum's count in the inventory goes down with each bullet.
 */
#include "assets/sounds/WeaponSounds.h"
#include "combat/shots/ShotSystem.h"
#include "combat/weapons/HeldWeapon.h"
#include "entities/ItemIndex.h"
#include "entities/Kinds.h"

// Three aimed bullets for each pull of the trigger. A drum lets it fire again sooner, until it is worn.

namespace {

constexpr int32_t FirstShot = 5, ShotsEnd = 12, RecoilEnd = 19;

void FireRound(HeldWeapon& held, bool hasDrum) {
    const Axes aim = GameMath::AnglesToAxes(held.record.lookAngles);
    held.KickView(aim.forward, 3, 3);
    Shots().FireBullet(held.player, held.PlaceOfMuzzle({0, 0, -1}, aim), aim.forward,
                       {.damage = 25,
                        .knockback = 50,
                        .cause = DamageCause::RifleShot,
                        .style = hasDrum ? ShotStyle::RifleWithDrum : ShotStyle::Rifle});
    // The sound goes with the first bullet only, or it would start three times in a burst.
    if (held.frame == FirstShot) held.Flash(550, WeaponSound::Aimed, 300); // of all three
    else held.Flash(550);
    held.Alarm();
    held.FinishShot();
    held.ThrowOutCase(Kinds::RifleCase);
}

void Fire(HeldWeapon& held) {
    if (held.StopUnderWater()) return;
    int32_t& drum = held.record.carried.inventory[ItemIndex::RifleDrum];
    // Read before the countdown, so the bullet that wears out the drum is still fired as one with
    // a drum.
    const bool hasDrum = drum != 0;
    // With a drum the burst is over at 12, without one at 19.
    if (held.frame == RecoilEnd || (held.frame == ShotsEnd && hasDrum)) {
        held.frame = held.weapon.FirstIdle();
        return;
    }
    if (held.frame == ShotsEnd) {
        // Steps past 12 by hand, so that the recoil plays on to 19.
        ++held.frame;
        return;
    }
    FireRound(held, hasDrum);
    if (!held.IsStillHeld()) return;
    if (hasDrum && --drum == 0) { // drawn again at once, without it
        // Asking for the same rifle makes the player draw it anew. If it is empty, the best weapon
        // is asked for instead.
        held.record.carried.requestedWeapon = held.item;
        if (held.IsEmpty()) RequestBestWeapon(held.player);
        else HoldRequestedWeapon(held.player);
    }
    ++held.frame;
}

} // namespace

// Frames 5, 7 and 9 are the three shots. Fire adds one after each, which leaves a frame between
// them.
extern constinit const WeaponDef RifleInHand{.activateLast = 4,
                                             .fireLast = 42,
                                             .idleLast = 53,
                                             .deactivateLast = 59,
                                             .fireFrames = {FirstShot, 7, 9, ShotsEnd, RecoilEnd},
                                             .reload = {.first = 20, .sound = WeaponSound::ReloadAimed},
                                             .fire = Fire,
                                             .partCount = 3,
                                             .upgradeItem = ItemIndex::RifleDrum,
                                             .kick = 0.8f};
