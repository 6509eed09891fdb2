#pragma once

#include "entities/Entity.h"
#include "world/EntityWorld.h"

#include <iterator>
#include <string_view>

// What a search of the world finds from slot to slot, to loop over. Each entity is looked for when its turn comes, so
// the loop may free and make others.
template <class Key> class EntitySearch {
public:
    using FindNext = Entity* (EntityWorld::*)(int32_t start, Key key) const;

    EntitySearch(FindNext findNext, Key key) : findNext(findNext), key(key) {}

    struct Iterator {
        const EntitySearch& search;
        Entity* entity;

        Entity* operator*() const { return entity; }
        void operator++() { entity = search.From(entity->slotIndex + 1); }
        bool operator==(std::default_sentinel_t) const { return !entity; }
    };
    Iterator begin() const { return {*this, From(0)}; }
    std::default_sentinel_t end() const { return {}; }

private:
    Entity* From(int32_t slot) const { return (World().*findNext)(slot, key); }

    FindNext findNext;
    Key key;
};

inline EntitySearch<int32_t> EntitiesOfKind(int32_t kindId) {
    return {&EntityWorld::FindNextByKind, kindId};
}
// None for an empty label, here and below.
inline EntitySearch<std::string_view> EntitiesWithLabel(std::string_view label) {
    return {&EntityWorld::FindNextByLabel, label};
}
inline EntitySearch<std::string_view> EntitiesWithAltLabel(std::string_view label) {
    return {&EntityWorld::FindNextByAltLabel, label};
}
inline EntitySearch<std::string_view> EntitiesTargeting(std::string_view label) {
    return {&EntityWorld::FindNextByTarget, label};
}
