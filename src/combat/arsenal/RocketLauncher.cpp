/*
 * Launches a rocket with a partly random hit and a fixed blast. Launch makes only the shot, its
 * kick and its flash. It neither takes a round nor moves the frame, for it is handed to
 * FireLauncher, which calls for it.
 */
#include "assets/sounds/WeaponSounds.h"
#include "combat/shots/ShotSystem.h"
#include "combat/weapons/HeldWeapon.h"
#include "foundation/Numbers.h"
#include "foundation/RandomNumbers.h"

// Rockets that fly straight and can be shot down.

static void Launch(HeldWeapon& held, const Axes& aim) {
    // A random unit of 0.5 gives 110. The damage of the blast doesn't vary with it.
    const int32_t damage = 100 + ToInt32(Random().RandomUnit() * 20);
    held.KickView(aim.forward, 2, 4);
    Shots().LaunchRocket(held.player, held.PlaceOfMuzzle({8, 8, -8}, aim), aim.forward,
                         {.damage = damage, .speed = 900, .radius = 180, .blastDamage = 120});
    held.Flash(800, WeaponSound::Rocket, 300);
}

// The reload begins at 14, right after the second fire frame.
extern constinit const WeaponDef RocketLauncherInHand{.activateLast = 5,
                                                      .fireLast = 29,
                                                      .idleLast = 41,
                                                      .deactivateLast = 47,
                                                      .fireFrames = {6, 13},
                                                      .reload = {.first = 14, .sound = WeaponSound::ReloadRockets},
                                                      .fire = [](HeldWeapon& held) { held.FireLauncher(Launch); },
                                                      .partCount = 4,
                                                      .kick = 1.5f};
