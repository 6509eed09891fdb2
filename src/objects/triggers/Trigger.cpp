/*
 * Gives triggers their volume, their firing and their saved state. Fire uses thinkDueTime as a
 * lock, which RearmThink opens again after waitTime seconds.
 */
#include "objects/triggers/Trigger.h"

#include "entities/GameState.h"
#include "entities/SavedFields.h"
#include "entities/SaveRecords.h"
#include "world/EntityModels.h"
#include "world/EntityWorld.h"

void Trigger::InitTriggerBox() {
    if (eulerAngles != ZeroVector) direction = EntityWorld::TakeDirection(eulerAngles);
    collisionKind = CollisionKind::Trigger;
    moveKind = MoveKind::None;
    SetBrushModel(*this, model.name);
    worldFlags = WorldFlag::Hidden;
}

void Trigger::Fire() {
    if (thinkDueTime != 0) return;
    World().UseTargets(*this, firedBy);
    if (waitTime > 0) {
        ScheduleThink<&Trigger::RearmThink>(waitTime);
    } else {
        // Freed a step later because the caller may still be using this entity. Until then the
        // pending think blocks Fire.
        answersTouch = false;
        ScheduleThink<&Entity::FreeSelf>(StepSeconds);
    }
}

void Trigger::Use(Entity*, Entity* activator) {
    firedBy = activator;
    Fire();
}

void Trigger::ListSaved(SavedFields& saved) {
    // Fields that only some derived classes use, such as nextHitTime, are saved here for all of
    // them.
    saved.Record(SavedRecord::Trigger, usesLeft, solidCode, collisionKind, think, answersUse, answersTouch, moveKind,
                 worldFlags, firedBy, thinkDueTime, waitTime, delay, nextHitTime);
}
