/*
 * Runs what an entity does when another touches it, chosen by the id in its touchHandler. The
 * lambda hands the other entity, the plane and the surface on to RunCallback unchanged, together
 * with the method of the matching case. The entity that reacts is the one DispatchTouch is called
 * on; if both sides are to react, each needs a call of its own.
 */
#include "characters/markers/RoutePoint.h"
#include "combat/items/ItemPickup.h"
#include "combat/weapons/Projectiles.h"
#include "kinds/Dispatch.h"
#include "objects/brushes/BreakableWall.h"
#include "objects/brushes/SmallBrushes.h"
#include "objects/creatures/SmallCreature.h"
#include "objects/movers/DoorTriggerField.h"
#include "objects/movers/Trains.h"
#include "objects/movers/WallSwitch.h"
#include "objects/props/Crates.h"
#include "objects/props/ExplosiveProps.h"
#include "objects/triggers/FiringTriggers.h"
#include "objects/triggers/GroupVolumes.h"
#include "objects/triggers/HurtVolumes.h"
#include "objects/triggers/ItemTriggers.h"
#include "story/sequences/ScriptedSequence.h"
#include "story/StoryVolumes.h"

// What each touch id runs. Only a touch that a trace found has a plane and a surface.

void Entity::DispatchTouch(Entity* other, const MapPlane* plane, const MapTexInfo* surface) {
    // Captures by reference, which is enough as it is only used before DispatchTouch returns.
    // Plane and surface aren't checked here, so a touch method that reads them has to allow for a
    // touch without them.
    auto run = [&](auto method) { RunCallback(*this, touchHandler, method, other, plane, surface); };
    switch (touchHandler) {
    // Being touched without reacting is normal and mustn't reach the log of the default.
    case TouchId::None: return;
    case TouchId::PursuitLimitTouch: return run(&PursuitLimit::Touch);
    case TouchId::AlarmVolumeTouch: return run(&AlarmVolume::Touch);
    case TouchId::LiftApproachTouch: return run(&LiftApproach::Touch);
    case TouchId::StoryFlagVolumeTouch: return run(&StoryFlagVolume::Touch);
    case TouchId::MissingItemVolumeTouch: return run(&MissingItemVolume::Touch);
    case TouchId::AmbushVolumeTouch: return run(&AmbushVolume::Touch);
    case TouchId::FusePlaceTouch: return run(&FusePlace::Touch);
    case TouchId::TerritoryBorderTouch: return run(&TerritoryBorder::Touch);
    case TouchId::FarewellVolumeTouch: return run(&FarewellVolume::Touch);
    case TouchId::SwimmingCreatureTouch: return run(&SwimmingCreature::Touch);
    case TouchId::WalkingCreatureTouch: return run(&WalkingCreature::Touch);
    case TouchId::TurningTrainTouch: return run(&TurningTrain::Touch);
    case TouchId::ScriptedSequenceTouch: return run(&ScriptedSequence::Touch);
    case TouchId::SilentSideTouch: return run(&SilentSide::Touch);
    case TouchId::RoutePointTouch: return run(&RoutePoint::Touch);
    case TouchId::DoorTriggerFieldTouch: return run(&DoorTriggerField::Touch);
    case TouchId::VisitVolumeTouch: return run(&VisitVolume::Touch);
    case TouchId::WallSwitchTouch: return run(&WallSwitch::Touch);
    case TouchId::DoorMoverTouch: return run(&DoorMover::Touch);
    case TouchId::BreakableWallTouch: return run(&BreakableWall::Touch);
    // An ItemPickup has two touches, this one and ItemPickupTouch below. Changing touchHandler is
    // what switches an item from one to the other.
    case TouchId::ItemPickupTouchUnlessOwner: return run(&ItemPickup::TouchUnlessOwner);
    case TouchId::RotatingBrushTouch: return run(&RotatingBrush::Touch);
    case TouchId::ItemPickupTouch: return run(&ItemPickup::Touch);
    case TouchId::CrateTouch: return run(&Crate::Touch);
    case TouchId::PushablePropTouch: return run(&PushableProp::Touch);
    case TouchId::TopplingPropTouch: return run(&TopplingProp::Touch);
    case TouchId::GrenadeTouch: return run(&Grenade::Touch);
    case TouchId::ShellTouch: return run(&Shell::Touch);
    // The three hurting volumes each have a touch of their own, though their use ids share one
    // method in DispatchUse.
    case TouchId::DamageVolumeTouch: return run(&DamageVolume::Touch);
    case TouchId::KnockbackVolumeTouch: return run(&KnockbackVolume::Touch);
    case TouchId::BurningVolumeTouch: return run(&BurningVolume::Touch);
    case TouchId::HandInVolumeTouch: return run(&HandInVolume::Touch);
    case TouchId::RepeatingVolumeTouch: return run(&RepeatingVolume::Touch);
    case TouchId::OneShotVolumeTouch: return run(&OneShotVolume::Touch);
    // The same volume answers a touch by Touch or by TouchArmed, depending on which id it holds at
    // that moment.
    case TouchId::OneShotVolumeTouchArmed: return run(&OneShotVolume::TouchArmed);
    case TouchId::PushVolumeTouch: return run(&PushVolume::Touch);
    case TouchId::LockOpenerTouch: return run(&LockOpener::Touch);
    // The class is called Secret, without the Volume that its id has.
    case TouchId::SecretVolumeTouch: return run(&Secret::Touch);
    // An id from the enum that has no case ends here: the touch has no effect beyond the log
    // entry, which gives the id as a number.
    default: LogMissingCallback(*this, "touch", static_cast<int32_t>(touchHandler));
    }
}
