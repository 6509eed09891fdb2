#include "entities/EntityTable.h"

#include "entities/Entity.h"

EntityTable::EntityTable() = default;
EntityTable::~EntityTable() = default;

Entity& EntityTable::Place(int32_t slot, std::unique_ptr<Entity> entity) {
    entity->SetSlotIndex(slot);
    slots[slot] = entity.get();
    return *records.emplace_back(std::move(entity));
}

void EntityTable::RemoveReleased() {
    std::erase_if(records, [this](const std::unique_ptr<Entity>& entity) {
        return slots[entity->slotIndex] != entity.get() && !entity->IsReferenced();
    });
}
