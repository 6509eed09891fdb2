/*
 * Fires an entity's targets on use, then either waits to be armed again or removes itself. A
 * thinkDueTime other than 0 is the lock: Fire refuses while it is set, and RearmThink clears it.
 * Save and Load keep the state as a list of numbers without names, and RestoreLinks turns the
 * saved slot back into an entity in a step of its own.
 */
#include "objects/triggers/InteractiveEntityBase.h"

#include "assets/ModelCache.h"
#include "entities/EntityWorld.h"
#include "game/GameRoot.h"
#include "game/Services.h"
#include "persistence/SaveRecords.h"

static constexpr int32_t InteractiveRecord = 309;

void InteractiveEntityBase::InitTriggerBox() {
    if (!(eulerAngles == ZeroVector)) EntityWorld::SetMoveDirection(eulerAngles, moveDirection);
    collisionKind = CollisionKind::Trigger;
    moveKind = MoveKind::None;
    Models().SetEntityInlineModel(*this, modelName);
    worldFlags = WorldFlag::Hidden;
}

void InteractiveEntityBase::Fire() {
    if (thinkDueTime != 0) return;
    World().UseTargets(*this, firedBy);
    if (waitTime > 0) {
        ScheduleThink(ThinkId::InteractiveEntityBaseRearmThink, waitTime);
    } else {
        // The entity is freed one step later, since whoever called Fire may still be working with
        // it. Until then touches are off, and the scheduled think makes Fire refuse further uses.
        touchHandler = TouchId::None;
        ScheduleThink(ThinkId::FreeSelf, GameRoot::StepSeconds);
    }
}

void InteractiveEntityBase::Use(Entity*, Entity* activator) {
    firedBy = activator;
    Fire();
}

void InteractiveEntityBase::Save(SaveRecordGroup& group) const {
    Entity::Save(group);
    // Load finds these values by position alone, so their order has to match its indices. Ints 0
    // to 7 are read there, and int 8, the slot of firedBy, in RestoreLinks.
    group.AddRecord({.id = InteractiveRecord,
                     .ints = {count, solidCode, static_cast<int32_t>(collisionKind), static_cast<int32_t>(thinkHandler),
                              static_cast<int32_t>(useHandler), static_cast<int32_t>(touchHandler),
                              static_cast<int32_t>(moveKind), worldFlags, World().SlotForSave(firedBy)},
                     .floats = {thinkDueTime, waitTime, delay, timeStamp}});
}

void InteractiveEntityBase::Load(const SaveRecordGroup& group) {
    Entity::Load(group);
    const EntitySaveRecord& record = group.FindRecord(InteractiveRecord);
    count = record.Int(0);
    solidCode = record.Int(1);
    collisionKind = static_cast<CollisionKind>(record.Int(2));
    SetThink(static_cast<ThinkId>(record.Int(3)));
    useHandler = static_cast<UseId>(record.Int(4));
    touchHandler = static_cast<TouchId>(record.Int(5));
    moveKind = static_cast<MoveKind>(record.Int(6));
    worldFlags = record.Int(7);
    thinkDueTime = record.Float(0);
    waitTime = record.Float(1);
    delay = record.Float(2);
    timeStamp = record.Float(3);
}

void InteractiveEntityBase::RestoreLinks(const SaveRecordGroup& group) {
    // Load leaves this one out because a slot number can only be turned into an entity once that
    // entity exists.
    firedBy = World().GetEntity(group.FindRecord(InteractiveRecord).Int(8));
    Entity::RestoreLinks(group);
}
