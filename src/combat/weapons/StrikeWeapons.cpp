#include "combat/weapons/HeldWeapon.h"
#include "combat/weapons/WeaponSystem.h"
#include "combat/weapons/WeaponTable.h"
#include "entities/Character.h"
#include "entities/EffectEvent.h"
#include "entities/GameState.h"
#include "entities/ItemIndex.h"
#include "foundation/GameMath.h"

// Pipe and knife, which strike within arm's reach and need no ammunition.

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
    if (StrikeAhead(held.player, start, aim.forward, damage, 2, cause)) ++held.record.viewState.strikeCount;
    ShowEffect({.kind = EffectKind::WeaponFlash, .position = held.player.position, .subKind = flash});
    if (held.IsStillHeld()) ++held.frame;
}
