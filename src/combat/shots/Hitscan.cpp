/*
 * Fires bullets as traces that are finished before the call returns. FireBullet checks the way to
 * the muzzle, scatters the end point, traces, lets the shot on through sheer things or into
 * liquid, and gives what was met to StrikeTarget; the trail or streak comes last because it needs
 * the final end point. The Shot carries the state between these steps, and a step that traces anew
 * changes what the later ones see. Two times kept in ShotSystem outlive the shot and thin out
 * splash marks and close impacts. TraceShot also serves blows and launches.
 */
#include "assets/map/MapFormat.h"
#include "assets/map/MapRecords.h"
#include "assets/sounds/WeaponSounds.h"
#include "combat/damage/DamageSystem.h"
#include "combat/damage/Marks.h"
#include "combat/shots/Shot.h"
#include "combat/shots/ShotSystem.h"
#include "entities/Character.h"
#include "entities/EffectEvent.h"
#include "entities/Entity.h"
#include "entities/GameState.h"
#include "entities/Kinds.h"
#include "entities/LevelRecord.h"
#include "entities/Sides.h"
#include "foundation/GameMath.h"
#include "foundation/RandomNumbers.h"
#include "world/collision/CollisionWorld.h"
#include "world/collision/LetThrough.h"
#include "world/Senses.h"
#include "world/sound/SoundInstance.h"
#include "world/sound/SoundSystem.h"

// Bullets: instant, straight, and far.

namespace {

constexpr float Range = 8192;

bool IsLiquid(int32_t contents) {
    return (contents & ContentFlag::Liquids) != 0;
}

// A point at full range from `from`, off the line by chance.
Vector3 Scatter(Vector3 from, Vector3 direction, Spread spread) {
    Axes axes = GameMath::AnglesToAxes(GameMath::VectorToAngles(direction));
    // The spread is measured at full range. A horizontal spread of 200 and a random 0.5 put the
    // end 100 to the right at 8192, which is 12.5 at a distance of 1024.
    float right = Random().RandomSigned() * static_cast<float>(spread.horizontal);
    float up = Random().RandomSigned() * static_cast<float>(spread.vertical);
    return from + axes.forward * Range + axes.right * right + axes.up * up;
}

// The shot is heard where it strikes.
void RingSurface(const Shot& shot) {
    if (shot.trace.fraction == 1 || IsSky(shot.trace) || IsLiquid(shot.trace.contents)) return;
    if (shot.surfaceFlags & (SurfaceFlag::Metal | SurfaceFlag::Grate)) ShowEffect(Effect::RicochetBack{shot.start});
    const bool isBody = shot.trace.entity->IsActor() || shot.trace.entity->isPlayer;
    const int32_t sound = isBody ? WeaponSound::HitSoft : ImpactSound(shot.surfaceFlags);
    auto impact = Sound().PlayAt(sound, shot.trace.endPosition);
    if (impact) impact->SetVolume(0.35f);
}

// The two pass through each other.
bool StandInOnePlace(const Entity& player, const Entity& companion) {
    // Height is left out: with boxes that reach 16 from the middle, two people less than 32 apart
    // on the ground plan count as overlapping.
    return Length(Vector2(companion.position - player.position)) < player.boundsMax.x + companion.boundsMax.x;
}

// A friend's weapon spares the player, and his spares who follows him while they stand in one place.
bool Spares(const Entity& shooter, const Entity& met) {
    if (shooter.isPlayer) return Follows(met, shooter) && StandInOnePlace(shooter, met);
    const Character* person = shooter.AsActor();
    // Distance doesn't matter here. A character on the player's side spares him until the player
    // is his enemy.
    return person && met.isPlayer && person->side == met.side && person->enemy != &met;
}

// Most shots go on behind grates, curtains and the like, once.
void PassThrough(Shot& shot) {
    const Entity& met = *shot.trace.entity;
    bool isSheerEntity = met.drawn.flags & DrawFlag::LetsShotsThrough;
    // A breakable wall stops the shot even when its entity is marked as letting shots through,
    // unless the contents struck are sheer; otherwise it would not be hit and could not break.
    bool isSheer = (isSheerEntity && met.kindId != Kinds::BreakableWall) || (shot.trace.contents & ContentFlag::Sheer);
    // A random 0.95 stops the shot at the grate, 0.5 lets it go on.
    if (!isSheer || Random().RandomSigned() >= 0.93f) return;
    // The new trace begins a little beyond the point struck, so that it doesn't meet the same
    // thing at once. It is not repeated: a second grate behind the first is hit.
    Vector3 from = shot.trace.endPosition + shot.aim * (isSheerEntity ? 12.0f : 4.0f);
    shot.trace = TraceShot(shot.shooter, from, shot.end, ContentMask::Shot);
}

void TraceTrail(const Shot& shot) {
    Vector3 direction = Normalized(shot.trace.endPosition - shot.liquidEntry);
    // Two units short of the hit, so that the point tested lies before the struck surface and not
    // in it.
    Vector3 end = shot.trace.endPosition - direction * 2;
    if (!IsLiquid(Collision().PointContents(end))) // the shot left the liquid on the way
        end = Collision().Trace(end, shot.liquidEntry, shot.trace.entity, ContentFlag::Liquids).endPosition;
    ShowEffect(Effect::Bubbles{shot.liquidEntry, end});
}

void ShowStreak(const Shot& shot, const ShotStyle& style) {
    if (style.lifetime == 0) return;
    // The sideways and downward offsets follow the way the shooter faces, while the distance ahead
    // follows the aim. A style with ahead 45, aside 16 and below 12 begins 45 along the aim, 16 to
    // the right and 12 down; a negative aside begins on the left.
    Axes axes = GameMath::AnglesToAxes(shot.shooter.eulerAngles);
    ShowEffect(
        Effect::Tracer{.start = shot.start + shot.aim * style.ahead + axes.right * style.aside - axes.up * style.below,
                       .end = shot.trace.endPosition,
                       .colour = style.colour,
                       .lifetime = style.lifetime,
                       .width = style.width,
                       .look = style.look});
}

} // namespace

static constexpr Vector3 PistolFire{0.925f, 0.372f, 0.007f}, PelletFire{0.862f, 0.462f, 0.196f},
    RapidFire{0.949f, 0.478f, 0.023f}, RifleFire{0.933f, 0.317f, 0.219f};

// The styles are filled in at compile time, so static objects elsewhere may use them during their
// own start-up.
constinit const ShotStyle ShotStyle::Pistol{45.5f, 16, 12, PistolFire, 0.25f, 0.5f, TracerLook::Streak};
constinit const ShotStyle ShotStyle::QuietPistol{57, 16, 14, PistolFire, 0.15f, 0.4f, TracerLook::Streak};
constinit const ShotStyle ShotStyle::Shotgun{72, 16, 15, PelletFire, 0.25f, 0.75f, TracerLook::ShortLine};
constinit const ShotStyle ShotStyle::MachinePistol{41, 16, 10, RapidFire, 0.5f, 0.5f, TracerLook::FastStreak};
constinit const ShotStyle ShotStyle::Rifle{67, 16, 12.5f, RifleFire, 0.3f, 1, TracerLook::Line};
constinit const ShotStyle ShotStyle::RifleWithDrum{78, 16, 12.5f, RifleFire, 0.3f, 1, TracerLook::Line};
constinit const ShotStyle ShotStyle::CharacterLeft{25, -12, 6, PistolFire, 0.25f, 0.5f, TracerLook::Streak};
constinit const ShotStyle ShotStyle::CharacterRight{25, 7.5f, 6, PistolFire, 0.25f, 0.5f, TracerLook::Streak};
constinit const ShotStyle ShotStyle::CharacterPellets{30, 3.5f, 3, PelletFire, 0.25f, 0.75f, TracerLook::ShortLine};
constinit const ShotStyle ShotStyle::CharacterRapid{38, -9.5f, 9.5f, RapidFire, 0.5f, 0.5f, TracerLook::FastStreak};
constinit const ShotStyle ShotStyle::CharacterAimed{40, 0, 12.5f, RifleFire, 0.3f, 1, TracerLook::Line};

TraceResult TraceShot(const Entity& shooter, Vector3 from, Vector3 to, int32_t mask) {
    LetThrough spared;
    for (;;) {
        const TraceResult met = Collision().Trace(from, to, &shooter, mask);
        // Adding a spared entity takes it out of the way of the next trace. When the list accepts
        // no more, the entity is returned as met, spared or not, which keeps the loop finite.
        if (!Spares(shooter, *met.entity) || !spared.Add(*met.entity)) return met;
    }
}

int32_t StruckSurface(const TraceResult& trace) {
    bool hasOwn = trace.entity->worldFlags & WorldFlag::OwnSurface;
    // An entity with a surface of its own overrides the flags of the map surface that the trace
    // reports.
    return hasOwn ? trace.entity->surfaceFlags : static_cast<int32_t>(trace.surface->flags);
}

void ShotSystem::FireBullet(Entity& shooter, Vector3 start, Vector3 direction, const Bullet& bullet) {
    Shot shot{.shooter = shooter,
              .start = start,
              .aim = direction,
              .damage = bullet.damage,
              .knockback = bullet.knockback,
              .cause = bullet.cause,
              .isQuiet = bullet.isQuiet,
              .end = start + direction * Range};
    if (!shot.isQuiet) MakeNoise(shooter, NoiseOf::Shot);

    // If something stands before the muzzle, this trace is kept and that thing is struck. Scatter,
    // sheer things and liquid are then skipped.
    shot.trace = TraceShot(shooter, shooter.position, start, ContentMask::Shot);
    if (shot.trace.fraction == 1) { // nothing between the shooter and the muzzle
        shot.end = Scatter(start, direction, bullet.spread);
        int32_t mask = ContentMask::ShotAndLiquid;
        if (IsLiquid(Collision().PointContents(start))) {
            shot.underwater = true;
            shot.liquidEntry = start;
            // Without this the trace would end at the muzzle, in the liquid it starts from.
            mask &= ~ContentFlag::Liquids;
        }
        shot.trace = TraceShot(shooter, start, shot.end, mask);
        shot.surfaceFlags = StruckSurface(shot.trace);
        // Rings before PassThrough replaces the trace, so a grate is heard even when the bullet
        // goes on behind it.
        RingSurface(shot);
        PassThrough(shot);
        if (IsLiquid(shot.trace.contents))
            EnterLiquid(shot, {2 * bullet.spread.horizontal, 2 * bullet.spread.vertical});
    }
    // Read again, since passing through or entering liquid may have changed what was met.
    shot.surfaceFlags = StruckSurface(shot.trace);
    if (shot.trace.fraction < 1 && !(shot.surfaceFlags & SurfaceFlag::Sky)) StrikeTarget(shot);
    if (shot.underwater) TraceTrail(shot);
    else ShowStreak(shot, bullet.style);
}

void ShotSystem::FirePellets(Entity& shooter, Vector3 start, Vector3 direction, const Bullet& pellet, int32_t count) {
    // Each pellet is a bullet with its own scatter and full damage. The shooter is asked before
    // each one, because what an earlier pellet did may have ended him.
    for (; count > 0 && shooter.isActive; --count)
        FireBullet(shooter, start, direction, pellet);
}

void ShotSystem::EnterLiquid(Shot& shot, Spread spread) {
    const TraceResult surface = shot.trace;
    shot.underwater = true;
    shot.liquidEntry = surface.endPosition;
    if (!Identical(surface.endPosition, shot.start)) {
        // A time of 300 kept from a longer level would hold back marks until 300.75 in the new
        // one.
        if (splashMarkTime > Level().levelTime) splashMarkTime = 0; // of another level
        if (Level().levelTime - 0.75f > splashMarkTime) {
            for (int32_t size : {8, 16, 4})
                PlaceMarkOnEntity(MarkOf::Water, size, surface);
            splashMarkTime = Level().levelTime;
        }
        // The old line serves as a direction without being normalized, as Scatter turns it into
        // angles first.
        shot.end = Scatter(shot.liquidEntry, shot.end - shot.start, spread);
    }
    shot.trace = TraceShot(shot.shooter, shot.liquidEntry, shot.end, ContentMask::Shot);
}

void ShotSystem::StrikeTarget(Shot& shot) {
    // Of many shots at something close only the first in a tenth of a second shows its impact.
    float distance = Distance(shot.trace.endPosition, shot.shooter.position);
    float now = Level().levelTime;
    // A shot at 10.0 is shown and sets the limit to 10.1; one at 10.05 is hidden and doesn't
    // extend it, so one at 10.15 shows again. The upper bound ignores a far later limit left by
    // another level.
    shot.hidesEffect = distance < 96 && closeImpactUntil > now && closeImpactUntil <= now + 0.1f;
    if (!shot.hidesEffect) closeImpactUntil = now + 0.1f;

    Entity& target = *shot.trace.entity;
    if (target.damageMode == DamageMode::None) return DeflectShot(shot);
    if (distance < 64) { // point blank
        shot.damage *= 2;
        shot.bloodMark = 64;
    }
    if ((target.worldFlags & WorldFlag::OwnSurface) || target.kindId == Kinds::BreakableWall) {
        ShowImpact(shot);
        MakeImpactNoise(shot);
    }
    // Other shooters hurt the whole target, without asking for its parts.
    if (shot.shooter.isPlayer && target.model.slotCount != 0) {
        constexpr int32_t charactersInARow = 8;
        // In the other outcomes ResolveParts has already dealt the damage. After a pass the trace
        // holds what lies beyond the bodies, so its surface is read anew.
        if (ResolveParts(shot, charactersInARow) == PartResult::Passed) {
            shot.surfaceFlags = StruckSurface(shot.trace);
            if (shot.trace.fraction < 1) DeflectShot(shot);
        }
        return;
    }
    if (shot.shooter.IsActor() && target.IsActor() && shot.shooter.side != target.side && target.side != Side::Player)
        shot.damage *= 2;
    Damage().ApplyDamage(target, shot.HitAt(shot.trace.endPosition, shot.trace.plane.normal));
}
