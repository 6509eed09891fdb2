#include "entities/EntityTable.h"

#include "entities/Entity.h"

EntityTable::EntityTable() = default;

EntityTable::~EntityTable() {
    Clear();
}

Entity& EntityTable::Place(int32_t slot, std::unique_ptr<Entity> entity) {
    entity->SetSlotIndex(slot);
    slots[slot] = entity.get();
    return *records.emplace_back(std::move(entity));
}

int32_t EntityTable::SlotForSave(const Entity* entity) const {
    if (!entity) return -1;
    if (entity->isPlayer) return 1;
    int32_t kind = entity->kindId;
    bool comesBack = (kind >= 3 && kind <= 250) || (kind >= 268 && kind <= 272);
    return entity->isActive && comesBack && Get(entity->slotIndex) == entity ? entity->slotIndex : -1;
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
