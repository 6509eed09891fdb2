/*
 * Turns the frames of a gunner's attack moves into shots. FireWeapon settles whether this frame
 * pumps, pauses, loads or fires; then AimAtEnemy works out muzzle, direction and distance, and
 * Shoot hands them to the weapon in use. FireAside and RepeatFire lead into FireWeapon, while
 * FireVolley fires heavy rounds by itself. Between frames, mustPump, shotsFired, burstRound and
 * burstPause carry the state of the weapon.
 */
#include "assets/map/MapFormat.h"
#include "assets/sounds/WeaponSounds.h"
#include "characters/decisions/EndActions.h"
#include "characters/decisions/NavigationGoals.h"
#include "characters/gunners/VariantGunner.h"
#include "characters/quarrels/Fighting.h"
#include "combat/shots/ShotSystem.h"
#include "entities/Character.h"
#include "entities/EffectEvent.h"
#include "entities/GameState.h"
#include "foundation/GameMath.h"
#include "foundation/RandomNumbers.h"
#include "world/collision/CollisionWorld.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"
#include "world/sound/SoundSystem.h"

// How gunners fire their six weapons.

namespace {

Spread BulletSpread(const Character& gunner) {
    // Each step of the shift halves the spread: 1 gives 150 and 250, 2 gives 75 and 125.
    return {300 >> gunner.attack.spreadShift, 500 >> gunner.attack.spreadShift};
}

} // namespace

void VariantGunner::FireWeapon() {
    ShowWeapons(*this);
    bool isAside = attack.aimsAside;
    // Copied before FinishShot can clear the flag, so that the frame that pumps doesn't also fire.
    bool mustWait = mustPump;
    if (mustPump) FinishShot();
    else if (Carries(GunnerArm::HeavyGun) && gunner.firesInFours && PauseInBurst()) return;
    else mustWait = IsUpright(*this) && !isAside && LoadIfEmpty(Weapon().magazine);
    if (mustWait || !MaintainAttack(*this)) {
        ++frame;
        return;
    }
    SayAttackLine();
    Aim aim = AimAtEnemy();
    // With the rocket launcher a clear path is required instead, and without one no rocket leaves.
    if (!Carries(GunnerArm::RocketLauncher)) ReconsiderWhileFiring(aim.distance, Attacks().advancing);
    else if (!FindClearPath()) return;
    gait.desiredYaw = GameMath::VectorToYaw(aim.direction);
    Shoot(aim);
}

bool VariantGunner::LoadIfEmpty(int32_t magazine) {
    // Counts before the shot is certain. With a magazine of 8 and a count of 0, nine calls pass;
    // the tenth sees 9, clears the count and starts the reload. A magazine of 0 returns before
    // counting.
    if (magazine == 0 || shotsFired++ <= magazine) return false;
    shotsFired = 0;
    SetMove(gunner.reload);
    return true;
}

// The heavy gun fires four rounds, and pauses for the time of six.
bool VariantGunner::PauseInBurst() {
    constexpr int32_t rounds = 4;
    constexpr int32_t pause = 6;
    if (burstPause == 0) {
        // The round goes 1, 2, 3, 0. On 0, Shoot sets burstPause to 1; the next six calls raise it
        // to 7 and clear it, and the one after fires round 1.
        burstRound = (burstRound + 1) % rounds;
        return false;
    }
    if (++burstPause > pause) burstPause = 0;
    return true;
}

// Up to half a second of a moving enemy's way before or behind it, less the better it shoots. At low ones it aims low.
VariantGunner::Aim VariantGunner::AimAtEnemy() const {
    Axes axes = GameMath::AnglesToAxes(eulerAngles);
    Vector3 hand{0, 8, static_cast<float>(eyeHeight - 8)};
    Vector3 muzzle = GameMath::OffsetByAxes(position, hand, axes.forward, axes.right);
    // At skill 0 the error reaches half a second, at 2 a quarter, at 4 nothing. An enemy running
    // at 200 is thus missed by up to 50 at skill 2.
    float error = -0.5f * Random().RandomSigned() * (1 - static_cast<float>(Game().skill) / 4);
    Vector3 target = enemy->position + enemy->velocity * error;
    if (Carries(GunnerArm::RocketLauncher)) target.z -= 24;
    bool isLow = stance.uprightHeight > enemy->boundsMax.z;
    target.z +=
        isLow ? -8 * Random().RandomUnit() : static_cast<float>(enemy->eyeHeight - 4) - 16 * Random().RandomUnit();
    Vector3 direction = target - muzzle;
    // Makes the direction a unit vector and keeps its former length as the distance.
    float distance = GameMath::NormalizeInPlace(direction);
    return {muzzle, direction, distance};
}

// Else it looks for a better place, and the shot doesn't count.
bool VariantGunner::FindClearPath() {
    constexpr Vector3 halfSize{8, 8, 8};
    TraceResult path = Collision().Trace(EyesOf(*this), -halfSize, halfSize, EyesOf(*enemy), this, ContentMask::Shot);
    // The trace must end at the enemy itself; reaching the end point without touching it isn't
    // enough.
    if (path.entity == enemy) return true;
    if (!HideFrom(*this, enemy)) GiveWay(enemy);
    // Takes back what LoadIfEmpty counted earlier in the same frame.
    if (shotsFired > 0) --shotsFired;
    return false;
}

void VariantGunner::Shoot(const Aim& aim) {
    constexpr float lobRange = 512;
    const auto& [muzzle, direction, distance] = aim;
    switch (arm) {
    case GunnerArm::RapidGun:
        FireBulletAttack(muzzle, direction, 4, BulletSpread(*this), ShotStyle::CharacterRapid);
        return PlayShotSound(WeaponSound::Rapid);
    case GunnerArm::Shotgun:
        Shots().FirePellets(*this, muzzle, direction,
                            {.damage = 6, .spread = {1000, 500}, .style = ShotStyle::CharacterPellets}, 6);
        ShowMuzzleFire(muzzle);
        // Makes the next call of FireWeapon pump instead of shooting.
        mustPump = true;
        return PlayShotSound(WeaponSound::Shotgun);
    case GunnerArm::HeavyGun:
        FireHeavyRound(aim);
        // One sound covers the four rounds of a burst; a gunner that doesn't fire in fours is
        // heard with each round.
        if (burstRound == 1 || !gunner.firesInFours) PlayShotSound(WeaponSound::Aimed);
        if (burstRound == 0 && gunner.firesInFours) burstPause = 1;
        return;
    case GunnerArm::RocketLauncher:
        Shots().LaunchRocket(*this, muzzle, direction,
                             {.damage = 100, .speed = 900, .radius = 120, .blastDamage = 100});
        ShowMuzzleFire(muzzle);
        return PlayShotSound(WeaponSound::Rocket);
    case GunnerArm::Flamethrower: return FireFlame(aim);
    default:
        // Beyond 512 the throw is raised by adding 0.4 to the unit direction.
        Vector3 lob{0, 0, Distance(position, enemy->position) > lobRange ? 0.4f : 0};
        Shots().LaunchGrenade(*this, muzzle, direction + lob, {.damage = 150, .speed = 450, .fuse = 2, .radius = 256});
        return PlayShotSound(WeaponSound::GrenadeLauncher);
    }
}

void VariantGunner::FireHeavyRound(const Aim& aim) {
    Shots().FireBullet(*this, aim.muzzle, aim.direction,
                       {.damage = 15,
                        .knockback = 50,
                        .spread = BulletSpread(*this),
                        .cause = DamageCause::RifleShot,
                        .style = ShotStyle::CharacterAimed});
    ShowMuzzleFire(aim.muzzle);
}

void VariantGunner::FireFlame(const Aim& aim) {
    Shots().SprayFire(*this, aim.direction, 1);
    drawn.flags |= DrawFlag::Firing;
    // Advances before playing and wraps around, so the index stays within the list of sounds.
    flameSound = (flameSound + 1) % std::size(WeaponSound::Flames);
    PlayShotSound(WeaponSound::Flames[flameSound], 55);
}

void VariantGunner::PlayShotSound(int32_t catalogueEntry, float range) {
    Sound().Play(catalogueEntry, this, {.distance = range});
}

void VariantGunner::FireVolley() {
    if (!MaintainAttack(*this)) return SetMove(MoveOfRole(*this, MoveRole::Stand));
    if (LoadIfEmpty(Weapon().magazine)) {
        ++frame;
        return;
    }
    SayAttackLine();
    Aim aim = AimAtEnemy();
    gait.desiredYaw = GameMath::VectorToYaw(aim.direction);
    FireHeavyRound(aim);
    // The whole volley is heard once, on the first frame of the move.
    if (frame == currentMove.firstFrame) PlayShotSound(WeaponSound::Aimed);
}

void VariantGunner::RepeatFire() {
    if (Carries(GunnerArm::RapidGun)) FireWeapon();
}

void VariantGunner::FireAside() {
    if (!enemy) return SetMove(MoveOfRole(*this, MoveRole::Stand));
    if (TakeStepBlocked() || !CanStep(*this, 96)) return EndActionResume(*this);
    // Set only around this call: FireWeapon reads it to skip loading, and later shots must not
    // find it still set.
    attack.aimsAside = true;
    FireWeapon();
    attack.aimsAside = false;
}

void VariantGunner::FinishShot() {
    if (TakeStepBlocked()) EndActionResume(*this);
    // Other weapons only have their step checked here.
    if (!Carries(GunnerArm::Shotgun)) return;
    mustPump = false;
    PlayShotSound(WeaponSound::Pump);
}

void VariantGunner::PlayReloadSound() {
    if (Weapon().reloadSound != 0) PlayShotSound(Weapon().reloadSound, 55);
}
