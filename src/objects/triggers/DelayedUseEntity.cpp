/*
 * Stands in for an entity whose targets fire after a delay. Arm copies the message, labels and
 * flags it needs, so it keeps no pointer to that entity, and sets the timer; Think fires the
 * targets and frees the object. The activator is saved as a slot number and found again in
 * RestoreLinks.
 */
#include "objects/triggers/DelayedUseEntity.h"

#include "entities/EntityWorld.h"
#include "game/Services.h"
#include "persistence/SaveRecords.h"

namespace {

constexpr int32_t RecordId = 250;
constexpr std::string_view ScriptedSequenceLabel = "film_cast";

} // namespace

DelayedUseEntity::DelayedUseEntity() {
    kindId = 250;
}

void DelayedUseEntity::Arm(const Entity& fired, Entity* activator) {
    firedBy = activator;
    message = fired.message;
    targetLabel = fired.targetLabel;
    removeLabel = fired.removeLabel;
    interactFlags = fired.interactFlags;
    // The actors of a sequence leave a little before it begins.
    bool clearsStage = removeLabel == ScriptedSequenceLabel;
    // With the label film_cast a delay of 3 becomes 2.45.
    ScheduleThink(ThinkId::DelayedUseEntityThink, clearsStage ? fired.delay - 0.55f : fired.delay);
}

void DelayedUseEntity::Think() {
    World().UseTargets(*this, firedBy);
    // Has to come last, as UseTargets is still given this entity.
    World().Free(*this);
}

void DelayedUseEntity::Save(SaveRecordGroup& group) const {
    Entity::Save(group);
    group.AddRecord({.id = RecordId,
                     .ints = {World().SlotForSave(firedBy), interactFlags, static_cast<int32_t>(thinkHandler)},
                     .floats = {thinkDueTime},
                     .strings = {message, removeLabel, targetLabel}});
}

void DelayedUseEntity::Load(const SaveRecordGroup& group) {
    Entity::Load(group);
    const EntitySaveRecord& record = group.FindRecord(RecordId);
    interactFlags = record.Int(1);
    thinkHandler = static_cast<ThinkId>(record.Int(2));
    thinkDueTime = record.Float(0);
    message = record.String(0);
    removeLabel = record.String(1);
    targetLabel = record.String(2);
}

void DelayedUseEntity::RestoreLinks(const SaveRecordGroup& group) {
    // Load leaves out int 0; the slot becomes a pointer here, apart from the plain values.
    firedBy = World().GetEntity(group.FindRecord(RecordId).Int(0));
    SetThink(thinkHandler); // it has no place in the world, so nothing is linked
}
