#include "entities/Entity.h"

#include "foundation/Unbuilt.h"
#include "game/MapDescriptor.h"
#include "game/Services.h"
#include "player/PlayerClient.h"

Entity::Entity() : link(new EntityLink{this, 0}) {}

Entity::Entity(std::string_view kindName) : Entity() {
    this->kindName = kindName;
}

Entity::Entity(const PairListMap&, SpawnKeyScratch&) : Entity() {
    Unbuilt("Entity::ApplySpawnKeys");
}

Entity::~Entity() {
    link->entity = nullptr;
    if (link->references == 0) delete link;
}

PlayerClient& Entity::Client() {
    static PlayerClient empty;
    return clientBlock ? *clientBlock : empty;
}

void Entity::ScheduleThink(ThinkId id, float delay) {
    SetThink(id);
    thinkDueTime = Level().levelTime + delay;
}

void Entity::SetLoopSound(const SoundEventId&) {
    Unbuilt("Entity::SetLoopSound");
}

float Entity::GetDrawLerpFraction() const {
    return Unbuilt<float>("Entity::GetDrawLerpFraction");
}

float Entity::GetDrawLerpFractionB() const {
    return Unbuilt<float>("Entity::GetDrawLerpFractionB");
}

float Entity::GetDrawLerpFractionC() const {
    return Unbuilt<float>("Entity::GetDrawLerpFractionC");
}

void Entity::AllocModelSlots() {
    modelSlots = std::make_unique<ModelSlots>();
    modelSlotCount = 0;
}

void Entity::ResetModelSlots() {
    *modelSlots = {};
    modelSlotCount = 0;
}

void Entity::FreeSelfThink() {
    Unbuilt("Entity::FreeSelfThink");
}

void Entity::Save(SaveRecordGroup&) const {
    Unbuilt("Entity::Save");
}

void Entity::Load(const SaveRecordGroup&) {
    Unbuilt("Entity::Load");
}

void Entity::RestoreLinks(const SaveRecordGroup&) {
    Unbuilt("Entity::RestoreLinks");
}

void Entity::RunThink() {
    Unbuilt("Entity::RunThink");
}

void Entity::DispatchBlocked(Entity*) {
    Unbuilt("Entity::DispatchBlocked");
}

void Entity::DispatchTouch(Entity*, const MapPlane*, const MapTexInfo*) {
    Unbuilt("Entity::DispatchTouch");
}

void Entity::DispatchUse(Entity*, Entity*) {
    Unbuilt("Entity::DispatchUse");
}

void Entity::DispatchPain(Entity*, float, float, int32_t, int32_t) {
    Unbuilt("Entity::DispatchPain");
}

void Entity::DispatchDeath(Entity*, Entity*, int32_t, Vector3, int32_t, int32_t) {
    Unbuilt("Entity::DispatchDeath");
}
