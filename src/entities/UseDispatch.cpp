/*
 * Runs what an entity does when it is used: DispatchUse picks a method by the entity's useHandler,
 * and RunCallback gets it with the two entities passed in, other and activator. The entity can
 * change how it answers by storing another id. Ids of related objects often share a method, which
 * then has to tell them apart itself.
 */
#include "characters/base/AnimatedMonster.h"
#include "combat/items/ItemPickupEntity.h"
#include "entities/Dispatch.h"
#include "objects/brushes/BrushEntity29.h"
#include "objects/brushes/SmallBrushes.h"
#include "objects/movers/DoorMover.h"
#include "objects/movers/PathMover36.h"
#include "objects/movers/SlidingMover33.h"
#include "objects/props/LightObjects.h"
#include "objects/props/Prop.h"
#include "objects/story/ScriptedSequence.h"
#include "objects/triggers/Emitters.h"
#include "objects/triggers/FiringTriggers.h"
#include "objects/triggers/HurtVolumes.h"
#include "objects/triggers/ItemTriggers.h"
#include "objects/triggers/MapProgress.h"

// What each use id runs.

void Entity::DispatchUse(Entity* other, Entity* activator) {
    // Passes other and activator on in this order. Both are Entity pointers, so a mix-up would
    // compile unnoticed.
    auto run = [&](auto method) { RunCallback(*this, useHandler, method, other, activator); };
    switch (useHandler) {
    case UseId::None: return;
    case UseId::AnimatedMonsterUseActivate: return run(&AnimatedMonster::UseActivate);
    case UseId::AnimatedMonsterUseMakeHostile: return run(&AnimatedMonster::UseMakeHostile);
    case UseId::ScriptedSequenceUseForward: return run(&ScriptedSequence::Use);
    case UseId::SlidingMover33Use: return run(&SlidingMover33::Use);
    case UseId::DoorMoverUse: return run(&DoorMover::Use);
    case UseId::PathMover36Use: return run(&PathMover36::Use);
    case UseId::UseRelay28Use: return run(&UseRelay28::Use);
    // Two answers to a use: with one id the brush appears, with the other it runs its regular Use.
    // The id held when the use arrives decides.
    case UseId::BrushEntity29Appear: return run(&BrushEntity29::Appear);
    case UseId::BrushEntity29Use: return run(&BrushEntity29::Use);
    case UseId::RotatingBrush30Use: return run(&RotatingBrush30::Use);
    case UseId::BrushEntity31Use: return run(&BrushEntity31::Use);
    case UseId::BrushEntity32Use: return run(&BrushEntity32::Use);
    case UseId::ItemPickupEntityReveal: return run(&ItemPickupEntity::Reveal);
    case UseId::SmallObject44Use:
    case UseId::SmallObject45Use: return run(&LightObjectBase::Use);
    // The props numbered here also share Prop::Think in RunThink. The reverse doesn't hold: 74 and
    // 130, for example, have a think there but no case here.
    case UseId::Prop104Use:
    case UseId::AnimatedProp106Use:
    case UseId::AnimatedProp107Use:
    case UseId::AnimatedProp108Use:
    case UseId::AnimatedProp109Use:
    case UseId::AnimatedProp110Use:
    case UseId::AnimatedProp112Use:
    case UseId::AnimatedProp113Use:
    case UseId::AnimatedProp111Use:
    case UseId::Prop118Use:
    case UseId::Prop126Use:
    case UseId::Prop129Use:
    case UseId::Prop131Use:
    case UseId::Prop142Use:
    case UseId::Prop143Use:
    case UseId::Prop145Use:
    case UseId::Prop146Use:
    case UseId::Prop147Use:
    case UseId::Prop148Use:
    case UseId::Prop149Use:
    case UseId::Prop150Use:
    case UseId::Prop151Use:
    case UseId::Prop152Use:
    case UseId::Prop153Use:
    case UseId::Prop154Use: return run(&Prop::Use);
    case UseId::MapExit165Use: return run(&MapExit165::Use);
    case UseId::UnitFlagSetter166Use: return run(&UnitFlagSetter166::Use);
    case UseId::ExplosionPoint168Use: return run(&ExplosionPoint168::Use);
    case UseId::BurstEmitter169Use: return run(&BurstEmitter169::Use);
    case UseId::SoundEmitter170Use: return run(&SoundEmitter170::Use);
    case UseId::EffectBurst171Use: return run(&EffectBurst171::Use);
    case UseId::EntityKind173Use: return run(&EntityKind173::Use);
    // One shared use for three kinds whose touches are separate methods. Note the B in the second
    // id; it still means the same method.
    case UseId::EntityKind174Use:
    case UseId::EntityKind175UseB:
    case UseId::EntityKind176Use: return run(&HurtVolume::Use);
    case UseId::EntityKind177Use: return run(&EntityKind177::Use);
    case UseId::InteractiveEntityBaseUse: return run(&InteractiveEntityBase::Use);
    // Named for kind 180, but run by TriggerVolume, whereas its two touches are methods of
    // EntityKind180.
    case UseId::EntityKind180Use: return run(&TriggerVolume::Use);
    case UseId::EntityKind182Use: return run(&EntityKind182::Use);
    case UseId::EntityKind183Use: return run(&EntityKind183::Use);
    // Without a case the use has no effect beyond this log line.
    default: LogMissingCallback(*this, "use", static_cast<int32_t>(useHandler));
    }
}
