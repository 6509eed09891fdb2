#include "world/EntityWorld.h"

#include "entities/Character.h"
#include "foundation/GameMath.h"
#include "world/CharacterRelations.h"
#include "world/collision/CollisionWorld.h"
#include "world/sound/LoopSound.h"

// Slots and searches.

namespace {

bool IsInUse(const Entity* entity) {
    return entity && entity->isActive;
}

} // namespace

EntityWorld::EntityWorld() : reservationPlaceholder(std::make_unique<Entity>("reserved")) {
    reservationPlaceholder->worldFlags = WorldFlag::Hidden;
}

EntityWorld::~EntityWorld() = default;

Character* EntityWorld::GetCharacter(int32_t slot) const {
    return ToCharacter(GetEntity(slot));
}

int32_t EntityWorld::ReserveSlot() {
    int32_t slot = 2;
    while (slot < table->count && IsInUse(table->slots[slot]))
        ++slot;
    if (slot >= EntityTable::SlotCount) return -1;
    table->count = std::max(table->count, slot + 1);
    table->slots[slot] = reservationPlaceholder.get();
    return slot;
}

void EntityWorld::Free(Entity& entity) {
    if (!entity.isActive) return;
    entity.OnFreed();
    entity.nearLights = {};
    if (Character* character = entity.AsCharacter(); character && character->relationPlace >= 0) {
        Relations().RemoveParticipant(*character);
        character->relationPlace = -1;
        character->health = std::min(character->health, 0.0f);
    }
    Collision().UnlinkEntity(entity);
    SetLoopSound(entity, {});
    LeaveTeam(entity);
    entity.kindId = Entity::NoKind;
    entity.kindName = "freed";
    entity.isActive = false;
}

// Closes the gap in a team's chain. After the leader the next member leads.
void EntityWorld::LeaveTeam(Entity& entity) {
    EntityRef leader = entity.teamLeader;
    EntityRef next = entity.teamNext;
    entity.teamLeader = entity.teamNext = nullptr;
    if (!leader) return;
    if (leader != &entity) {
        for (Entity* member = leader; member; member = member->teamNext)
            if (member->teamNext == &entity) {
                member->teamNext = next;
                return;
            }
        return;
    }
    if (!next) return;
    next->stateFlags &= ~StateFlag::TeamFollower;
    for (Entity* member = next; member; member = member->teamNext)
        member->teamLeader = next;
}

template <class Matches> Entity* EntityWorld::FindNext(int32_t start, int32_t first, const Matches& matches) const {
    if (start < 0) return nullptr;
    for (int32_t slot = std::max(start, first); slot < table->count; ++slot) {
        Entity* entity = table->slots[slot];
        if (IsInUse(entity) && matches(*entity)) return entity;
    }
    return nullptr;
}

Entity* EntityWorld::FindNextByKind(int32_t start, int32_t kindId) const {
    return FindNext(start, 0, [&](const Entity& entity) { return entity.kindId == kindId; });
}

Entity* EntityWorld::FindNextByName(int32_t start, std::string_view name) const {
    if (name.empty()) return nullptr;
    return FindNext(start, 2, [&](const Entity& entity) { return entity.scriptName == name; });
}

Entity* EntityWorld::FindNextByAltLabel(int32_t start, std::string_view label) const {
    if (label.empty()) return nullptr;
    return FindNext(start, 2, [&](const Entity& entity) { return entity.secondLabel == label; });
}

Entity* EntityWorld::FindNextByLabel(int32_t start, std::string_view label) const {
    if (label.empty()) return nullptr;
    return FindNext(start, 2, [&](const Entity& entity) { return entity.label == label; });
}

Entity* EntityWorld::FindNextByTarget(int32_t start, std::string_view label) const {
    if (label.empty()) return nullptr;
    return FindNext(start, 2, [&](const Entity& entity) { return entity.targetLabel == label; });
}

bool EntityWorld::IsWithin(const Entity& entity, Vector3 point, float radius) {
    Vector3 centre = entity.position + (entity.boundsMin + entity.boundsMax) * 0.5f;
    return entity.isActive && entity.collisionKind != CollisionKind::None && Length(point - centre) <= radius;
}

Entity* EntityWorld::FindNextWithinRadius(int32_t start, Vector3 point, float radius) const {
    return FindNext(start, 1, [&](const Entity& entity) { return IsWithin(entity, point, radius); });
}

Entity* EntityWorld::PickRandomByLabel(std::string_view label) const {
    std::array<Entity*, 8> found;
    int count = 0;
    for (Entity* entity = FindNextByLabel(2, label); entity && count < 8;
         entity = FindNextByLabel(entity->slotIndex + 1, label))
        found[count++] = entity;
    return count == 0 ? nullptr : found[Random().RandomInt(count)];
}

void EntityWorld::ClearAll(EntityTable& table) {
    table.Clear();
}

void Entity::FreeSelf() {
    World().Free(*this);
}
