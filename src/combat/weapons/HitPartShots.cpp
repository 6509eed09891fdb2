/*
 * Finds out what a shot really strikes once its trace has met a target. ResolveParts asks the
 * parts of the body, applies the damage itself and tells its caller whether an ordinary target, a
 * part or neither was struck. It also moves shot.trace on to the place the shot reached, so that
 * what follows the call works from there. HitAt builds the damage record that each of these
 * outcomes starts from.
 */
#include "assets/map/MapFormat.h"
#include "assets/SettingsRecord.h"
#include "combat/damage/DamageSystem.h"
#include "combat/damage/HitPartBox.h"
#include "combat/damage/HitPartPool.h"
#include "combat/weapons/Shot.h"
#include "entities/Character.h"
#include "entities/EffectEvent.h"
#include "foundation/GameMath.h"
#include "world/collision/CollisionWorld.h"
#include "world/collision/LetThrough.h"

#include <optional>

// A character's box is larger than its body. Shots of the player that strike the box ask the parts of the body.

namespace {

// Blood on the wall close behind a head.
void MarkWallBehind(const Entity& victim, const Shot& shot, Vector3 from) {
    if (Options().general.debrisLevel == 0) return;
    Vector3 forward = Normalized(shot.end - shot.start);
    Vector3 probe = from;
    TraceResult wall;
    // Each pass starts 4 units further along the shot, until the trace no longer meets the victim;
    // otherwise the body would hide the wall.
    do {
        Vector3 far = probe + forward * 8192;
        probe += forward * 4;
        wall = Collision().Trace(probe, {}, {}, far, &shot.shooter, ContentMask::Shot);
    } while (wall.entity == &victim);
    if (Distance(probe, wall.endPosition) >= 100 || wall.entity->damageMode != DamageMode::None || IsSky(wall)) return;
    int32_t size = shot.bloodMark != 0 ? shot.bloodMark : 16 * (Random().RandomInt(4) + 1);
    Damage().PlaceDecal(MarkOf::Blood, size, wall);
}

} // namespace

// Attacker and inflictor are both the shooter, since a bullet is no entity of its own. The part is
// left unset here; ResolveParts adds it.
Hit Shot::HitAt(Vector3 point, Vector3 normal) const {
    return {.inflictor = &shooter,
            .attacker = &shooter,
            .direction = aim,
            .point = point,
            .normal = normal,
            .damage = static_cast<float>(damage),
            .knockback = knockback,
            .flags = DamageFlags::Bullet,
            .cause = cause};
}

// `passes` limits how many characters are asked for their parts. With 2, a second character behind
// the first is still asked, but a third behind a gap in the second is hurt as a whole.
PartResult ResolveParts(Shot& shot, int32_t passes) {
    Entity* first = shot.trace.entity;
    Entity* target = first;
    // Comes before the parts are asked, so an actor gets it even if the shot then slips through a
    // gap.
    if (Character* actor = target->AsActor(); actor && !(target->worldFlags & WorldFlag::OwnSurface))
        actor->TakeHurt(ToCharacter(&shot.shooter), static_cast<float>(shot.damage));

    Vector3 boxNormal = shot.trace.plane.normal;
    Vector3 from = shot.trace.endPosition;
    if (!HitPartPool::HasParts(*target)) {
        Damage().ApplyDamage(*target, shot.HitAt(from, boxNormal));
        return PartResult::Ordinary;
    }
    // The optional lets the branches below end this before they apply damage, not only at the
    // return.
    std::optional<LetThrough> passed(std::in_place); // characters whose parts it has missed
    for (; passes > 0; --passes) {
        TraceResult behind = HitParts().PlaceHitParts(*target, from, shot.end);
        Entity& met = *behind.entity;
        if (const auto* box = dynamic_cast<const HitPartBox*>(&met)) {
            Hit hit = shot.HitAt(behind.endPosition, boxNormal);
            hit.part = box->part;
            hit.subPart = box->mesh;
            shot.struckPart = hit.part;
            // Only the end moves; the rest of the trace still describes the box met first.
            shot.trace.endPosition = behind.endPosition;
            passed.reset();
            Damage().ApplyHitPartDamage(*target, hit);
            if (hit.part == HitPart::Head && !(first->worldFlags & WorldFlag::OwnSurface))
                MarkWallBehind(*target, shot, behind.endPosition);
            return PartResult::Part;
        }
        bool isHurt = met.damageMode != DamageMode::None && &met != &shot.shooter;
        if (isHurt && met.modelSlotCount != 0 && passes > 1) { // another character behind the gap
            passed->Add(*target);
            target = &met;
            from = behind.endPosition;
            continue;
        }
        passed.reset();
        if (isHurt) {
            shot.trace = behind;
            Damage().ApplyDamage(met, shot.HitAt(behind.endPosition, behind.plane.normal));
            return PartResult::Ordinary;
        }
        // Such a target is hurt even when the shot missed its parts, at the point where its box
        // was met.
        if (first->worldFlags & WorldFlag::OwnSurface) {
            Damage().ApplyDamage(*first, shot.HitAt(shot.trace.endPosition, boxNormal));
            return PartResult::Ordinary;
        }
        shot.trace = behind;
        return PartResult::Passed;
    }
    return PartResult::Passed;
}
