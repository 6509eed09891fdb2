/*
 * Runs what an entity does when it is used, chosen by the id in its useHandler. The lambda passes
 * on the other entity and the activator as two separate arguments, in that order, to the method of
 * the matching case. Some ids share a method or run one of another class than they name, so the id
 * alone doesn't tell which code runs.
 */
#include "characters/base/AnimatedMonster.h"
#include "combat/items/ItemPickup.h"
#include "kinds/Dispatch.h"
#include "objects/brushes/BreakableWall.h"
#include "objects/brushes/SmallBrushes.h"
#include "objects/movers/DoorMover.h"
#include "objects/movers/Lift.h"
#include "objects/movers/WallSwitch.h"
#include "objects/props/LightObjects.h"
#include "objects/props/Prop.h"
#include "objects/triggers/Emitters.h"
#include "objects/triggers/FiringTriggers.h"
#include "objects/triggers/HurtVolumes.h"
#include "objects/triggers/ItemTriggers.h"
#include "objects/triggers/MapProgress.h"
#include "story/sequences/ScriptedSequence.h"

// What each use id runs.

void Entity::DispatchUse(Entity* other, Entity* activator) {
    auto run = [&](auto method) { RunCallback(*this, useHandler, method, other, activator); };
    switch (useHandler) {
    // An entity that can't be used is left alone without a log entry.
    case UseId::None: return;
    case UseId::AnimatedMonsterUseActivate: return run(&AnimatedMonster::UseActivate);
    case UseId::AnimatedMonsterUseMakeHostile: return run(&AnimatedMonster::UseMakeHostile);
    case UseId::ScriptedSequenceUse: return run(&ScriptedSequence::Use);
    case UseId::WallSwitchUse: return run(&WallSwitch::Use);
    case UseId::DoorMoverUse: return run(&DoorMover::Use);
    case UseId::LiftUse: return run(&Lift::Use);
    case UseId::PortalSwitchUse: return run(&PortalSwitch::Use);
    // Appear and Use are two answers of the same wall to being used; useHandler decides which one
    // it gives.
    case UseId::BreakableWallAppear: return run(&BreakableWall::Appear);
    case UseId::BreakableWallUse: return run(&BreakableWall::Use);
    case UseId::RotatingBrushUse: return run(&RotatingBrush::Use);
    case UseId::RepeatingTimerUse: return run(&RepeatingTimer::Use);
    case UseId::SwitchableWallUse: return run(&SwitchableWall::Use);
    case UseId::ItemPickupReveal: return run(&ItemPickup::Reveal);
    case UseId::MapLightUse: return run(&MapLight::Use);
    case UseId::PropUse: return run(&Prop::Use);
    case UseId::MapExitUse: return run(&MapExit::Use);
    case UseId::FlagSetterUse: return run(&FlagSetter::Use);
    case UseId::ExplosionPointUse: return run(&ExplosionPoint::Use);
    case UseId::FirePointUse: return run(&FirePoint::Use);
    case UseId::SoundEmitterUse: return run(&SoundEmitter::Use);
    case UseId::EffectBurstUse: return run(&EffectBurst::Use);
    case UseId::CounterUse: return run(&Counter::Use);
    // Three ids, one method: the first two cases are empty and fall through to the third. A volume
    // that needs a use of its own has to be taken out of this group.
    case UseId::DamageVolumeUse:
    case UseId::KnockbackVolumeUse:
    case UseId::BurningVolumeUse: return run(&HurtVolume::Use);
    case UseId::ItemGateUse: return run(&ItemGate::Use);
    case UseId::TriggerUse: return run(&Trigger::Use);
    // Runs the method of TriggerVolume, so a change there reaches the one-shot volumes too.
    case UseId::OneShotVolumeUse: return run(&TriggerVolume::Use);
    case UseId::RelayUse: return run(&Relay::Use);
    case UseId::LockOpenerUse: return run(&LockOpener::Use);
    // Only ids without a case get here; the use is then dropped after logging.
    default: LogMissingCallback(*this, "use", static_cast<int32_t>(useHandler));
    }
}
