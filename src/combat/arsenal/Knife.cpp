/*
 * Describes the knife, whose strike needs no ammunition.
 */
#include "combat/weapons/HeldWeapon.h"

static void Stab(HeldWeapon& held) {
    held.Strike(12, DamageCause::KnifeStrike);
}

// Stab is called on frames 8 and 11, each a strike of 12; both must lie between activateLast and
// fireLast.
extern constinit const WeaponDef KnifeInHand{.activateLast = 5,
                                             .fireLast = 13,
                                             .idleLast = 31,
                                             .deactivateLast = 36,
                                             .fireFrames = {8, 11},
                                             .fire = Stab,
                                             .partCount = 2,
                                             .painChance = 0.4f};
