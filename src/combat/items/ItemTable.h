#pragma once

#include "combat/items/ItemDef.h"

#include <cstdint>
#include <string_view>

// Finds the definitions of all items. The lookups answer none for what they don't know.
class ItemTable {
public:
    static constexpr int32_t Count() { return 54; }

    // By item index, or by the entity kind of its pickup (which doesn't work for weapons).
    const ItemDef* GetByIndex(int32_t index, bool byKind = false) const;
    const ItemDef* FindByClassName(std::string_view name) const;
    // Without regard to case.
    const ItemDef* FindByPickupName(std::string_view name) const;

    // Leaves the pickup of an item class, or of a weapon as characters carry it, at its dead owner.
    Entity* GiveForVariant(Entity& owner, std::string_view name) const;
};
