/*
 * Keeps entities in an array whose places they remember in sector.place, so that Remove finds its
 * entry without a search. Removal only empties the entry; Add closes the gaps once they are many,
 * and CloseGaps renumbers whoever is left.
 */
#include "assets/map/MapData.h"
#include "entities/Entity.h"

void SectorList::Add(Entity& entity) {
    constexpr size_t fewGaps = 16;
    if (gapCount > fewGaps && gapCount > entries.size() / 2) CloseGaps();
    entity.sector.list = this;
    entity.sector.place = static_cast<int32_t>(entries.size());
    entries.push_back({&entity, entity.absBoundsMin, entity.absBoundsMax});
}

void SectorList::Remove(Entity& entity) {
    entity.sector.list = nullptr;
    entries[entity.sector.place].entity = nullptr;
    ++gapCount;
    // Gaps at the end go at once: with A, B and C, removing B and then C drops two entries.
    while (!entries.empty() && !entries.back().entity) {
        entries.pop_back();
        --gapCount;
    }
}

void SectorList::Clear() {
    for (const Entry& entry : entries) {
        if (entry.entity) entry.entity->sector.list = nullptr;
    }
    entries.clear();
    gapCount = 0;
}

void SectorList::CloseGaps() {
    std::erase_if(entries, [](const Entry& entry) { return !entry.entity; });
    gapCount = 0;
    for (size_t place = 0; place < entries.size(); ++place)
        entries[place].entity->sector.place = static_cast<int32_t>(place);
}
