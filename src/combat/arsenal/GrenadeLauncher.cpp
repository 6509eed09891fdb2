/*
 * Describes the grenade launcher and what one launch does; FireLauncher works out the aim and
 * hands it to Launch.
 */
#include "assets/sounds/WeaponSounds.h"
#include "combat/shots/ShotSystem.h"
#include "combat/weapons/HeldWeapon.h"
#include "entities/Kinds.h"

// Three grenades, which bounce until their fuse has burnt down.

static void Launch(HeldWeapon& held, const Axes& aim) {
    // The aim was taken before this kick, and the same axes serve the kick, the muzzle and the
    // flight, so the grenade isn't thrown off by its own recoil.
    held.KickView(aim.forward, 2, 1);
    Shots().LaunchGrenade(held.player, held.PlaceOfMuzzle({16, 8, -8}, aim), aim.forward,
                          {.damage = 240, .speed = 750, .fuse = 2, .radius = 360});
    held.Flash(650, WeaponSound::GrenadeLauncher, 300);
    held.ThrowOutCase(Kinds::GrenadeCase);
}

// Shots belong to frames 5 and 16, and reloading takes up 17 to 32, so a longer firing part means
// moving both reload.first and fireLast.
extern constinit const WeaponDef GrenadeLauncherInHand{.activateLast = 4,
                                                       .fireLast = 32,
                                                       .idleLast = 40,
                                                       .deactivateLast = 45,
                                                       .fireFrames = {5, 16},
                                                       .reload = {.first = 17, .sound = WeaponSound::ReloadGrenades},
                                                       .fire = [](HeldWeapon& held) { held.FireLauncher(Launch); },
                                                       .partCount = 4,
                                                       .kick = 1.4f};
