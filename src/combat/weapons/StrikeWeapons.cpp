/*
 * Swings pipe and knife, which differ only in damage, cause and flash. Strike looks from the eyes,
 * lets AimBlow turn the blow toward an enemy within reach, and leaves the damage to StrikeAhead.
 * The traces made while aiming are trials and hurt nobody.
 */
#include "assets/map/MapFormat.h"
#include "combat/damage/HitPartPool.h"
#include "combat/weapons/HeldWeapon.h"
#include "combat/weapons/Shot.h"
#include "combat/weapons/WeaponSystem.h"
#include "combat/weapons/WeaponTable.h"
#include "entities/Character.h"
#include "entities/EffectEvent.h"
#include "entities/GameState.h"
#include "entities/ItemIndex.h"
#include "entities/Sides.h"
#include "foundation/GameMath.h"
#include "world/collision/CollisionWorld.h"

// Pipe and knife, which strike within arm's reach and need no ammunition.

namespace {

bool WouldStrikeEnemy(const Entity& player, Vector3 start, Vector3 direction) {
    const Vector3 end = start + direction * BlowReach();
    const TraceResult met = Collision().Trace(start, {}, {}, end, &player, ContentMask::Shot);
    if (!met.entity->IsActor() || met.entity->side <= Side::Player) return false;
    // The box of a character with parts is larger than its body, so meeting the box isn't enough:
    // the rest of the reach has to end at a part.
    if (!HitPartPool::HasParts(*met.entity)) return true;
    return dynamic_cast<HitPartBox*>(HitParts().PlaceHitParts(*met.entity, met.endPosition, end).entity);
}

// A blow sweeps: an enemy whom it would just miss is struck too.
Vector3 AimBlow(const Entity& player, Vector3 start, Vector3 angles) {
    const auto toward = [&](float aside) { return GameMath::AnglesToAxes(angles + Vector3{0, aside, 0}).forward; };
    // Straight ahead comes first, then 8 degrees to either side, then 16. The first direction that
    // finds an enemy wins, so the blow turns no further than it must.
    for (float aside : {0.0f, -8.0f, 8.0f, -16.0f, 16.0f})
        if (WouldStrikeEnemy(player, start, toward(aside))) return toward(aside);
    return toward(0);
}

} // namespace

void WeaponSystem::PipeFrames(Character& player) {
    RunWeaponFrames(player, WeaponRowOf(ItemIndex::Pipe), &WeaponSystem::SwingPipe);
}

void WeaponSystem::KnifeFrames(Character& player) {
    RunWeaponFrames(player, WeaponRowOf(ItemIndex::Knife), &WeaponSystem::SwingKnife);
}

void WeaponSystem::SwingPipe(HeldWeapon& held) {
    Strike(held, 8, DamageCause::MeleeStrike, FlashOf::Pipe);
}

void WeaponSystem::SwingKnife(HeldWeapon& held) {
    Strike(held, 12, DamageCause::KnifeStrike, FlashOf::Knife);
}

void WeaponSystem::Strike(HeldWeapon& held, int32_t damage, DamageCause cause, int32_t flash) {
    Axes aim = GameMath::AnglesToAxes(held.record.lookAngles);
    Vector3 offset{0, 0, static_cast<float>(held.player.eyeHeight)};
    Vector3 start = GameMath::OffsetByAxes(held.player.position, offset, aim.forward, aim.right);
    const Vector3 direction = AimBlow(held.player, start, held.record.lookAngles);
    // Counts only blows that StrikeAhead reports as landed.
    if (StrikeAhead(held.player, start, direction, damage, 2, cause)) ++held.record.viewState.strikeCount;
    ShowEffect({.kind = EffectKind::WeaponFlash, .position = held.player.position, .subKind = flash});
    // The blow may have cost the player the weapon; the frame is then no longer this weapon's to
    // move.
    if (held.IsStillHeld()) ++held.frame;
}
