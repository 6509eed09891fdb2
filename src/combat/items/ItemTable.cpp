#include "combat/items/ItemTable.h"

#include "foundation/Unbuilt.h"

const ItemDef* ItemTable::GetByIndex(int32_t, bool) const {
    return Unbuilt<const ItemDef*>("ItemTable::GetByIndex");
}

const ItemDef* ItemTable::FindByClassName(std::string_view) const {
    return Unbuilt<const ItemDef*>("ItemTable::FindByClassName");
}

const ItemDef* ItemTable::FindByPickupName(std::string_view) const {
    return Unbuilt<const ItemDef*>("ItemTable::FindByPickupName");
}

Entity* ItemTable::GiveForVariant(Entity&, std::string_view) const {
    return Unbuilt<Entity*>("ItemTable::GiveForVariant");
}
