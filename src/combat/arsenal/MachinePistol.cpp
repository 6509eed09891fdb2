/*
 * Fires one bullet at each call for as long as the trigger is held and the magazine isn't empty.
 * The two fire frames take turns, so the firing part never runs on into the reload by itself. Each
 * shot shakes the view first and then aims along the shaken angles.
 */
#include "assets/settings/FightSettings.h"
#include "assets/sounds/WeaponSounds.h"
#include "combat/shots/ShotSystem.h"
#include "combat/weapons/HeldWeapon.h"
#include "entities/Kinds.h"
#include "foundation/RandomNumbers.h"

// A bullet with every think while the trigger is held.

static void Fire(HeldWeapon& held) {
    if (held.StopUnderWater()) return;
    if (!held.IsAttackHeld()) {
        // Letting go jumps straight to the idle frames, past the reload frames 6 to 29.
        held.frame = held.weapon.FirstIdle();
        return;
    }
    if (held.IsEmpty()) return;
    const int32_t firstFire = held.weapon.FirstFire();
    // Frames 4 and 5 alternate; fireFrames must list both, or the fire would break off at the one
    // left out.
    held.frame = held.frame == firstFire ? firstFire + 1 : firstFire;

    RandomNumbers& random = Random();
    Vector3& origin = held.record.weaponKick.origin;
    Vector3& angles = held.record.weaponKick.angles;
    for (int i = 0; i < 3; ++i) {
        origin[i] = random.RandomSigned() * 0.22f;
        angles[i] = random.RandomSigned() * 0.6f;
    }
    origin.x = random.RandomSigned() * 0.22f;

    // The new kick is part of the aim, so the bullet goes where the shaken view points, up to 0.6
    // degrees off on each axis, before its spread is added.
    const Axes aim = GameMath::AnglesToAxes(held.record.lookAngles + angles);
    const bool isClassic = FightOptions().classicRules;
    Shots().FireBullet(held.player, held.PlaceOfMuzzle({0, 0, -1}, aim), aim.forward,
                       {.damage = isClassic ? 8 : 10,
                        .knockback = 2,
                        .spread = isClassic ? Spread{300, 500} : Spread{198, 330},
                        .cause = DamageCause::MachinePistolShot,
                        .style = ShotStyle::MachinePistol});
    held.Flash(400, WeaponSound::Rapid);
    held.Alarm();
    held.FinishShot();
    held.ThrowOutCase(Kinds::RifleCase);
}

extern constinit const WeaponDef MachinePistolInHand{.activateLast = 3,
                                                     .fireLast = 29,
                                                     .idleLast = 40,
                                                     .deactivateLast = 46,
                                                     .fireFrames = {4, 5},
                                                     .reload = {.first = 6, .sound = WeaponSound::ReloadRapid},
                                                     .fire = Fire,
                                                     .partCount = 3,
                                                     .kick = 0.5f,
                                                     .isAutomatic = true};
