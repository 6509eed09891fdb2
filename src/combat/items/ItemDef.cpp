#include "combat/items/ItemDef.h"

#include "foundation/Unbuilt.h"

bool ItemDef::Pickup(Entity&, bool, int32_t) const {
    return Unbuilt<bool>("ItemDef::Pickup");
}

void ItemDef::Use(Entity&) const {
    Unbuilt("ItemDef::Use");
}

void ItemDef::WeaponThink(Entity&) const {
    Unbuilt("ItemDef::WeaponThink");
}

void ItemDef::Drop(Entity&) const {
    Unbuilt("ItemDef::Drop");
}
