/*
 * Carries out a blow along a short straight line within a single call. StrikeAhead and Bite both
 * go through StrikeWithin, which builds a Shot, lets TraceBlow find what it meets, and then picks
 * the sound, the noise and the way damage is dealt. The steps share the Shot, so its trace must be
 * filled before surface, target or end point are read. The result is true when a part of a body
 * was struck, and false for other hits as well as for misses.
 */
#include "assets/map/MapFormat.h"
#include "assets/map/MapRecords.h"
#include "assets/settings/FightSettings.h"
#include "assets/sounds/ThingSounds.h"
#include "assets/sounds/WeaponSounds.h"
#include "combat/damage/DamageSystem.h"
#include "combat/damage/Marks.h"
#include "combat/shots/Shot.h"
#include "combat/shots/ShotSystem.h"
#include "entities/Character.h"
#include "entities/EffectEvent.h"
#include "entities/Kinds.h"
#include "entities/PlayerRecord.h"
#include "world/collision/CollisionWorld.h"
#include "world/Senses.h"
#include "world/sound/SoundSystem.h"

// Blows within arm's reach, of the player and of characters.

namespace {

// A struck player's view is knocked back, or forward by a blow from behind.
void KickView(PlayerCharacter& player, Entity& shooter, int32_t damage) {
    // A blow of 10 tips the view by -10 from in front and by 10 from behind.
    float pitch = static_cast<float>(damage);
    player.Record().weaponKick.angles.x = IsInFront(player, shooter) ? -pitch : pitch;
}

// Ends the blow on the surface of a liquid; true when it splashed into one.
bool MeetLiquid(const Shot& shot) {
    const TraceResult& surface = shot.trace;
    // A trace that ends where it began has not travelled to a surface, so it makes no splash.
    if (!(surface.contents & ContentFlag::Liquids) || surface.endPosition == shot.start) return false;
    if (IsWater(surface))
        for (int32_t size : {8, 16, 4})
            PlaceMark(MarkOf::Water, size, surface);
    return true;
}

// Finds what the blow meets; true when that is a liquid.
bool TraceBlow(Shot& shot) {
    Entity& shooter = shot.shooter;
    // Looks from the shooter to the beginning of the blow first. What stands in between keeps the
    // trace and is struck, so a blow can't reach through a thin wall.
    shot.trace = TraceShot(shooter, shooter.position, shot.start, ContentMask::Shot);
    if (shot.trace.fraction < 1) return false; // between the shooter and where the blow begins
    int32_t mask = ContentMask::ShotAndLiquid;
    // A blow that begins in a liquid leaves liquids out, or it would end at once in the one around
    // it.
    if (Collision().PointContents(shot.start) & ContentFlag::Liquids) mask &= ~ContentFlag::Liquids;
    shot.trace = TraceShot(shooter, shot.start, shot.end, mask);
    PlayerCharacter* player = shot.trace.entity->AsPlayer();
    if (player && shot.cause != DamageCause::Bite) KickView(*player, shooter, shot.damage);
    return MeetLiquid(shot);
}

} // namespace

int32_t ImpactSound(int32_t surface) {
    struct Row {
        int32_t material, sound;
    };
    constexpr Row rows[] = {
        {SurfaceFlag::Stone, WeaponSound::HitStone},
        {SurfaceFlag::Cloth, WeaponSound::HitSoft},
        {SurfaceFlag::Soil, WeaponSound::HitSoil},
        {SurfaceFlag::Metal | SurfaceFlag::Grate | SurfaceFlag::SheetMetal, WeaponSound::HitMetal},
        {SurfaceFlag::Glass, WeaponSound::HitGlass},
        {SurfaceFlag::Wood, WeaponSound::HitWood},
    };
    // The first matching row wins: a surface marked both stone and metal sounds like stone, as
    // does one that matches no row.
    for (const Row& row : rows)
        if (surface & row.material) return row.sound;
    return WeaponSound::HitStone;
}

static float BlowReach() {
    return FightOptions().classicRules ? 48 : 80;
}

static bool StrikeParts(Shot& shot) {
    // With one pass, the parts of the first body are asked; a second body met through a gap is
    // hurt as a whole.
    switch (ResolveParts(shot, 1)) {
    case PartResult::Ordinary: return false;
    case PartResult::Passed:
        // ResolveParts has by now replaced the trace with what lies behind the body, so the mark
        // lands there.
        if (shot.trace.fraction < 1) StrikeSurface(shot.shooter, shot.trace);
        return false;
    case PartResult::Part: break;
    }
    Sound().Play(shot.struckPart == BodySlot::Head ? WeaponSound::HitHead : WeaponSound::HitSoft, &shot.shooter);
    return true;
}

static bool StrikeWithin(Entity& shooter, Vector3 start, Vector3 direction, float reach, int32_t damage,
                         int32_t knockback, DamageCause cause) {
    Shot shot{.shooter = shooter,
              .start = start,
              .aim = direction,
              .damage = damage,
              .knockback = knockback,
              .cause = cause,
              .end = start + direction * reach,
              .bloodMark = 16};
    const bool isBite = cause == DamageCause::Bite;
    const bool splashes = TraceBlow(shot);

    Entity& target = *shot.trace.entity;
    bool hasOwnSurface = target.worldFlags & WorldFlag::OwnSurface;
    shot.surfaceFlags = StruckSurface(shot.trace);
    if (shot.trace.fraction == 1 || (shot.surfaceFlags & SurfaceFlag::Sky)) return false;

    bool isLiving = target.IsActor() || target.isPlayer;
    // Lifeless things sound and are noticed even when they can't be hurt; the sound of a living
    // target waits until its damage is dealt.
    if (!isLiving && !isBite) {
        Sound().Play(splashes ? ThingSound::Splash : ImpactSound(shot.surfaceFlags), &shooter);
        MakeNoise(shooter, NoiseOf::Shot);
    }
    if (target.damageMode == DamageMode::None) {
        StrikeSurface(shooter, shot.trace);
        return false;
    }
    if (hasOwnSurface || target.kindId == Kinds::BreakableWall) StrikeSurface(shooter, shot.trace);
    // Blows by characters, and blows on the player, skip the parts and hurt the whole target
    // below.
    if (target.model.slotCount != 0 && !target.isPlayer && !shooter.IsActor()) return StrikeParts(shot);

    // Between characters of different sides a blow of 10 counts as 20.
    if (shooter.IsActor() && target.IsActor() && shooter.side != target.side) shot.damage *= 2;
    Damage().ApplyDamage(target, shot.HitAt(shot.trace.endPosition, shot.trace.plane.normal));
    if (isLiving && !isBite) Sound().Play(WeaponSound::HitSoft, &shooter);
    return false;
}

bool ShotSystem::StrikeAhead(Entity& shooter, Vector3 start, Vector3 direction, int32_t damage, int32_t knockback,
                             DamageCause cause) {
    return StrikeWithin(shooter, start, direction, BlowReach(), damage, knockback, cause);
}

bool ShotSystem::Bite(Entity& shooter, Vector3 start, Vector3 direction, int32_t damage) {
    // A bite has a fixed reach of 40, whichever rules are chosen, and hardly pushes.
    return StrikeWithin(shooter, start, direction, 40, damage, 1, DamageCause::Bite);
}
