#include "assets/map/MapFormat.h"
#include "assets/sounds/WeaponSounds.h"
#include "combat/damage/HitPartPool.h"
#include "combat/shots/Shot.h"
#include "combat/shots/ShotSystem.h"
#include "combat/weapons/HeldWeapon.h"
#include "entities/Sides.h"
#include "world/collision/CollisionWorld.h"

// The player's blows.

namespace {

bool WouldStrikeEnemy(const Entity& player, Vector3 start, Vector3 direction, float reach) {
    const Vector3 end = start + direction * reach;
    const TraceResult met = Collision().Trace(start, end, &player, ContentMask::Shot);
    if (!met.entity->IsActor() || met.entity->side <= Side::Player) return false;
    if (!HitPartPool::HasParts(*met.entity)) return true;
    return dynamic_cast<HitPartBox*>(HitParts().PlaceHitParts(*met.entity, met.endPosition, end).entity);
}

// A blow sweeps: an enemy whom it would just miss is struck too, also one over whose cap the player looks.
Vector3 AimBlow(const Entity& player, Vector3 start, Vector3 angles, float reach = BlowReach()) {
    const auto toward = [&](float down, float aside) {
        return GameMath::AnglesToAxes(angles + Vector3{down, aside, 0}).forward;
    };
    for (float down : {0.0f, 12.0f, 24.0f, 36.0f, -12.0f, -24.0f})
        for (float aside : {0.0f, -8.0f, 8.0f, -16.0f, 16.0f})
            if (const Vector3 way = toward(down, aside); WouldStrikeEnemy(player, start, way, reach)) return way;
    return toward(0, 0);
}

} // namespace

void HeldWeapon::StepUp() {
    constexpr float farthest = 128;      // from where he could speak to him
    constexpr float speedPerUnit = 8.6f; // friction has stopped him when the blow falls
    constexpr float margin = 8;
    constexpr Vector3 stair{0, 0, 24}, lift{0, 0, 1};
    const Vector3 start = PlaceOfMuzzle({}, GameMath::AnglesToAxes(record.lookAngles));
    const Vector3 ahead = AimBlow(player, start, record.lookAngles, farthest);
    const TraceResult met = Collision().Trace(start, start + ahead * farthest, &player, ContentMask::Shot);
    const bool isEnemy = met.entity->IsActor() && met.entity->IsAlive() && met.entity->side > Side::Player;
    const float missing = met.fraction * farthest - BlowReach() + margin;
    if (!isEnemy || missing <= margin || !player.standingOn) return;
    const Vector3 way = Normalized(Vector3{ahead.x, ahead.y, 0}), place = player.position + way * missing;
    const bool hasFloor = Collision().Sweep(player, place + lift, place - stair, ContentMask::Player).fraction < 1;
    if (hasFloor) player.velocity += way * (missing * speedPerUnit);
}

void HeldWeapon::Strike(int32_t damage, DamageCause cause) {
    const Vector3 start = PlaceOfMuzzle({}, GameMath::AnglesToAxes(record.lookAngles));
    const Vector3 direction = AimBlow(player, start, record.lookAngles);
    if (Shots().StrikeAhead(player, start, direction, damage, 2, cause)) ++record.viewState.strikeCount;
    Flash(0, WeaponSound::Swing);
    if (!IsStillHeld()) return;
    const bool isFirst = frame++ == weapon.fireFrames.front();
    if (!isFirst) return;
    if (IsAttackHeld()) PullTrigger();
    else frame = weapon.FirstIdle();
}
