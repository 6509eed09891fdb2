/*
 * Runs what an entity does when something touches it: DispatchTouch picks a method by the entity's
 * touchHandler, and RunCallback gets it together with the other entity and the details of the
 * contact. Volumes, movers, pickups, crates and projectiles all go through this one switch. It
 * only chooses the method; whether the touch counts is left to what it calls.
 */
#include "combat/items/ItemPickupEntity.h"
#include "entities/Dispatch.h"
#include "objects/attached/Projectiles.h"
#include "objects/brushes/BrushEntity29.h"
#include "objects/brushes/SmallBrushes.h"
#include "objects/creatures/SmallCreature.h"
#include "objects/movers/DoorTriggerField.h"
#include "objects/movers/GroupMovers.h"
#include "objects/movers/SlidingMover33.h"
#include "objects/props/Crates.h"
#include "objects/props/ExplosiveProps.h"
#include "objects/story/ScriptedSequence.h"
#include "objects/triggers/FiringTriggers.h"
#include "objects/triggers/GroupVolumes.h"
#include "objects/triggers/HurtVolumes.h"
#include "objects/triggers/ItemTriggers.h"
#include "objects/triggers/RoutePoint.h"
#include "objects/triggers/StoryVolumes.h"

// What each touch id runs. Only a touch that a trace found has a plane and a surface.

void Entity::DispatchTouch(Entity* other, const MapPlane* plane, const MapTexInfo* surface) {
    // Captures the arguments by reference, which holds because the lambda never outlives this
    // call. plane and surface pass through without a test, so a method that reads them must allow
    // for a touch that has neither.
    auto run = [&](auto method) { RunCallback(*this, touchHandler, method, other, plane, surface); };
    switch (touchHandler) {
    // Touching such an entity does nothing and logs nothing.
    case TouchId::None: return;
    case TouchId::TriggerEntity3Touch: return run(&TriggerEntity3::Touch);
    case TouchId::TriggerEntity5Touch: return run(&TriggerEntity5::Touch);
    case TouchId::TriggerEntity7Touch: return run(&TriggerEntity7::Touch);
    // Four ids, one method: whatever differs between these volumes has to come from the entity or
    // its id, not from this switch.
    case TouchId::TriggerEntity8Touch:
    case TouchId::TriggerEntity11Touch:
    case TouchId::TriggerEntity16Touch:
    case TouchId::TriggerEntity17Touch: return run(&StoryFlagVolume::Touch);
    case TouchId::TriggerEntity9Touch:
    case TouchId::TriggerEntity10Touch: return run(&MissingItemVolume::Touch);
    case TouchId::TriggerEntity13Touch: return run(&TriggerEntity13::Touch);
    case TouchId::TriggerEntity14Touch: return run(&TriggerEntity14::Touch);
    case TouchId::TriggerEntity15Touch: return run(&TriggerEntity15::Touch);
    case TouchId::StoryTouchVolume59Touch: return run(&StoryTouchVolume59::Touch);
    case TouchId::SwimmingCreatureBaseTouch: return run(&SwimmingCreature::Touch);
    case TouchId::WalkingCreatureBaseTouch: return run(&WalkingCreature::Touch);
    case TouchId::GroupMover39Touch: return run(&GroupMover39::Touch);
    case TouchId::ScriptedSequenceTouchForward: return run(&ScriptedSequence::Touch);
    case TouchId::ScriptedTrigger159Touch: return run(&ScriptedTrigger159::Touch);
    case TouchId::RoutePoint66Touch:
    case TouchId::RoutePoint67Touch: return run(&RoutePoint::Touch);
    case TouchId::DoorTriggerFieldTouch: return run(&DoorTriggerField::Touch);
    case TouchId::TriggerBrush27Touch: return run(&TriggerBrush27::Touch);
    case TouchId::SlidingMover33Touch: return run(&SlidingMover33::Touch);
    case TouchId::DoorMoverTouch: return run(&DoorMover::Touch);
    case TouchId::BrushEntity29Touch: return run(&BrushEntity29::Touch);
    // The pickup has two touches, and the id it holds at the time chooses: TouchUnlessOwner here,
    // the plain Touch two cases below.
    case TouchId::ItemPickupEntityDispatchTouch: return run(&ItemPickupEntity::TouchUnlessOwner);
    case TouchId::RotatingBrush30Touch: return run(&RotatingBrush30::Touch);
    case TouchId::ItemPickupEntityTouch: return run(&ItemPickupEntity::Touch);
    case TouchId::BreakableCrate77Touch:
    case TouchId::BreakableCrate78Touch: return run(&BreakableCrateBase::Touch);
    case TouchId::PushableProp98Touch:
    case TouchId::PushablePropBaseTouch: return run(&PushableProp::Touch);
    case TouchId::BreakableProp99Touch: return run(&BreakableProp99::Touch);
    case TouchId::BouncingProjectileBaseTouch: return run(&BouncingProjectileBase::Touch);
    case TouchId::ShootableProjectile271Touch: return run(&ShootableProjectile271::Touch);
    // Kinds 174, 175 and 176 each name a touch of their own, though DispatchUse sends the use of
    // all three to HurtVolume::Use.
    case TouchId::EntityKind174Touch: return run(&EntityKind174::Touch);
    case TouchId::EntityKind175Touch: return run(&EntityKind175::Touch);
    case TouchId::EntityKind176Touch: return run(&EntityKind176::Touch);
    case TouchId::EntityKind178Touch: return run(&EntityKind178::Touch);
    case TouchId::EntityKind179Touch: return run(&EntityKind179::Touch);
    // This kind has two touch methods, so changing its touchHandler switches how it answers a
    // touch.
    case TouchId::EntityKind180Touch: return run(&EntityKind180::Touch);
    case TouchId::EntityKind180Touch2: return run(&EntityKind180::Touch2);
    case TouchId::EntityKind181Touch: return run(&EntityKind181::Touch);
    case TouchId::EntityKind183Touch: return run(&EntityKind183::Touch);
    case TouchId::FixupTrigger184Touch: return run(&FixupTrigger184::Touch);
    // A touch id without a case ends here: the touch is lost except for the log line with the id's
    // number.
    default: LogMissingCallback(*this, "touch", static_cast<int32_t>(touchHandler));
    }
}
