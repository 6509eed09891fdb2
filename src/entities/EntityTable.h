#pragma once

#include "foundation/Service.h"

#include <array>
#include <cstdint>
#include <memory>
#include <vector>

class Entity;

// The entities of one level by slot. The player belongs to the game flow.
class EntityTable {
public:
    static constexpr int32_t WorldSlot = 0; // the level itself
    static constexpr int32_t PlayerSlot = 1;
    static constexpr int32_t FirstFreeSlot = 2;
    static constexpr int32_t SlotCount = 2048;

    EntityTable();
    ~EntityTable();
    EntityTable(const EntityTable&) = delete;
    EntityTable& operator=(const EntityTable&) = delete;

    int32_t count = FirstFreeSlot; // one above the highest slot used so far
    std::array<Entity*, SlotCount> slots{};

    // Puts a record into its slot and owns it from then on, also when it has lost the slot.
    Entity& Place(int32_t slot, std::unique_ptr<Entity> entity);
    void SetPlayer(Entity* player) { slots[PlayerSlot] = player; }
    // None for an empty slot or one that was never used.
    Entity* Get(int32_t slot) const { return slot >= 0 && slot < count ? slots[slot] : nullptr; }
    // The number under which a save names the entity; -1 for one that a load won't bring back.
    int32_t SlotForSave(const Entity* entity) const;
    // Destroys what has neither slot nor reference; between two steps.
    void RemoveReleased();
    // Destroys everything. The player isn't ours and only leaves his slot.
    void Clear();

private:
    std::vector<std::unique_ptr<Entity>> records;
    size_t recordsAtLastSweep = 0;
};

// Those of the current level.
inline EntityTable& Entities() {
    return The<EntityTable>();
}
