#pragma once

#include "entities/Entity.h"
#include "entities/EntityTable.h"
#include "world/EntityWorld.h"

#include <iterator>
#include <string_view>

// What a search of the level finds, from slot to slot, to loop over. Each entity is looked for when its turn comes, so
// the loop may free and make others.
template <class Matches> class EntitySearch {
public:
    explicit EntitySearch(Matches matches, int32_t firstSlot = EntityTable::FirstFreeSlot)
        : matches(matches), firstSlot(firstSlot) {}

    struct Iterator {
        const EntitySearch& search;
        int32_t slot;
        Entity* entity = search.FindFrom(slot);

        Entity* operator*() const { return entity; }
        void operator++() { entity = search.FindFrom(++slot); }
        bool operator==(std::default_sentinel_t) const { return !entity; }
    };
    Iterator begin() const { return {*this, firstSlot}; }
    std::default_sentinel_t end() const { return {}; }

    // None when there is no such entity, or no further one.
    Entity* First() const { return *begin(); }
    Entity* After(const Entity& entity) const { return *Iterator{*this, entity.slotIndex + 1}; }

private:
    // Moves the slot on to the entity that it finds.
    Entity* FindFrom(int32_t& slot) const {
        const EntityTable& table = Entities();
        for (; slot < table.count; ++slot)
            if (Entity* entity = table.slots[slot]; entity && entity->isActive && matches(*entity)) return entity;
        return nullptr;
    }

    Matches matches;
    int32_t firstSlot;
};

// All that the level holds at the time but the player; with him from his slot on.
inline auto ActiveEntities(int32_t firstSlot = EntityTable::FirstFreeSlot) {
    return EntitySearch([](const Entity&) { return true; }, firstSlot);
}
inline auto EntitiesOfKind(int32_t kindId) {
    return EntitySearch([=](const Entity& entity) { return entity.kindId == kindId; });
}
// None for an empty label, here and below.
inline auto EntitiesWithLabel(std::string_view label) {
    return EntitySearch([=](const Entity& entity) { return !label.empty() && entity.label == label; });
}
inline auto EntitiesWithSecondLabel(std::string_view label) {
    return EntitySearch([=](const Entity& entity) { return !label.empty() && entity.labels.second == label; });
}
inline auto EntitiesTargeting(std::string_view label) {
    return EntitySearch([=](const Entity& entity) { return !label.empty() && entity.labels.target == label; });
}
// By the distance to the middle of its box; passes over what isn't solid.
inline auto EntitiesWithin(Vector3 point, float radius, int32_t firstSlot = EntityTable::FirstFreeSlot) {
    auto isWithin = [=](const Entity& entity) {
        const Vector3 centre = entity.position + (entity.boundsMin + entity.boundsMax) * 0.5f;
        return entity.collisionKind != CollisionKind::None && Length(point - centre) <= radius;
    };
    return EntitySearch(isWithin, firstSlot);
}
