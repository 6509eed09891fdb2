/*
 * Sends off grenades, charges, rockets and fire by creating an entity and calling its Launch; when
 * none can be created, nothing is launched. After that the entity looks after itself. What is
 * settled here is the moment of leaving: where it begins when walls or people are close, and who
 * hears of it. Rockets come back to AnnounceMissile from their own Launch, while a flame pressed
 * against an obstacle may burn its shooter without being created.
 */
#include "assets/map/MapFormat.h"
#include "combat/damage/DamageSystem.h"
#include "combat/shots/Projectiles.h"
#include "combat/shots/Shot.h"
#include "combat/shots/ShotSystem.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "foundation/GameMath.h"
#include "foundation/RandomNumbers.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"

// Everything that is thrown, launched or sprayed, by the player and by characters.

namespace {

constexpr float StreamSpeed = 750; // of fire

void LaunchBouncing(int32_t kind, Entity& shooter, Vector3 start, Vector3 direction, const Bomb& bomb) {
    auto* projectile = World().Create<Grenade>(kind);
    if (!projectile) return;
    // Whoever leans on a wall doesn't reach into it.
    const Vector3 eyes = EyesOf(shooter), low = projectile->boundsMin, high = projectile->boundsMax;
    // The box of the projectile itself is swept from the eyes to the start, which is why it is
    // created first. If it meets something solid on the way, it starts from the eyes.
    if (Collision().Trace(eyes, low, high, start, &shooter, ContentMask::Solid).fraction < 1) start = eyes;
    projectile->Launch(shooter, start, direction, bomb);
    WarnOfShot(shooter);
}

void AlertTargetInPath(Entity& shooter, Vector3 start, Vector3 direction, int32_t speed) {
    // On skill 0 a random 0.4 leaves the target unwarned, 0.2 warns him.
    if (Game().skill == 0 && Random().RandomUnit() > 0.25f) return;
    TraceResult trace = Collision().Trace(start, start + direction * 8192, &shooter, ContentMask::Shot);
    Character* target = trace.entity->AsActor();
    if (!target || !target->IsAlive() || !IsInFront(*target, shooter)) return;
    float distance = Length(trace.endPosition - start) - target->boundsMax.x;
    // The time left until the hit, measured to the edge of his box: 516 away, less 16, at speed
    // 1000 gives him half a second.
    target->AvoidMissile(distance / static_cast<float>(speed));
}

// The player's flame begins behind whoever touches him.
void BurnWhoeverTouches(Entity& player, Vector3 beginning) {
    Character* met = TraceShot(player, player.position, beginning, ContentMask::LineOfFire).entity->AsCharacter();
    if (met && met->damageMode != DamageMode::None && !IsBurning(*met) && !Follows(*met, player))
        Damage().SetOnFire(*met, &player);
}

void ReleaseFlame(Entity& shooter, Vector3 from, Vector3 direction, int32_t damage) {
    auto* flame = World().Create<Flame>();
    if (!flame) return;
    const Vector3 velocity = direction * StreamSpeed;
    // Sweeps the flame's box over its first 0.14 seconds, 105 units, and starts the flame where
    // that ends. Whoever is met on this stretch is set burning here, as the flame itself begins at
    // its far end.
    TraceResult sweep =
        Collision().Trace(from, Flame::Mins, Flame::Maxs, from + velocity * 0.14f, &shooter, ContentMask::Shot);
    Character* met = sweep.entity->AsCharacter();
    // A character whose time has not run below zero keeps it and whoever lit him; the player's is
    // set to 50 anew.
    if (met && (met->isPlayer || met->burning.time < 0)) {
        met->burning.time = 50;
        met->burning.by = &shooter;
    }
    flame->Launch(shooter, sweep.endPosition, velocity, damage);
}

} // namespace

void ShotSystem::LaunchGrenade(Entity& shooter, Vector3 start, Vector3 direction, const Bomb& bomb) {
    LaunchBouncing(Grenade::Thrown, shooter, start, direction, bomb);
}

void ShotSystem::LaunchCharge(Entity& shooter, Vector3 start, Vector3 direction, const Bomb& bomb) {
    LaunchBouncing(Grenade::Charge, shooter, start, direction, bomb);
}

void ShotSystem::LaunchRocket(Entity& shooter, Vector3 start, Vector3 direction, const Rocket& rocket) {
    auto* projectile = World().Create<RocketInFlight>();
    if (projectile) projectile->Launch(shooter, start, direction, rocket);
}

void ShotSystem::AnnounceMissile(Entity& shooter, Vector3 start, Vector3 direction, int32_t speed) {
    MakeNoise(shooter, NoiseOf::Shot);
    // Missiles of characters make noise but warn nobody in their path.
    if (shooter.isPlayer) AlertTargetInPath(shooter, start, direction, speed);
}

void ShotSystem::SprayFire(Entity& shooter, Vector3 direction, int32_t damage) {
    if (shooter.liquid.level >= LiquidLevel::Waist) return;
    Axes axes = GameMath::AnglesToAxes(GameMath::VectorToAngles(direction));
    Vector3 muzzle = shooter.position;
    muzzle.z -= 32;
    muzzle = muzzle + direction * 24 + axes.right * 7;
    // Together with the 32 taken off above, this lifts the muzzle by 32.5. Aimed level, it ends up
    // 24 ahead, 7 to the right and 27 above the shooter's position.
    muzzle.z += 64.5f;
    muzzle = muzzle + axes.up * -5.5f;
    Vector3 start = muzzle + axes.up * 8;

    constexpr float reach = 600;
    TraceResult ahead =
        Collision().Trace(start, {-2, -2, -4}, {2, 2, 4}, start + axes.forward * reach, &shooter, ContentMask::Solid);
    MakeNoise(shooter, NoiseOf::Shot);
    bool isPressedAgainst = ahead.startSolid || ahead.fraction * StreamSpeed * Flame::Lifetime < 64;
    const Entity& met = *TraceShot(shooter, shooter.position, ahead.endPosition, ContentMask::LineOfFire).entity;
    // With no room ahead the fire comes back: what blocks it and the shooter both take a sixth of
    // the damage, 5 of 30, and no flame is made. Characters are exempt as shooters.
    if (!shooter.IsActor() && isPressedAgainst && !met.AsCharacter()) { // else it is he who burns
        Hit hit{.inflictor = &shooter,
                .attacker = &shooter,
                .direction = direction,
                .point = shooter.position,
                .damage = static_cast<float>(damage) / 6,
                .flags = DamageFlag::NoArmour | DamageFlag::NoKnockback,
                .cause = DamageCause::Fire};
        if (ahead.entity->damageMode != DamageMode::None) Damage().ApplyDamage(*ahead.entity, hit);
        Damage().ApplyDamage(shooter, hit);
        return;
    }
    // Reaches on by the flame's half width, to cover the gap before the place where its box
    // begins.
    if (shooter.isPlayer) BurnWhoeverTouches(shooter, muzzle + direction * Flame::Maxs.x);
    ReleaseFlame(shooter, muzzle + axes.up * -4 + axes.right * 3, direction, damage);
}
