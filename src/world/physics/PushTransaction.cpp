/*
 * Notes the state of each entity just before it is moved, so that moves can be undone. After Begin
 * come any number of MovePusher and Carry calls, with TakeBack for a single entity that can't stay
 * where it was put. RollBack or Commit ends the step, and both empty the list. The records point
 * to the entities themselves and keep no copies of them beyond the noted fields.
 */
#include "world/physics/PushTransaction.h"

#include "entities/Entity.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"

#include <algorithm>

PushTransaction::PushTransaction() {
    // Room set aside in advance and no upper bound: the list grows when more is moved.
    constexpr size_t usualLimit = 2048;
    records.reserve(usualLimit);
}

void PushTransaction::MovePusher(Entity& pusher, Vector3 move, Vector3 turn) {
    Record(pusher, nullptr);
    pusher.position += move;
    pusher.eulerAngles += turn;
    Collision().LinkEntity(pusher);
}

void PushTransaction::Carry(Entity& entity, Vector3 displacement, Entity& pusher) {
    Record(entity, &pusher);
    entity.position += displacement;
    Collision().LinkEntity(entity);
}

void PushTransaction::Record(Entity& entity, Entity* pusher) {
    records.push_back({&entity, pusher, entity.position, entity.eulerAngles, entity.standingOn,
                       entity.standingOnLinkCount, entity.linkCount});
}

// The entity must have a record in this step, as the search result is used untested.
void PushTransaction::TakeBack(Entity& entity) {
    auto last = std::find_if(records.rbegin(), records.rend(),
                             [&](const PushedEntityRecord& record) { return record.entity == &entity; });
    Restore(*last);
    // A reverse iterator's base lies one element further on, so the next one's base is the very
    // record that was found.
    records.erase(std::next(last).base());
}

void PushTransaction::RollBack() {
    // Newest first, so an entity moved twice ends at its oldest state.
    for (auto record = records.rbegin(); record != records.rend(); ++record)
        Restore(*record);
    records.clear();
}

void PushTransaction::Restore(const PushedEntityRecord& record) {
    Entity& entity = *record.entity;
    entity.position = record.origin;
    entity.eulerAngles = record.angles;
    entity.standingOn = record.standingOn;
    entity.standingOnLinkCount = record.standingOnLinkCount;
    Collision().LinkEntity(entity);
    entity.linkCount = record.linkCount; // whoever stands on it hasn't lost it
}

void PushTransaction::Commit() {
    for (auto record = records.rbegin(); record != records.rend(); ++record) {
        Entity& entity = *record->entity;
        Entity* pusher = record->pusher;
        // Whether an entity is active is asked right before each use, since an earlier touch may
        // have changed that.
        if (entity.isPlayer && pusher && pusher->isActive) pusher->BeTouched(&entity);
        if (entity.isActive) World().TouchTriggers(entity);
    }
    records.clear();
}
