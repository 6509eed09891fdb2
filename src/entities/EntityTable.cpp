/*
 * Keeps ownership apart from the slots: placing an entity in a taken slot only pushes the old one
 * out, and its record lives on until a sweep finds it unreferenced.
 */
#include "entities/EntityTable.h"

#include "entities/Entity.h"
#include "entities/KindTable.h"

EntityTable::EntityTable() = default;

EntityTable::~EntityTable() {
    Clear();
}

Entity& EntityTable::Place(int32_t slot, std::unique_ptr<Entity> entity) {
    entity->slotIndex = slot;
    slots[slot] = entity.get();
    return *records.emplace_back(std::move(entity));
}

int32_t EntityTable::SlotForSave(const Entity* entity) const {
    if (!entity) return -1;
    if (entity->isPlayer) return PlayerSlot;
    const KindRow* row = FindKind(entity->kindId);
    const bool comesBack = entity->isActive && row && row->makers.isKept;
    // An entity that was pushed out still carries its old slot number. Comparing it with the
    // slot's holder keeps a save from naming its successor instead.
    return comesBack && Get(entity->slotIndex) == entity ? entity->slotIndex : -1;
}

void EntityTable::RemoveReleased() {
    // A record loses its slot only to a new one, so nothing can be released while their number stands still.
    if (records.size() == recordsAtLastSweep) return;
    std::erase_if(records, [this](const std::unique_ptr<Entity>& entity) {
        return slots[entity->slotIndex] != entity.get() && !entity->IsReferenced();
    });
    recordsAtLastSweep = records.size();
}

void EntityTable::Clear() {
    slots.fill(nullptr);
    count = 0;
    records.clear();
    recordsAtLastSweep = 0;
}
