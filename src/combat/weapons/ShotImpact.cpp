/*
 * Shows, marks and records the places where shots end. DeflectShot joins the three steps for a
 * shot stopped by a surface: the effect, the noise and the bullet mark. Noise ends up in
 * RecordNoise, which keeps one entry per character, so a newer noise replaces the older one.
 */
#include "assets/map/MapFormat.h"
#include "assets/map/MapRecords.h"
#include "combat/damage/DamageSystem.h"
#include "combat/weapons/Shot.h"
#include "entities/Character.h"
#include "entities/EffectEvent.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "foundation/GameMath.h"
#include "world/physics/EntityPhysics.h"
#include "world/Senses.h"

// Where shots end.

namespace {

constexpr int32_t RingingMetal = SurfaceFlag::Metal | SurfaceFlag::Grate;
constexpr std::string_view SecondWaterSurfaceName = "water2";

} // namespace

// Compares only the beginning of the name, so "sky1" counts as well.
bool IsSky(const TraceResult& trace) {
    return trace.surface->name.starts_with("sky");
}

// The event's normal carries the way the shooter faces, not the surface's normal; what the caller
// wants shown at the surface goes into direction.
void SendImpact(int32_t kind, const Entity& shooter, Vector3 position, Vector3 direction) {
    EffectEvent event;
    event.kind = kind;
    event.position = position;
    event.direction = direction;
    event.normal = GameMath::AnglesToAxes(shooter.eulerAngles).forward;
    ShowEffect(event);
}

// Returns the colour of the splash, or 0 with no effect sent when there is no liquid, or only lava
// that the caller did not ask for. Water is tested first and wins if several contents are set.
int32_t SplashInto(const TraceResult& surface, bool lavaToo) {
    int32_t colour = 0;
    if (surface.contents & ContentFlag::Water)
        colour = surface.surface->name == SecondWaterSurfaceName ? SprayOf::SecondWater : SprayOf::Water;
    else if (surface.contents & ContentFlag::Slime) colour = SprayOf::Slime;
    else if (lavaToo && (surface.contents & ContentFlag::Lava)) colour = SprayOf::Lava;
    if (colour == 0) return 0;

    EffectEvent event;
    event.kind = EffectKind::Spray;
    event.position = surface.endPosition;
    event.direction = surface.plane.normal;
    event.subKind = colour;
    event.count = 8;
    ShowEffect(event);
    return colour;
}

void WeaponSystem::SurfaceImpact(Entity& shooter, const TraceResult& trace) {
    if (IsSky(trace)) return;
    SendImpact(EffectKind::ShotImpact, shooter, trace.endPosition, trace.plane.normal);
    if (shooter.isPlayer) RecordNoise(shooter, NoiseOf::Impact);
}

void WeaponSystem::ShowImpact(const Shot& shot) {
    if (shot.hidesEffect) return;
    Vector3 normal = shot.trace.plane.normal;
    // On metal and grates the sparks follow the aim as the surface turns it; elsewhere they leave
    // straight along the normal.
    if (shot.surfaceFlags & RingingMetal)
        SendImpact(EffectKind::Ricochet, shot.shooter, shot.trace.endPosition,
                   EntityPhysics::ClipVelocity(shot.aim, normal, 1.5f));
    else SendImpact(EffectKind::Impact, shot.shooter, shot.trace.endPosition, normal);
}

void WeaponSystem::DeflectShot(const Shot& shot) {
    if (IsSky(shot.trace)) return;
    ShowImpact(shot);
    // Recorded even when the shot hides its effect, since ShowImpact leaves only itself.
    RecordImpactNoise(shot);
    bool leavesMark = !shot.underwater && !(shot.shooter.worldFlags & WorldFlag::OwnSurface);
    if (leavesMark) Damage().PlaceMark(MarkOf::Bullet, 5, shot.trace);
}

void RecordImpactNoise(const Shot& shot) {
    if (shot.shooter.isPlayer && !shot.isQuiet) Weapons().RecordNoise(shot.shooter, NoiseOf::Impact);
}

// The noise holds until NoiseTime has passed, at the shooter's present place. In an inn each kind
// is stored as Movement, but the test above that looks at the kind passed in, so a shot there
// still replaces an earlier noise.
void WeaponSystem::RecordNoise(Entity& shooter, NoiseOf kind) {
    Character* character = shooter.AsCharacter();
    if (!character) return;
    if (kind == NoiseOf::Movement && WasHeardShooting(*character, 0)) return; // the shot drowns it
    character->noise = {.until = Level().levelTime + NoiseTime,
                        .place = shooter.position,
                        .angles = shooter.eulerAngles,
                        .kind = Level().isInn ? NoiseOf::Movement : kind};
}
