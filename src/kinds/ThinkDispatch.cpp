/*
 * Runs the think an entity has pending, chosen by the id in its thinkHandler. The id is plain
 * data, and the switch ties it to a method, which a small lambda hands to RunCallback together
 * with the entity and the id. Two ids go another way: None does nothing, and FreeSelf gives the
 * entity back to the world. An id without a case is logged. A new think therefore needs both its
 * id and a case here, while the order of the cases has no effect.
 */
#include "characters/base/AnimatedMonster.h"
#include "characters/markers/HelperEntities.h"
#include "characters/markers/HuntMarker.h"
#include "combat/damage/BodyPieces.h"
#include "combat/damage/Debris.h"
#include "combat/items/ItemPickup.h"
#include "combat/weapons/EjectedCase.h"
#include "combat/weapons/Projectiles.h"
#include "kinds/Dispatch.h"
#include "objects/brushes/SmallBrushes.h"
#include "objects/creatures/SmallCreature.h"
#include "objects/movers/DoorMover.h"
#include "objects/movers/Lift.h"
#include "objects/movers/Trains.h"
#include "objects/movers/WallSwitch.h"
#include "objects/props/Breakables.h"
#include "objects/props/Crates.h"
#include "objects/props/ExplosiveProps.h"
#include "objects/props/LightObjects.h"
#include "objects/props/Prop.h"
#include "objects/triggers/Emitters.h"
#include "objects/triggers/GroupVolumes.h"
#include "objects/triggers/MapProgress.h"
#include "objects/triggers/Trigger.h"
#include "objects/vendor/Vendor.h"
#include "story/MeetingPoint.h"
#include "story/sequences/ScriptedSequence.h"
#include "story/StandingFigures.h"
#include "story/StoryTimers.h"
#include "world/DelayedUse.h"
#include "world/EntityWorld.h"
#include "world/sound/SoundMarkers.h"

// What each think id runs.

void Entity::RunThink() {
    // Takes auto because the method pointers belong to different classes and so differ in type;
    // the lambda is compiled once for each type. It returns nothing, which lets the cases below
    // write return run(...) in a void function, and that return keeps a case from falling through
    // into the next.
    auto run = [this](auto method) { RunCallback(*this, thinkHandler, method); };
    switch (thinkHandler) {
    // Having no think is normal, so it must leave before the default, which would log it as
    // missing.
    case ThinkId::None: return;
    // An id joins the name of the class and that of the method: AnimatedMonster and MonsterTick
    // make AnimatedMonsterMonsterTick. The compiler doesn't check that the two sides of a case
    // agree, so a wrong pairing would still build.
    case ThinkId::SwimmingCreatureThink: return run(&SwimmingCreature::Think);
    case ThinkId::WalkingCreatureThink: return run(&WalkingCreature::Think);
    case ThinkId::CreatureSpawnerThink: return run(&CreatureSpawner::Think);
    case ThinkId::MoverSoundEmitterThink: return run(&MoverSoundEmitter::Think);
    case ThinkId::ScriptedSequenceThink: return run(&ScriptedSequence::Think);
    case ThinkId::ShotWatcherThink: return run(&ShotWatcher::Think);
    case ThinkId::JournalSignThink: return run(&JournalSign::Think);
    case ThinkId::PilotRiseThink: return run(&PilotRise::Think);
    case ThinkId::DelayedGoalThink: return run(&DelayedGoal::Think);
    case ThinkId::CalmingTimerThink: return run(&CalmingTimer::Think);
    // The four thinks of a MeetingPoint have an id each, as its class alone wouldn't tell which of
    // them is due.
    case ThinkId::MeetingPointStartCall: return run(&MeetingPoint::StartCall);
    case ThinkId::MeetingPointCallCharacters: return run(&MeetingPoint::CallCharacters);
    case ThinkId::MeetingPointReleaseCharacters: return run(&MeetingPoint::ReleaseCharacters);
    case ThinkId::MeetingPointRearm: return run(&MeetingPoint::Rearm);
    case ThinkId::CallSoundsThink: return run(&CallSounds::Think);
    case ThinkId::VendorThink: return run(&Vendor::Think);
    case ThinkId::LiftApproachThink: return run(&LiftApproach::Think);
    case ThinkId::BellSpotThink: return run(&BellSpot::Think);
    case ThinkId::ForemanSpotThink: return run(&ForemanSpot::Think);
    case ThinkId::AnimatedMonsterMonsterTick: return run(&AnimatedMonster::MonsterTick);
    case ThinkId::AnimatedMonsterStartThinkGround: return run(&AnimatedMonster::StartThinkGround);
    case ThinkId::AnimatedMonsterTriggeredSpawnThink: return run(&AnimatedMonster::TriggeredSpawnThink);
    case ThinkId::BodyChunkThink: return run(&BodyChunk::Think);
    case ThinkId::BodyChunkFade: return run(&BodyChunk::Fade);
    case ThinkId::BodyPieceThink: return run(&BodyPiece::Think);
    case ThinkId::GoalSearchThink: return run(&GoalSearch::Think);
    case ThinkId::LastWordsThink: return run(&LastWords::Think);
    case ThinkId::PointErrandThink: return run(&PointErrand::Think);
    case ThinkId::QuarrelJoinerThink: return run(&QuarrelJoiner::Think);
    case ThinkId::SurpriseThink: return run(&Surprise::Think);
    case ThinkId::PlaceAsideThink: return run(&PlaceAside::Think);
    case ThinkId::HuntMarkerThink: return run(&HuntMarker::Think);
    case ThinkId::DisplayCaseExplodedThink: return run(&DisplayCase::ExplodedThink);
    case ThinkId::DisplayCaseOpenedThink: return run(&DisplayCase::OpenedThink);
    // The thinks of DoorMover are spread over the switch: the three of its angular move stand
    // here, Close, SyncTeamSpeeds and SpawnTriggerField further down. Look at all six before
    // changing how a door sets its thinkHandler.
    case ThinkId::DoorMoverAngularMoveBegin: return run(&DoorMover::AngularMoveBegin);
    case ThinkId::DoorMoverAngularMoveDone: return run(&DoorMover::AngularMoveDone);
    case ThinkId::DoorMoverAngularMoveFinal: return run(&DoorMover::AngularMoveFinal);
    case ThinkId::PropThink: return run(&Prop::Think);
    case ThinkId::WallSwitchReturnThink: return run(&WallSwitch::ReturnThink);
    case ThinkId::CrateBreakThink: return run(&Crate::BreakThink);
    case ThinkId::DebrisPieceThink: return run(&DebrisPiece::Think);
    case ThinkId::DoorMoverClose: return run(&DoorMover::Close);
    // Think, MakeTouchable and, further down, DropToFloor share the one thinkHandler of an
    // ItemPickup, so setting one of them replaces whichever was pending.
    case ThinkId::ItemPickupThink: return run(&ItemPickup::Think);
    case ThinkId::ItemPickupMakeTouchable: return run(&ItemPickup::MakeTouchable);
    case ThinkId::DraggablePropSettleThink: return run(&DraggableProp::SettleThink);
    case ThinkId::FlameThink: return run(&Flame::Think);
    // The one think here that goes to the world and not through run. The entity may be gone once
    // Free has been called, so nothing may read its members afterwards; the return sees to that
    // within this function.
    case ThinkId::FreeSelf: return World().Free(*this);
    case ThinkId::LiftFindFirstPoint: return run(&Lift::FindFirstPoint);
    case ThinkId::RepeatingTimerThink: return run(&RepeatingTimer::Think);
    case ThinkId::GrenadeThink: return run(&Grenade::Think);
    case ThinkId::ItemPickupDropToFloor: return run(&ItemPickup::DropToFloor);
    // Has an id beside ItemPickupDropToFloor because the id alone picks which class's method
    // pointer is handed on.
    case ThinkId::CoilPickupDropToFloor: return run(&CoilPickup::DropToFloor);
    case ThinkId::LiftGoToNextPoint: return run(&Lift::GoToNextPoint);
    case ThinkId::GlowPointThink: return run(&GlowPoint::Think);
    case ThinkId::ShatteringPropThink: return run(&ShatteringProp::Think);
    // These three and AccelStepThink further down are methods of Mover itself. Their ids name no
    // particular kind of mover, so one case serves whatever entity was given the id.
    case ThinkId::MoverBeginConstantMove: return run(&Mover::BeginConstantMove);
    case ThinkId::MoverFinishMove: return run(&Mover::FinishMove);
    case ThinkId::MoverCalcMove: return run(&Mover::CalcMove);
    case ThinkId::TriggerRearmThink: return run(&Trigger::RearmThink);
    case ThinkId::DisplayCaseSettleThink: return run(&DisplayCase::SettleThink);
    case ThinkId::BurstingPropThink: return run(&BurstingProp::Think);
    case ThinkId::SmokeEmitterThink: return run(&SmokeEmitter::Think);
    case ThinkId::BreakSoundThink: return run(&BreakSound::Think);
    case ThinkId::FlagWatcherThink: return run(&FlagWatcher::Think);
    case ThinkId::ExplosionPointExplode: return run(&ExplosionPoint::Explode);
    case ThinkId::MoverAccelStepThink: return run(&Mover::AccelStepThink);
    case ThinkId::DoorMoverSyncTeamSpeeds: return run(&DoorMover::SyncTeamSpeeds);
    case ThinkId::CrumblingPropAnimationThink: return run(&CrumblingProp::AnimationThink);
    case ThinkId::DelayedUseThink: return run(&DelayedUse::Think);
    case ThinkId::EjectedCaseThink: return run(&EjectedCase::Think);
    // Stands apart from BurstingPropThink above, as one call runs a single id: either this step or
    // that one, never both.
    case ThinkId::BurstingPropAnimationThink: return run(&BurstingProp::AnimationThink);
    case ThinkId::FirePointThink: return run(&FirePoint::Think);
    case ThinkId::LightBeamThink: return run(&LightBeam::Think);
    case ThinkId::RainVolumeThink: return run(&RainVolume::Think);
    case ThinkId::BodyFallSoundThink: return run(&BodyFallSound::Think);
    case ThinkId::OvenThink: return run(&Oven::Think);
    case ThinkId::DoorMoverSpawnTriggerField: return run(&DoorMover::SpawnTriggerField);
    case ThinkId::DraggablePropScrapeSoundThink: return run(&DraggableProp::ScrapeSoundThink);
    case ThinkId::HeavyPropFallApart: return run(&HeavyProp::FallApart);
    case ThinkId::TopplingPropThink: return run(&TopplingProp::Think);
    case ThinkId::UnlockSoundThink: return run(&UnlockSound::Think);
    // Logs the bare number, for which an enum class needs the cast. Nothing here resets
    // thinkHandler, so the same id is reported again if the entity is asked to think again. With a
    // default present, compilers usually don't warn about an id that has no case, and this log is
    // what shows it.
    default: LogMissingCallback(*this, "think", static_cast<int32_t>(thinkHandler));
    }
}
