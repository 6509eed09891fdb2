#pragma once

#include "combat/items/ItemDef.h"
#include "foundation/Service.h"

#include <array>
#include <cstdint>
#include <string_view>

// Finds the definitions of all items. The lookups answer none for what they don't know.
class ItemTable {
public:
    static const std::array<ItemDef, 54> items; // item 1 comes first

    static constexpr int32_t Count() { return 54; }

    // By item index, or by the entity kind of its pickup (which doesn't work for weapons).
    static const ItemDef* GetByIndex(int32_t index, bool byKind = false);
    static const ItemDef* FindByClassName(std::string_view name);
    // Without regard to case.
    static const ItemDef* FindByPickupName(std::string_view name);

    // Leaves the pickup of an item class at its dead owner, or that of a weapon as characters carry it: `carried43` and
    // so on.
    static Entity* GiveForVariant(Entity& owner, std::string_view name);
};

inline ItemTable& Items() {
    return The<ItemTable>();
}
