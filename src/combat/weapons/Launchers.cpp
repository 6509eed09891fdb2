/*
 * Fires the grenade and rocket launchers and puts what they launch into the world.
 * RunMagazineWeapon is given a fire method for each: the first fire frame launches, another one
 * goes to EndRecoil. Both launches end in FinishLaunch, which pays for the round. The Launch
 * methods take a plain Entity and know nothing of the held weapon, so characters can use them as
 * well.
 */
#include "assets/map/MapFormat.h"
#include "combat/damage/DamageSystem.h"
#include "combat/weapons/EjectedCase.h"
#include "combat/weapons/HeldWeapon.h"
#include "combat/weapons/Projectiles.h"
#include "combat/weapons/WeaponSystem.h"
#include "combat/weapons/WeaponTable.h"
#include "entities/Character.h"
#include "entities/EffectEvent.h"
#include "entities/GameState.h"
#include "entities/ItemIndex.h"
#include "entities/Kinds.h"
#include "foundation/GameMath.h"
#include "foundation/Numbers.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"
#include "world/Senses.h"

// Grenade and rocket launcher, and everything that is thrown or launched, by characters too.

namespace {

// Measured from the player's position: 8 to the side and 8 below the eyes. With an eye height of
// 40 and 16 ahead, the offset is {16, 8, 32}.
Vector3 MuzzleOf(const HeldWeapon& held, const Axes& aim, float ahead) {
    Vector3 offset{ahead, 8, static_cast<float>(held.player.eyeHeight) - 8};
    return GameMath::OffsetByAxes(held.player.position, offset, aim.forward, aim.right);
}

// Asks for loading only when the magazine is empty and the reserve can fill it; the frame returns
// to idle in either case.
void EndRecoil(HeldWeapon& held, int32_t weapon) {
    if (held.reserve != 0 && held.rounds == 0) held.record.reloadRequested = true;
    held.frame = WeaponRowOf(weapon).FirstIdle();
}

} // namespace

// --- Grenade launcher: grenades from a magazine of three.

void WeaponSystem::GrenadeLauncherFrames(Character& player) {
    RunMagazineWeapon(player, WeaponRowOf(ItemIndex::GrenadeLauncher), &WeaponSystem::FireGrenadeLauncher);
}

void WeaponSystem::FireGrenadeLauncher(HeldWeapon& held) {
    if (held.frame == WeaponRowOf(ItemIndex::GrenadeLauncher).FirstFire()) return FireGrenade(held);
    EndRecoil(held, ItemIndex::GrenadeLauncher);
}

void WeaponSystem::FireGrenade(HeldWeapon& held) {
    int32_t idle = WeaponRowOf(ItemIndex::GrenadeLauncher).FirstIdle();
    // Leaves before FinishLaunch, so an attempt under water costs no round.
    if (StopUnderWater(held, idle)) return;
    Axes aim = GameMath::AnglesToAxes(held.record.lookAngles);
    Vector3 start = MuzzleOf(held, aim, 16);
    held.record.kickOrigin = aim.forward * -2;
    held.record.kickAngles.x = -1;
    LaunchGrenade(held.player, start, aim.forward, {.damage = 240, .speed = 750, .fuse = 2, .radius = 360});
    ShowEffect(
        {.kind = EffectKind::WeaponFlash, .position = held.player.position, .subKind = FlashOf::GrenadeLauncher});
    FinishLaunch(held, idle);
    EjectPiece(held.player, Kinds::GrenadeCase);
}

// --- Rocket launcher: shells that fly straight and can be shot down.

void WeaponSystem::RocketLauncherFrames(Character& player) {
    RunMagazineWeapon(player, WeaponRowOf(ItemIndex::RocketLauncher), &WeaponSystem::FireRocketLauncher);
}

void WeaponSystem::FireRocketLauncher(HeldWeapon& held) {
    if (held.frame == WeaponRowOf(ItemIndex::RocketLauncher).FirstFire()) return FireRocket(held);
    EndRecoil(held, ItemIndex::RocketLauncher);
}

void WeaponSystem::FireRocket(HeldWeapon& held) {
    int32_t idle = WeaponRowOf(ItemIndex::RocketLauncher).FirstIdle();
    if (StopUnderWater(held, idle)) return;
    // The fraction scales a bonus on top of 100: a draw of 0.5 gives 110. This is the damage of
    // the shell itself; the blast below keeps its fixed 120.
    int32_t damage = 100 + ToInt32(Random().RandomUnit() * 20);
    Axes aim = GameMath::AnglesToAxes(held.record.lookAngles);
    held.record.kickOrigin = aim.forward * -2;
    held.record.kickAngles.x = -4;
    LaunchRocket(held.player, MuzzleOf(held, aim, 8), aim.forward,
                 {.damage = damage, .speed = 900, .radius = 180, .blastDamage = 120});
    ShowEffect({.kind = EffectKind::WeaponFlash, .position = held.player.position, .subKind = FlashOf::RocketLauncher});
    FinishLaunch(held, idle);
}

// Steps to the recoil frame, then pays for the round. Take has to come before IsEmpty, or the last
// round would go unnoticed: with 1 in the magazine and 0 in reserve, only the count after Take is
// empty. Then another weapon is chosen and the idle frame replaces the recoil.
void WeaponSystem::FinishLaunch(HeldWeapon& held, int32_t idleFrame) {
    ++held.frame;
    RecordShotNoise(held.player, ShotNoise::Shot);
    held.Take();
    if (held.IsEmpty()) {
        SwitchToBestWeapon(held.player);
        held.frame = idleFrame;
    }
    held.record.lastShotNoisy = true;
}

// --- What flies

void WeaponSystem::LaunchGrenade(Entity& shooter, Vector3 start, Vector3 direction, const Bomb& bomb) {
    LaunchBouncing(Grenade::Thrown, shooter, start, direction, bomb);
}

void WeaponSystem::LaunchCharge(Entity& shooter, Vector3 start, Vector3 direction, const Bomb& bomb) {
    LaunchBouncing(Grenade::Charge, shooter, start, direction, bomb);
}

// If no entity can be created, nothing flies and nobody is warned; the caller isn't told and still
// takes the round.
void WeaponSystem::LaunchBouncing(int32_t kind, Entity& shooter, Vector3 start, Vector3 direction, const Bomb& bomb) {
    auto* projectile = World().Create<Grenade>(kind);
    if (!projectile) return;
    projectile->Launch(shooter, start, direction, bomb);
    Damage().WarnOfShot(shooter);
}

void WeaponSystem::LaunchRocket(Entity& shooter, Vector3 start, Vector3 direction, const Rocket& rocket) {
    auto* projectile = World().Create<RocketInFlight>();
    if (!projectile) return;
    projectile->Launch(shooter, start, direction, rocket);
    RecordShotNoise(shooter, ShotNoise::Shot);
    // Only rockets of the player give their target a chance to dodge.
    if (shooter.isPlayer) AlertTargetInPath(shooter, start, direction, rocket.speed);
}

// Follows the rocket's path in a straight line to the first thing it meets, and tells a living
// character there how long it has until the rocket arrives.
void WeaponSystem::AlertTargetInPath(Entity& shooter, Vector3 start, Vector3 direction, int32_t speed) {
    // At skill 0 a draw above 0.25 ends it here, so about three rockets in four come without
    // warning.
    if (Game().skill == 0 && Random().RandomUnit() > 0.25f) return;
    TraceResult trace = Collision().Trace(start, {}, {}, start + direction * 8192, &shooter, ContentMask::Shot);
    Character* target = trace.entity->AsActor();
    if (!target || !target->IsAlive() || !IsInFront(*target, shooter)) return;
    // Takes off half the target's width. A trace of 466 units to a target with boundsMax.x of 16
    // leaves 450, which at speed 900 is half a second.
    float distance = Length(trace.endPosition - start) - target->boundsMax.x;
    target->AvoidRocket(distance / static_cast<float>(speed));
}

void WeaponSystem::EjectPiece(Entity& shooter, int32_t kind) {
    if (!shooter.isPlayer) return;
    if (auto* piece = World().Create<EjectedCase>(kind)) piece->Launch(shooter);
}
