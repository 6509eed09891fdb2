/*
 * Sets up pickup entities by storing their kind and passing the map keys or the class name on to
 * Entity. Each of the other methods only passes its own qualified name to Unbuilt and touches no
 * state itself.
 */
#include "combat/items/ItemPickupEntity.h"

#include "foundation/Unbuilt.h"

// The kind is stored in the body because Entity's constructor isn't given it; the keys and the
// scratch space go to Entity alone.
ItemPickupEntity::ItemPickupEntity(int32_t kind, const PairListMap& keys, SpawnKeyScratch& scratch)
    : Entity(keys, scratch) {
    kindId = kind;
}

// The dropper is left unnamed because nothing is read from it here: neither position nor owner is
// set.
ItemPickupEntity::ItemPickupEntity(int32_t kind, Entity&, std::string_view className) : Entity(className) {
    kindId = kind;
}

void ItemPickupEntity::Save(SaveRecordGroup&) const {
    Unbuilt("ItemPickupEntity::Save");
}

void ItemPickupEntity::Load(const SaveRecordGroup&) {
    Unbuilt("ItemPickupEntity::Load");
}

void ItemPickupEntity::SettleAfterLoad() {
    Unbuilt("ItemPickupEntity::SettleAfterLoad");
}

void ItemPickupEntity::DropToFloor() {
    Unbuilt("ItemPickupEntity::DropToFloor");
}

void ItemPickupEntity::MakeTouchable() {
    Unbuilt("ItemPickupEntity::MakeTouchable");
}

void ItemPickupEntity::TouchUnlessOwner(Entity*) {
    Unbuilt("ItemPickupEntity::TouchUnlessOwner");
}

void ItemPickupEntity::Touch(Entity*) {
    Unbuilt("ItemPickupEntity::Touch");
}

void ItemPickupEntity::Reveal() {
    Unbuilt("ItemPickupEntity::Reveal");
}

// Both constructors fix the kind at 215, so whoever creates one can't give it another.
ItemPickup30::ItemPickup30(const PairListMap& keys, SpawnKeyScratch& scratch) : ItemPickupEntity(215, keys, scratch) {}

ItemPickup30::ItemPickup30(Entity& dropper, std::string_view className) : ItemPickupEntity(215, dropper, className) {}

void ItemPickup30::Save(SaveRecordGroup&) const {
    Unbuilt("ItemPickup30::Save");
}

void ItemPickup30::Load(const SaveRecordGroup&) {
    Unbuilt("ItemPickup30::Load");
}

void ItemPickup30::RestoreLinks(const SaveRecordGroup&) {
    Unbuilt("ItemPickup30::RestoreLinks");
}

void ItemPickup30::DropToFloor() {
    Unbuilt("ItemPickup30::DropToFloor");
}

void ItemPickup30::Reveal() {
    Unbuilt("ItemPickup30::Reveal");
}
