/*
 * Runs the flamethrower, from the trigger to the flames in the world. FireFlamethrower handles the
 * player's side: frames, ammunition, sound and the Firing flag that StopStream clears. SprayFire
 * places the nozzle and decides whether there is room for a flame, and ReleaseFlame creates it.
 * The last two need only an entity and a direction, so other characters can spray too.
 */
#include "assets/map/MapFormat.h"
#include "assets/SettingsRecord.h"
#include "assets/sounds/WeaponSounds.h"
#include "combat/damage/DamageSystem.h"
#include "combat/weapons/HeldWeapon.h"
#include "combat/weapons/Projectiles.h"
#include "combat/weapons/WeaponSystem.h"
#include "combat/weapons/WeaponTable.h"
#include "entities/Character.h"
#include "entities/ItemIndex.h"
#include "entities/LevelRecord.h"
#include "foundation/GameMath.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"
#include "world/Senses.h"
#include "world/sound/SoundSystem.h"

// The flamethrower: a short stream of fire, which characters use as well.

namespace {

constexpr int32_t LoopStart = 6; // the stream repeats the frames from here to the last fire frame
constexpr float StreamSpeed = 750;

void StopStream(HeldWeapon& held, int32_t frame) {
    held.frame = frame;
    held.player.renderFlags &= ~RenderFlag::Firing;
}

} // namespace

void WeaponSystem::FlamethrowerFrames(Character& player) {
    RunWeaponFrames(player, WeaponRowOf(ItemIndex::Flamethrower), &WeaponSystem::FireFlamethrower);
}

void WeaponSystem::FireFlamethrower(HeldWeapon& held) {
    int32_t idle = WeaponRowOf(ItemIndex::Flamethrower).FirstIdle();
    if (held.player.liquidLevel >= LiquidLevel::Waist) {
        StopUnderWater(held, idle);
        // Passes the present frame, to keep the one StopUnderWater left and only clear the flag.
        return StopStream(held, held.frame);
    }
    if (!held.player.IsAlive()) return;
    if (!held.IsAttackHeld()) {
        Sound().Play(WeaponSound::FlamesEnd, &held.player);
        soundCycle = 0;
        return StopStream(held, idle);
    }
    // Steps first, then wraps before an idle frame can show: were the first idle frame 21, frame
    // 20 would be followed by 6.
    if (++held.frame == idle) held.frame = LoopStart;
    if (held.reserve < 1) {
        ClickEmpty(held.player);
        SwitchToBestWeapon(held.player);
        return StopStream(held, LoopStart);
    }
    // The kick is added so that the fire follows the view as the player sees it.
    Axes aim = GameMath::AnglesToAxes(held.record.lookAngles + held.record.kickAngles);
    SprayFire(held.player, aim.forward, Options().general.classicRules ? 2 : 8);
    RecordShotNoise(held.player, ShotNoise::Shot);
    held.player.renderFlags |= RenderFlag::Firing;

    soundCycle = (soundCycle + 1) % std::size(WeaponSound::Flames);
    Sound().Play(WeaponSound::Flames[soundCycle], &held.player);
    // Fuel comes straight from the reserve, with no magazine. One unit is enough to fire although
    // a step costs 2, so the result is held at 0.
    held.reserve = std::max(held.reserve - 2, 0);
    held.record.lastShotNoisy = true;
}

void WeaponSystem::SprayFire(Entity& shooter, Vector3 direction, int32_t damage) {
    if (shooter.liquidLevel >= LiquidLevel::Waist) return;
    Axes axes = GameMath::AnglesToAxes(GameMath::VectorToAngles(direction));
    // The two height steps add up to 32.5 above the position. With a level aim the muzzle ends 24
    // ahead, 7 aside and 27 up, and the trace starts 8 above it.
    Vector3 muzzle = shooter.position;
    muzzle.z -= 32;
    muzzle = muzzle + direction * 24 + axes.right * 7;
    muzzle.z += 64.5f;
    muzzle = muzzle + axes.up * -5.5f;
    Vector3 start = muzzle + axes.up * 8;

    constexpr float reach = 600;
    TraceResult ahead =
        Collision().Trace(start, {-2, -2, -4}, {2, 2, 4}, start + axes.forward * reach, &shooter, ContentMask::Solid);
    RecordShotNoise(shooter, ShotNoise::Shot);
    // Speed times lifetime is 600, the same as the reach, so the product is the free distance: a
    // fraction of 0.1 means 60 units, too close for a flame.
    bool isPressedAgainst = ahead.startSolid || ahead.fraction * StreamSpeed * Flame::Lifetime < 64;
    if (!shooter.IsActor() && isPressedAgainst) {
        // With no room, the fire hurts both what is ahead and the shooter, and no flame is made. A
        // sixth of the damage applies: about 1.33 for 8.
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
    ReleaseFlame(shooter, muzzle + axes.up * -4 + axes.right * 3, direction, damage);
}

void WeaponSystem::ReleaseFlame(Entity& shooter, Vector3 from, Vector3 direction, int32_t damage) {
    auto* flame = World().Create<Flame>();
    if (!flame) return;
    flame->velocity = direction * StreamSpeed;
    // Sweeps the first 0.14 s of flight, 105 units, at once, so that somebody close by is not
    // skipped; the flame then starts where the sweep ended.
    TraceResult sweep =
        Collision().Trace(from, Flame::Mins, Flame::Maxs, from + flame->velocity * 0.14f, &shooter, ContentMask::Shot);
    Entity& met = *sweep.entity;
    // An actor already burning keeps its time and its burner; a player is set alight anew each
    // time.
    if ((met.IsActor() && met.burnTime < 0) || met.isPlayer) {
        met.burnTime = 50;
        met.burner = &shooter;
    }
    flame->position = flame->previousPosition = sweep.endPosition;
    flame->damage = damage;
    flame->ownerEntity = &shooter;
    flame->timeStamp = Level().levelTime + Flame::Lifetime;
}
