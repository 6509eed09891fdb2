/*
 * Describes the pipe, a weapon that strikes and needs no ammunition.
 */
#include "combat/weapons/HeldWeapon.h"

// Everybody's first weapon, and the last that is left.

static void Swing(HeldWeapon& held) {
    held.Strike(8, DamageCause::MeleeStrike);
}

// Swing is called on frames 8 and 11, with 8 damage each time. The frame limits are the knife's,
// so the two weapons are equally fast.
extern constinit const WeaponDef PipeInHand{.activateLast = 5,
                                            .fireLast = 13,
                                            .idleLast = 31,
                                            .deactivateLast = 36,
                                            .fireFrames = {8, 11},
                                            .fire = Swing,
                                            .partCount = 2,
                                            .painChance = 0.5f};
