/*
 * Hands out slots, frees entities and finds them by kind, name or label. A freed entity is only
 * marked inactive and stays in its slot until ReserveSlot gives that slot away, so both searches
 * and reservations go by isActive and not by the pointer alone. Freeing also takes the entity out
 * of relations, collision, sound and its team.
 */
#include "world/EntityWorld.h"

#include "entities/Character.h"
#include "foundation/RandomNumbers.h"
#include "world/CharacterRelations.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntitySearch.h"
#include "world/sound/LoopSound.h"

// Slots and searches.

namespace {

bool IsInUse(const Entity* entity) {
    return entity && entity->isActive;
}

} // namespace

// One placeholder serves all reservations, even several at once when makers are nested.
EntityWorld::EntityWorld() : reservationPlaceholder(std::make_unique<Entity>("reserved")) {
    reservationPlaceholder->worldFlags = WorldFlag::Hidden;
}

EntityWorld::~EntityWorld() = default;

Character* EntityWorld::GetCharacter(int32_t slot) const {
    return ToCharacter(GetEntity(slot));
}

// Takes the lowest slot not in use and raises the count only when it lies beyond the end. The
// caller has to replace the placeholder. Gives -1 when the table is full.
int32_t EntityWorld::ReserveSlot() {
    int32_t slot = EntityTable::FirstFreeSlot;
    while (slot < table->count && IsInUse(table->slots[slot]))
        ++slot;
    if (slot >= EntityTable::SlotCount) return -1;
    table->count = std::max(table->count, slot + 1);
    table->slots[slot] = reservationPlaceholder.get();
    return slot;
}

void EntityWorld::Free(Entity& entity) {
    if (!entity.isActive) return;
    // Runs first, while kind, team and relation place are still intact.
    entity.OnFreed();
    entity.lighting.lamps = {};
    if (Character* character = entity.AsCharacter(); character && character->relationPlace >= 0) {
        Relations().RemoveParticipant(*character);
        // Whoever still holds a reference must not find health left: 50 becomes 0, while -20
        // stays.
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
    // Copies are kept because the entity's own links are cleared next, and the chain is mended
    // from them.
    EntityRef leader = entity.team.leader;
    EntityRef next = entity.team.next;
    entity.team.leader = entity.team.next = nullptr;
    if (!leader) return;
    if (leader != &entity) {
        // A follower is cut out by its predecessor: in A, B, C without B, A's next becomes C.
        for (Entity* member = leader; member; member = member->team.next)
            if (member->team.next == &entity) {
                member->team.next = next;
                return;
            }
        return;
    }
    if (!next) return;
    // The leader went, so the next one stops being a follower and every member left is pointed to
    // it.
    next->stateFlags &= ~StateFlag::TeamFollower;
    for (Entity* member = next; member; member = member->team.next)
        member->team.leader = next;
}

Entity* EntityWorld::FindByKind(int32_t kindId) const {
    return EntitiesOfKind(kindId).First();
}

Entity* EntityWorld::FindByName(std::string_view name) const {
    return EntitySearch([=](const Entity& entity) { return !name.empty() && entity.givenName == name; }).First();
}

Entity* EntityWorld::FindByLabel(std::string_view label) const {
    return EntitiesWithLabel(label).First();
}

// The search goes by slot, so carriers after the eighth are never picked.
Entity* EntityWorld::PickRandomByLabel(std::string_view label) const {
    std::array<Entity*, 8> found;
    int count = 0;
    for (Entity* entity : EntitiesWithLabel(label))
        if (count < 8) found[count++] = entity;
    return count == 0 ? nullptr : found[Random().RandomInt(count)];
}

void Entity::FreeSelf() {
    World().Free(*this);
}
