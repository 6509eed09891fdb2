#include "combat/items/ItemTable.h"

#include "assets/ModelCache.h"
#include "combat/items/ItemPickup.h"
#include "combat/items/ItemPickupKindTable.h"
#include "foundation/Numbers.h"
#include "world/EntityModels.h"
#include "world/EntityWorld.h"

#include <algorithm>
#include <fmt/core.h>

namespace {

template <class Test> const ItemDef* Find(const Test& test) {
    auto found = std::ranges::find_if(ItemTable::items, test);
    return found != ItemTable::items.end() ? &*found : nullptr;
}

} // namespace

const ItemDef* ItemTable::GetByIndex(int32_t index, bool byKind) {
    if (byKind) index -= Kinds::FirstPickup - 1;
    return index >= 1 && index <= Count() ? &items[index - 1] : nullptr;
}

const ItemDef* ItemTable::FindByClassName(std::string_view name) {
    return Find([name](const ItemDef& item) { return item.className == name; });
}

const ItemDef* ItemTable::FindByPickupName(std::string_view name) {
    return Find([name = ToLower(name)](const ItemDef& item) { return item.pickupName == name; });
}

Entity* ItemTable::GiveForVariant(Entity& owner, std::string_view name) {
    constexpr std::string_view carriedPrefix = "carried";
    const ItemDef* variant = nullptr;
    if (name.starts_with(carriedPrefix)) {
        std::optional<int32_t> weapon = ParseInt32(name.substr(carriedPrefix.size()));
        variant = GetByIndex(weapon.value_or(0));
    }
    Entity* pickup = World().CreateItemEntity(owner, variant ? variant->className : name);
    if (!pickup) return nullptr;
    if (variant) {
        std::string modelName = fmt::format("models/weapons/weapon{}/carried.trx", variant->index);
        pickup->modelIndex = Models().GetModelIndexAndEntry(modelName, pickup->model);
        TakeModelBounds(*pickup, true);
    }
    pickup->spawnOptions &= ~PickupOption::Dropped; // it comes with its ammunition
    return pickup;
}
