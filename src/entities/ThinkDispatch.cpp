/*
 * Runs the think an entity has set for itself: RunThink looks up the entity's thinkHandler and
 * hands the matching member function to RunCallback. The entity holds an id, not a function, so a
 * new think takes both a ThinkId and a case here. Several ids can share one method, while a class
 * with several phases has an id for each, and the id held then tells which comes next. The switch
 * is decided once per call: a handler that stores another id during its run has it looked up at
 * the next call.
 */
#include "characters/base/AnimatedMonster.h"
#include "combat/items/ItemPickupEntity.h"
#include "entities/Dispatch.h"
#include "objects/attached/BodyPieces.h"
#include "objects/attached/HelperEntities.h"
#include "objects/attached/Projectiles.h"
#include "objects/attached/PursuingHelper.h"
#include "objects/attached/SoundMarkers.h"
#include "objects/attached/WeaponEntityBase.h"
#include "objects/brushes/SmallBrushes.h"
#include "objects/creatures/SmallCreature.h"
#include "objects/movers/DoorMover.h"
#include "objects/movers/GroupMovers.h"
#include "objects/movers/PathMover36.h"
#include "objects/movers/SlidingMover33.h"
#include "objects/props/Breakables.h"
#include "objects/props/Crates.h"
#include "objects/props/Debris.h"
#include "objects/props/ExplosiveProps.h"
#include "objects/props/LightObjects.h"
#include "objects/props/Prop.h"
#include "objects/story/CallPoint.h"
#include "objects/story/ScriptedCharacterEntity.h"
#include "objects/story/ScriptedSequence.h"
#include "objects/story/StandingFigures.h"
#include "objects/story/StoryTimers.h"
#include "objects/triggers/DelayedUseEntity.h"
#include "objects/triggers/Emitters.h"
#include "objects/triggers/GroupVolumes.h"
#include "objects/triggers/InteractiveEntityBase.h"
#include "objects/triggers/MapProgress.h"

// What each think id runs.

void Entity::RunThink() {
    // Generic, because the methods below come as different types of member pointer and the
    // compiler makes one version of the lambda for each type. That takes the full class
    // definitions, hence the long list of headers. The id goes along beside the method, so
    // RunCallback knows both.
    auto run = [this](auto method) { RunCallback(*this, thinkHandler, method); };
    switch (thinkHandler) {
    // An entity that doesn't think leaves without a log line, unlike one whose id the switch
    // doesn't know.
    case ThinkId::None: return;
    case ThinkId::SwimmingCreatureBaseThink: return run(&SwimmingCreature::Think);
    case ThinkId::WalkingCreatureBaseThink: return run(&WalkingCreature::Think);
    // Both ids end in the same spawner method, so a change there reaches both. RunCallback still
    // gets the id the entity holds, not a common one.
    case ThinkId::MarkerSpawner90Think:
    case ThinkId::SwimmerSpawner135SpawnThink: return run(&CreatureSpawner::Think);
    case ThinkId::MoverSoundEmitter262Think: return run(&MoverSoundEmitter::Think);
    case ThinkId::ScriptedSequenceThink: return run(&ScriptedSequence::Think);
    case ThinkId::StoryWatcher160Think: return run(&StoryWatcher160::Think);
    case ThinkId::EntityKind251Think: return run(&EntityKind251::Think);
    case ThinkId::RuntimeEntity274Think: return run(&RuntimeEntity274::Think);
    case ThinkId::RuntimeEntity275Think: return run(&RuntimeEntity275::Think);
    case ThinkId::RuntimeEntity276Think: return run(&RuntimeEntity276::Think);
    case ThinkId::RuntimeEntity287Think: return run(&RuntimeEntity287::Think);
    // Four phases of one object, each with its own id. Whoever sets thinkHandler decides their
    // order; the switch enforces none.
    case ThinkId::TimedSoundObject65StartCall: return run(&TimedSoundObject65::StartCall);
    case ThinkId::TimedSoundObject65CallCharacters: return run(&TimedSoundObject65::CallCharacters);
    case ThinkId::TimedSoundObject65ReleaseCharacters: return run(&TimedSoundObject65::ReleaseCharacters);
    case ThinkId::TimedSoundObject65Rearm: return run(&TimedSoundObject65::Rearm);
    case ThinkId::SoundSequence267Think: return run(&SoundSequence267::Think);
    // The id is named for a ScreenPartEntity, but the code to look for is in
    // ScriptedCharacterEntity.
    case ThinkId::ScreenPartEntityThink: return run(&ScriptedCharacterEntity::Think);
    case ThinkId::TriggerEntity7Think: return run(&TriggerEntity7::Think);
    case ThinkId::StandingFigure56Think: return run(&StandingFigure56::Think);
    case ThinkId::StandingFigure57Think: return run(&StandingFigure57::Think);
    case ThinkId::AnimatedMonsterMonsterTick: return run(&AnimatedMonster::MonsterTick);
    case ThinkId::AnimatedMonsterStartThinkGround: return run(&AnimatedMonster::StartThinkGround);
    case ThinkId::AnimatedMonsterTriggeredSpawnThink: return run(&AnimatedMonster::TriggeredSpawnThink);
    // Think and Think2 are separate methods of one class. Swapping the two would still compile and
    // run the wrong one.
    case ThinkId::BodyChunkEntityThink: return run(&BodyChunkEntity::Think);
    case ThinkId::BodyChunkEntityThink2: return run(&BodyChunkEntity::Think2);
    case ThinkId::BodyPieceEntityThink: return run(&BodyPieceEntity::Think);
    case ThinkId::EntityKind240Think: return run(&EntityKind240::Think);
    case ThinkId::EntityKind241Think: return run(&EntityKind241::Think);
    case ThinkId::EntityKind242Think: return run(&EntityKind242::Think);
    case ThinkId::EntityKind243Think: return run(&EntityKind243::Think);
    case ThinkId::EntityKind244Think: return run(&EntityKind244::Think);
    case ThinkId::EntityKind245Think: return run(&EntityKind245::Think);
    case ThinkId::PursuingHelperBaseThink: return run(&PursuingHelperBase::Think);
    // The ids of this prop are only numbered; the methods tell them apart: exploded here, opened
    // for Think2, and settling for Think3, whose case stands further down.
    case ThinkId::BreakableProp69Think: return run(&BreakableProp69::ExplodedThink);
    case ThinkId::BreakableProp69Think2: return run(&BreakableProp69::OpenedThink);
    // DoorMover has further thinks below: Close, SyncTeamSpeeds and SpawnTriggerField.
    // thinkHandler holds one id at a time, so setting one of them replaces whichever was waiting.
    case ThinkId::DoorMoverAngularMoveBegin: return run(&DoorMover::AngularMoveBegin);
    case ThinkId::DoorMoverAngularMoveDone: return run(&DoorMover::AngularMoveDone);
    case ThinkId::DoorMoverAngularMoveFinal: return run(&DoorMover::AngularMoveFinal);
    // This whole group falls through to Prop::Think. Prop127Think and Prop82Think2 stay out of it,
    // as they run other methods further down. An id taken from the list without a case of its own
    // would land in the default and get a log line instead of a think.
    case ThinkId::AnimatedProp107Think:
    case ThinkId::AnimatedProp108Think:
    case ThinkId::AnimatedProp109Think:
    case ThinkId::AnimatedProp110Think:
    case ThinkId::AnimatedProp112Think:
    case ThinkId::AnimatedProp113Think:
    case ThinkId::AnimatedProp111Think:
    case ThinkId::AnimatedProp106Think:
    case ThinkId::Prop142Think:
    case ThinkId::Prop143Think:
    case ThinkId::Prop118Think:
    case ThinkId::Prop145Think:
    case ThinkId::Prop152Think:
    case ThinkId::Prop153Think:
    case ThinkId::Prop154Think:
    case ThinkId::Prop146Think:
    case ThinkId::Prop147Think:
    case ThinkId::Prop148Think:
    case ThinkId::Prop149Think:
    case ThinkId::Prop150Think:
    case ThinkId::Prop151Think2:
    case ThinkId::Prop126Think:
    case ThinkId::Prop129Think:
    case ThinkId::Prop74Think:
    case ThinkId::Prop114Think:
    case ThinkId::Prop116Think:
    case ThinkId::Prop120Think:
    case ThinkId::Prop124Think:
    case ThinkId::Prop86Think2:
    case ThinkId::Prop130Think:
    case ThinkId::Prop131Think:
    case ThinkId::Prop104Think: return run(&Prop::Think);
    case ThinkId::SlidingMover33ReturnThink: return run(&SlidingMover33::ReturnThink);
    // The three crates share one think, but only 77 and 78 have a case in DispatchTouch.
    case ThinkId::BreakableCrate77Think:
    case ThinkId::BreakableCrate78Think:
    case ThinkId::BreakableCrate79Think: return run(&BreakableCrateBase::BreakThink);
    case ThinkId::RuntimeEntityBaseThink: return run(&RuntimeEntityBase::Think);
    case ThinkId::DoorMoverClose: return run(&DoorMover::Close);
    case ThinkId::ItemPickupEntityThink: return run(&ItemPickupEntity::Think);
    case ThinkId::ItemPickupEntityMakeTouchable: return run(&ItemPickupEntity::MakeTouchable);
    // ActivePropBase3Think leads to the settling that crates and pushable props use as well, not
    // to a method named in ActivePropBase3; ActivePropBase3Think3 below does that.
    // ActivePropBaseThink, without the 3, is yet another id.
    case ThinkId::ActivePropBase3Think:
    case ThinkId::BreakableCrateBaseSettleThink:
    case ThinkId::PushableProp133Think:
    case ThinkId::PushableProp134Think: return run(&DraggableProp::SettleThink);
    case ThinkId::EntityKind273Think: return run(&EntityKind273::Think);
    // The method is Entity's own, so this id suits an entity of whatever class.
    case ThinkId::FreeSelf: return run(&Entity::FreeSelfThink);
    case ThinkId::PathMover36FindFirstPoint: return run(&PathMover36::FindFirstPoint);
    case ThinkId::BrushEntity31Think: return run(&BrushEntity31::Think);
    case ThinkId::BouncingProjectileBaseThink: return run(&BouncingProjectileBase::Think);
    case ThinkId::ItemPickupEntityDropToFloor: return run(&ItemPickupEntity::DropToFloor);
    case ThinkId::ItemPickup30DropToFloor: return run(&ItemPickup30::DropToFloor);
    case ThinkId::PathMover36GoToNextPoint: return run(&PathMover36::GoToNextPoint);
    case ThinkId::SmallObjectBaseThink: return run(&SmallObjectBase::Think);
    case ThinkId::ShatterPropBaseThink: return run(&ShatterPropBase::Think);
    // The parts of a move have separate ids: these three and AccelStepThink below. Their order in
    // the switch says nothing about which runs first.
    case ThinkId::MoverBeginConstantMove: return run(&Mover::BeginConstantMove);
    case ThinkId::MoverFinishMove: return run(&Mover::FinishMove);
    case ThinkId::MoverCalcMove: return run(&Mover::CalcMove);
    case ThinkId::InteractiveEntityBaseRearmThink: return run(&InteractiveEntityBase::RearmThink);
    case ThinkId::BreakableProp69Think3: return run(&BreakableProp69::SettleThink);
    case ThinkId::ActivePropBaseThink: return run(&ActivePropBase::Think);
    case ThinkId::EffectEmitterBaseThink: return run(&EffectEmitterBase::Think);
    case ThinkId::RuntimeEntity278Think: return run(&RuntimeEntity278::Think);
    case ThinkId::UnitFlagWatcher167Think: return run(&UnitFlagWatcher167::Think);
    case ThinkId::ExplosionPoint168Explode: return run(&ExplosionPoint168::Explode);
    case ThinkId::MoverAccelStepThink: return run(&Mover::AccelStepThink);
    case ThinkId::DoorMoverSyncTeamSpeeds: return run(&DoorMover::SyncTeamSpeeds);
    // The id is named for one prop, the method belongs to its base. Prop82Think2 below likewise
    // runs an AnimationThink, but that of ActivePropBase.
    case ThinkId::BreakableProp123Think2: return run(&BreakablePropBase::AnimationThink);
    case ThinkId::DelayedUseEntityThink: return run(&DelayedUseEntity::Think);
    case ThinkId::WeaponEntityBaseThink: return run(&WeaponEntityBase::Think);
    case ThinkId::Prop82Think2: return run(&ActivePropBase::AnimationThink);
    case ThinkId::BurstEmitter169Think: return run(&BurstEmitter169::Think);
    case ThinkId::Prop127Think: return run(&Prop127::Think);
    case ThinkId::BrushEntity26Think: return run(&BrushEntity26::Think);
    case ThinkId::RuntimeEntity286Think: return run(&RuntimeEntity286::Think);
    case ThinkId::BreakableProp92Think2: return run(&BreakableProp92::Think2);
    case ThinkId::DoorMoverSpawnTriggerField: return run(&DoorMover::SpawnTriggerField);
    case ThinkId::BreakableCrateBaseScrapeSoundThink: return run(&DraggableProp::ScrapeSoundThink);
    case ThinkId::ActivePropBase3Think3: return run(&ActivePropBase3::Think3);
    case ThinkId::BreakableProp99Think: return run(&BreakableProp99::Think);
    case ThinkId::RuntimeEntity282Think: return run(&RuntimeEntity282::Think);
    // Reached by an id without a case or a number outside the enum. Because there is a default,
    // the usual compiler warning about unhandled enum values stays quiet, so a forgotten case
    // shows only here, once such an entity thinks.
    default: LogMissingCallback(*this, "think", static_cast<int32_t>(thinkHandler));
    }
}
