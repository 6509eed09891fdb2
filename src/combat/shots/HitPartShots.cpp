#include "assets/map/MapFormat.h"
#include "assets/settings/FightSettings.h"
#include "combat/damage/DamageSystem.h"
#include "combat/damage/HitPartPool.h"
#include "combat/damage/Marks.h"
#include "combat/shots/Shot.h"
#include "entities/Character.h"
#include "entities/EffectEvent.h"
#include "foundation/RandomNumbers.h"
#include "world/collision/CollisionWorld.h"
#include "world/collision/LetThrough.h"

// A character's box is larger than its body. Shots of the player that strike the box ask the parts of the body.

namespace {

// Blood on the wall close behind a head.
void MarkWallBehind(const Entity& victim, const Shot& shot, Vector3 from) {
    if (FightOptions().debrisLevel == 0) return;
    Vector3 forward = Normalized(shot.end - shot.start);
    Vector3 probe = from;
    TraceResult wall;
    do {
        Vector3 far = probe + forward * 8192;
        probe += forward * 4;
        wall = Collision().Trace(probe, far, &shot.shooter, ContentMask::Shot);
    } while (wall.entity == &victim);
    if (Distance(probe, wall.endPosition) >= 100 || wall.entity->damageMode != DamageMode::None || IsSky(wall)) return;
    int32_t size = shot.bloodMark != 0 ? shot.bloodMark : 16 * (PictureRandom().RandomInt(4) + 1);
    PlaceMark(MarkOf::Blood, size, wall);
}

bool CanHurt(const Shot& shot, const Entity& met) {
    return met.damageMode != DamageMode::None && &met != &shot.shooter;
}

struct Struck {
    Entity* asked; // whose parts were the last in the way
    TraceResult trace;
};

// Into the box that the shot has struck, and on through the gaps between the parts of bodies. It asks as many of them
// as it has passes.
Struck FollowThroughBodies(const Shot& shot, int32_t passes) {
    LetThrough missed;
    Entity* asked = shot.trace.entity;
    Vector3 from = shot.trace.endPosition;
    for (;;) {
        const TraceResult trace = HitParts().PlaceHitParts(*asked, from, shot.end);
        const bool isBody = CanHurt(shot, *trace.entity) && trace.entity->model.slotCount != 0;
        if (!isBody || --passes == 0) return {asked, trace};
        missed.Add(*asked);
        asked = trace.entity;
        from = trace.endPosition;
    }
}

} // namespace

Hit Shot::HitAt(Vector3 point, Vector3 normal) const {
    return {.inflictor = &shooter,
            .attacker = &shooter,
            .direction = aim,
            .point = point,
            .normal = normal,
            .damage = static_cast<float>(damage),
            .knockback = knockback,
            .flags = DamageFlag::Bullet,
            .cause = cause};
}

PartResult ResolveParts(Shot& shot, int32_t passes) {
    Entity& first = *shot.trace.entity;
    const bool hasOwnSurface = first.worldFlags & WorldFlag::OwnSurface;
    const Vector3 boxNormal = shot.trace.plane.normal;
    if (Character* actor = first.AsActor(); actor && !hasOwnSurface) // also when the shot goes past him
        actor->TakeHurt(ToCharacter(&shot.shooter), static_cast<float>(shot.damage));
    if (!HitPartPool::HasParts(first)) {
        Damage().ApplyDamage(first, shot.HitAt(shot.trace.endPosition, boxNormal));
        return PartResult::Ordinary;
    }

    const auto [asked, trace] = FollowThroughBodies(shot, passes);
    if (const auto* box = dynamic_cast<const HitPartBox*>(trace.entity)) {
        Hit hit = shot.HitAt(trace.endPosition, boxNormal);
        hit.part = box->part;
        hit.mesh = box->mesh;
        shot.struckPart = hit.part;
        shot.trace.endPosition = trace.endPosition;
        Damage().ApplyHitPartDamage(*asked, hit);
        if (hit.part == BodySlot::Head && !hasOwnSurface) MarkWallBehind(*asked, shot, trace.endPosition);
        return PartResult::Part;
    }
    if (CanHurt(shot, *trace.entity)) {
        shot.trace = trace;
        Damage().ApplyDamage(*trace.entity, shot.HitAt(trace.endPosition, trace.plane.normal));
        return PartResult::Ordinary;
    }
    if (hasOwnSurface) {
        Damage().ApplyDamage(first, shot.HitAt(shot.trace.endPosition, boxNormal));
        return PartResult::Ordinary;
    }
    shot.trace = trace;
    return PartResult::Passed;
}
