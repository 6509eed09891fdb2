/*
 * Carries out one blow of the held weapon and steps its frame; after the first fire frame, a held
 * attack leads on to the second blow, otherwise the weapon idles.
 */
#include "assets/sounds/WeaponSounds.h"
#include "combat/shots/ShotSystem.h"
#include "combat/weapons/HeldWeapon.h"

// The player's blows.

void HeldWeapon::Strike(int32_t damage, DamageCause cause) {
    const Axes aim = GameMath::AnglesToAxes(record.lookAngles);
    if (Shots().StrikeAhead(player, PlaceOfMuzzle({}, aim), aim.forward, damage, 2, cause))
        ++record.viewState.strikeCount;
    Flash(0, WeaponSound::Swing);
    if (!IsStillHeld()) return;
    const bool isFirst = frame++ == weapon.fireFrames.front();
    if (!isFirst) return;
    if (IsAttackHeld()) PullTrigger();
    else frame = weapon.FirstIdle();
}
