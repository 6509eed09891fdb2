/*
 * Turns a finished trace into what is seen, heard and left at the spot. DeflectShot takes a bullet
 * through all of it, with the sky test first, while StrikeSurface is the shorter way for blows and
 * leaves no mark. Both show the ordinary impact through ShowImpactOn, and both make a noise only
 * on behalf of the player.
 */
#include "assets/map/MapFormat.h"
#include "assets/map/MapRecords.h"
#include "combat/damage/Marks.h"
#include "combat/shots/Shot.h"
#include "entities/Character.h"
#include "entities/EffectEvent.h"
#include "entities/GameState.h"
#include "foundation/GameMath.h"
#include "world/physics/EntityPhysics.h"
#include "world/Senses.h"

// Where shots end.

namespace {

constexpr int32_t RingingMetal = SurfaceFlag::Metal | SurfaceFlag::Grate;
constexpr std::string_view SecondWaterSurfaceName = "water2";

} // namespace

bool IsSky(const TraceResult& trace) {
    return trace.surface->name.starts_with("sky");
}

// A surface with the second name is refused even when its contents carry the water flag.
bool IsWater(const TraceResult& surface) {
    return (surface.contents & ContentFlag::Water) && surface.surface->name != SecondWaterSurfaceName;
}

static void ShowImpactOn(const TraceResult& surface, const Entity& shooter, bool isBullet) {
    ShowEffect(Effect::Impact{.position = surface.endPosition,
                              .normal = surface.plane.normal,
                              .way = GameMath::AnglesToAxes(shooter.eulerAngles).forward,
                              .isBullet = isBullet,
                              .surface = surface.surface->name});
}

void StrikeSurface(Entity& shooter, const TraceResult& trace) {
    if (IsSky(trace)) return;
    ShowImpactOn(trace, shooter, false);
    if (shooter.isPlayer) MakeNoise(shooter, NoiseOf::Impact);
}

void ShowImpact(const Shot& shot) {
    if (shot.hidesEffect) return;
    // Metal and grates get a ricochet in place of the ordinary impact, its way worked out from the
    // aim and the surface normal.
    if (!(shot.surfaceFlags & RingingMetal)) return ShowImpactOn(shot.trace, shot.shooter, true);
    ShowEffect(
        Effect::Ricochet{shot.trace.endPosition, EntityPhysics::ClipVelocity(shot.aim, shot.trace.plane.normal, 1.5f)});
}

void DeflectShot(const Shot& shot) {
    if (IsSky(shot.trace)) return;
    // A hidden effect drops only the picture; the noise and the mark still follow.
    ShowImpact(shot);
    MakeImpactNoise(shot);
    bool leavesMark = !shot.underwater && !(shot.shooter.worldFlags & WorldFlag::OwnSurface);
    if (leavesMark) PlaceMark(MarkOf::Bullet, 5, shot.trace);
}

void MakeImpactNoise(const Shot& shot) {
    if (shot.shooter.isPlayer && !shot.isQuiet) MakeNoise(shot.shooter, NoiseOf::Impact);
}
