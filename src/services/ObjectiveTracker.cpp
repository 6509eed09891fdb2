/*
 * Answers every call on the tracker by passing that member's own qualified name to Unbuilt and
 * doing nothing else. No body reads its arguments, which is why the parameters have no names, and
 * no body touches the tracker's state or calls another member. The Entity and ItemDef arguments
 * are therefore left as they were.
 */
#include "services/ObjectiveTracker.h"

#include "foundation/Unbuilt.h"

void ObjectiveTracker::StartObjective(uint64_t) {
    Unbuilt("ObjectiveTracker::StartObjective");
}
void ObjectiveTracker::CompleteObjective(uint64_t) {
    Unbuilt("ObjectiveTracker::CompleteObjective");
}
void ObjectiveTracker::FailObjective(uint64_t) {
    Unbuilt("ObjectiveTracker::FailObjective");
}
// The only one here with a result, so it takes the templated form of Unbuilt and hands its bool
// straight back. The id has no influence on the answer.
bool ObjectiveTracker::IsActive(uint64_t) const {
    return Unbuilt<bool>("ObjectiveTracker::IsActive");
}
void ObjectiveTracker::RestorePopups() {
    Unbuilt("ObjectiveTracker::RestorePopups");
}
void ObjectiveTracker::ClearMasks() {
    Unbuilt("ObjectiveTracker::ClearMasks");
}
void ObjectiveTracker::Reset() {
    Unbuilt("ObjectiveTracker::Reset");
}
void ObjectiveTracker::OnStoryEvent(int32_t) {
    Unbuilt("ObjectiveTracker::OnStoryEvent");
}
void ObjectiveTracker::OnStoryFlag(Entity&, int32_t, int32_t) {
    Unbuilt("ObjectiveTracker::OnStoryFlag");
}
void ObjectiveTracker::CheckItemPickup(Entity&, const ItemDef&) {
    Unbuilt("ObjectiveTracker::CheckItemPickup");
}
void ObjectiveTracker::CheckLockedUse(Entity&, Entity&, int32_t) {
    Unbuilt("ObjectiveTracker::CheckLockedUse");
}
void ObjectiveTracker::CheckKeyUnlock(Entity&, Entity&, int32_t) {
    Unbuilt("ObjectiveTracker::CheckKeyUnlock");
}
void ObjectiveTracker::CheckDoor34Use(Entity&, Entity*) {
    Unbuilt("ObjectiveTracker::CheckDoor34Use");
}
void ObjectiveTracker::CheckDoor35Use(Entity&, Entity*) {
    Unbuilt("ObjectiveTracker::CheckDoor35Use");
}
void ObjectiveTracker::CheckKind173Use(Entity&) {
    Unbuilt("ObjectiveTracker::CheckKind173Use");
}
void ObjectiveTracker::CheckKind177Use(Entity&, Entity*, const ItemDef&) {
    Unbuilt("ObjectiveTracker::CheckKind177Use");
}
void ObjectiveTracker::CheckKind180Touch(Entity&, Entity*) {
    Unbuilt("ObjectiveTracker::CheckKind180Touch");
}
void ObjectiveTracker::ShowStandingFigureLine(Entity&) {
    Unbuilt("ObjectiveTracker::ShowStandingFigureLine");
}
