#pragma once

#include "combat/items/ItemDef.h"

#include <cstdint>
#include <set>
#include <span>
#include <string_view>

// All items, and how they are found. The lookups answer none for what they don't know.
namespace ItemTable {

extern const std::span<const ItemDef> items; // item 1 comes first

const ItemDef* Find(int32_t index);
// Also by the names in earlier saves.
const ItemDef* Find(std::string_view name);
// By the kind of entity that it is while it lies about.
const ItemDef* FindByKind(int32_t kind);
// That draw weapons; some draw several.
std::set<PlayerAction> WeaponKeys();

} // namespace ItemTable
