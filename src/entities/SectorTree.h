#pragma once

#include "foundation/Vector.h"

#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

class Entity;

// Entities in the order of linking. One that leaves makes a gap, so that leaving costs the same in a long list. They
// know the list they are in, so each may go before the other.
class SectorList {
public:
    SectorList() = default;
    SectorList(SectorList&&) = default; // while it is empty
    ~SectorList() { Clear(); }

    void Add(Entity& entity);
    void Remove(Entity& entity);
    void Clear();

    // With its box in the world, so that a search needn't fetch the records of all entities it passes.
    struct Entry {
        Entity* entity; // none: a gap
        Vector3 mins, maxs;
    };
    const std::vector<Entry>& Entries() const { return entries; }

private:
    void CloseGaps();

    std::vector<Entry> entries;
    size_t gapCount = 0;
};

enum class SectorListKind : int32_t { Solid = 1, Triggers = 2 };

// Every solid entity and every trigger of a level stands in the smallest of its sectors that holds it whole.
class SectorTree {
public:
    // For a level between these corners.
    SectorTree(Vector3 mins, Vector3 maxs);

    // It leaves by its list, which it knows.
    void Add(Entity& entity);
    // Fills `found` with entities whose boxes touch the box and answers how many there are.
    int32_t Find(Vector3 mins, Vector3 maxs, std::span<Entity*> found, SectorListKind kind) const;

private:
    struct Sector {
        int32_t axis = -1; // 0: split in x, 1: in y, -1: not split
        float splitDistance = 0;
        int32_t upperChild = -1;
        int32_t lowerChild = -1;
        SectorList triggers;
        SectorList solids;
    };
    struct Query;

    int32_t Build(int32_t depth, Vector3 mins, Vector3 maxs);
    void Collect(Query& query, int32_t index) const;

    std::vector<Sector> sectors;
};
