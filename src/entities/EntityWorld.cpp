/*
 * Gives access by slot to the entities of an attached `EntityTable` and runs the step of a single
 * one. The table is only borrowed: its pointer starts out null and isn't checked, so
 * `AttachEntityTable` has to come before any lookup, including those for the world and the player,
 * which go through `GetEntity`.
 */
#include "entities/EntityWorld.h"

#include "entities/Entity.h"
#include "entities/EntityTable.h"
#include "foundation/Unbuilt.h"
#include "game/Services.h"
#include "world/physics/EntityPhysics.h"

// A bound for loops over slots, not the number of living entities: empty slots below it count too,
// and a new table already answers 2.
int32_t EntityWorld::GetEntityCount() const {
    return table->count;
}
Entity* EntityWorld::GetEntity(int32_t slot) const {
    // The range is tested before the array is touched. With a count of 5, slots 0 to 4 are looked
    // up, while -1 and 5 give null; a slot within the range may be empty and give null too, so
    // callers must check.
    return slot >= 0 && slot < table->count ? table->slots[slot] : nullptr;
}
void EntityWorld::RunEntity(Entity& entity) {
    // Physics comes first, so what follows meets the entity as this step has left it. The same
    // reference is used again afterwards, so the record must still exist when `Run` returns.
    Physics().Run(entity);
    PlayEntityEvent(entity);
}

int32_t EntityWorld::AllocateSlot() {
    NoteUnbuilt("EntityWorld::AllocateSlot");
    return -1;
}
void EntityWorld::Free(Entity&) {
    Unbuilt("EntityWorld::Free");
}
Entity* EntityWorld::FindNextByKind(int32_t, int32_t) const {
    return Unbuilt<Entity*>("EntityWorld::FindNextByKind");
}
Entity* EntityWorld::FindNextByName(int32_t, std::string_view) const {
    return Unbuilt<Entity*>("EntityWorld::FindNextByName");
}
Entity* EntityWorld::FindNextByAltLabel(int32_t, std::string_view) const {
    return Unbuilt<Entity*>("EntityWorld::FindNextByAltLabel");
}
Entity* EntityWorld::FindNextByLabel(int32_t, std::string_view) const {
    return Unbuilt<Entity*>("EntityWorld::FindNextByLabel");
}
Entity* EntityWorld::FindNextByTarget(int32_t, std::string_view) const {
    return Unbuilt<Entity*>("EntityWorld::FindNextByTarget");
}
Entity* EntityWorld::FindNextWithinRadius(int32_t, Vector3, float) const {
    return Unbuilt<Entity*>("EntityWorld::FindNextWithinRadius");
}
Entity* EntityWorld::PickRandomByLabel(std::string_view) const {
    return Unbuilt<Entity*>("EntityWorld::PickRandomByLabel");
}
void EntityWorld::PlayEntityEvent(Entity&) {
    Unbuilt("EntityWorld::PlayEntityEvent");
}
void EntityWorld::SpawnMapEntities(std::span<const std::byte>) {
    Unbuilt("EntityWorld::SpawnMapEntities");
}
Entity* EntityWorld::CreateFixupTrigger(int32_t) {
    return Unbuilt<Entity*>("EntityWorld::CreateFixupTrigger");
}
void EntityWorld::RestoreFromSave(std::span<const SaveRecordGroup>) {
    Unbuilt("EntityWorld::RestoreFromSave");
}
void EntityWorld::LinkTeams() {
    Unbuilt("EntityWorld::LinkTeams");
}
void EntityWorld::ClearAll(EntityTable&) {
    Unbuilt("EntityWorld::ClearAll");
}
std::array<Entity*, 2> EntityWorld::PrepareLevelExit(bool, bool, PlayerEntity&) {
    return Unbuilt<std::array<Entity*, 2>>("EntityWorld::PrepareLevelExit");
}
void EntityWorld::PlacePlayer(std::string_view, PlayerEntity&, std::array<std::unique_ptr<Entity>, 2>) {
    Unbuilt("EntityWorld::PlacePlayer");
}
std::unique_ptr<Entity> EntityWorld::CreateFromCompanion(const CompanionRecord&) {
    return Unbuilt<std::unique_ptr<Entity>>("EntityWorld::CreateFromCompanion");
}
