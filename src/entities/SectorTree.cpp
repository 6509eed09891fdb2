/*
 * Cuts a level's box into a fixed binary tree and finds the entities that touch a box. The
 * constructor builds all sectors; Add hangs an entity in one list of one sector, and Find lets
 * Collect walk down the tree. Entities point at these lists, so the sectors mustn't move once one
 * is added. Boxes are copied on Add: an entity that moves has to leave and be added again to be
 * found at its new place.
 */
#include "entities/SectorTree.h"

#include "entities/Entity.h"

void SectorList::Add(Entity& entity) {
    constexpr size_t fewGaps = 16;
    // Must come before the place is taken, since closing renumbers. 40 entries with 21 gaps shrink
    // to 19.
    if (gapCount > fewGaps && gapCount > entries.size() / 2) CloseGaps();
    entity.sector.list = this;
    entity.sector.place = static_cast<int32_t>(entries.size());
    entries.push_back({&entity, entity.absBoundsMin, entity.absBoundsMax});
}

void SectorList::Remove(Entity& entity) {
    entity.sector.list = nullptr;
    entries[entity.sector.place].entity = nullptr;
    ++gapCount;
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

SectorTree::SectorTree(Vector3 mins, Vector3 maxs) {
    Build(0, mins, maxs);
}

int32_t SectorTree::Build(int32_t depth, Vector3 mins, Vector3 maxs) {
    constexpr int32_t deepest = 4;
    auto index = static_cast<int32_t>(sectors.size());
    sectors.emplace_back();
    if (depth == deepest) return index;

    Vector3 size = maxs - mins;
    // The longer side is halved, y when both are equal, never z: a level of 4096 by 2048 is cut in
    // x, then its square halves in y.
    int32_t axis = size.x > size.y ? 0 : 1;
    float split = 0.5f * (maxs[axis] + mins[axis]);
    Vector3 middleMin = mins;
    Vector3 middleMax = maxs;
    middleMin[axis] = split;
    middleMax[axis] = split;
    int32_t upper = Build(depth + 1, middleMin, maxs);
    int32_t lower = Build(depth + 1, mins, middleMax);

    // Fetched only now, because the calls above grow the vector and would leave an earlier
    // reference dangling.
    Sector& sector = sectors[index];
    sector.axis = axis;
    sector.splitDistance = split;
    sector.upperChild = upper;
    sector.lowerChild = lower;
    return index;
}

void SectorTree::Add(Entity& entity) {
    int32_t index = 0;
    while (sectors[index].axis != -1) {
        const Sector& sector = sectors[index];
        if (entity.absBoundsMin[sector.axis] > sector.splitDistance) {
            index = sector.upperChild;
        } else if (entity.absBoundsMax[sector.axis] < sector.splitDistance) {
            index = sector.lowerChild;
        } else {
            break;
        }
    }
    Sector& sector = sectors[index];
    (entity.collisionKind == CollisionKind::Trigger ? sector.triggers : sector.solids).Add(entity);
}

struct SectorTree::Query {
    Vector3 mins, maxs;
    std::span<Entity*> found;
    int32_t count = 0;
    SectorListKind kind = SectorListKind::Solid;
};

int32_t SectorTree::Find(Vector3 mins, Vector3 maxs, std::span<Entity*> found, SectorListKind kind) const {
    Query query{mins, maxs, found, 0, kind};
    Collect(query, 0);
    return query.count;
}

// All six comparisons are made: which one fails can't be foreseen, and guessing wrong costs more than comparing.
static bool Touch(Vector3 minA, Vector3 maxA, Vector3 minB, Vector3 maxB) {
    return (minA.x <= maxB.x) & (minB.x <= maxA.x) & (minA.y <= maxB.y) & (minB.y <= maxA.y) & (minA.z <= maxB.z) &
           (minB.z <= maxA.z);
}

void SectorTree::Collect(Query& query, int32_t index) const {
    const Sector& sector = sectors[index];
    const SectorList& list = query.kind == SectorListKind::Solid ? sector.solids : sector.triggers;
    for (const auto& [entity, mins, maxs] : list.Entries()) {
        if (!Touch(mins, maxs, query.mins, query.maxs)) continue;
        // A gap keeps its old box and can pass the test above.
        if (!entity || entity->collisionKind == CollisionKind::None) continue;
        // A full span ends the search, so an answer equal to its size may mean that some were left
        // out.
        if (static_cast<size_t>(query.count) == query.found.size()) return;
        query.found[query.count++] = entity;
    }
    if (sector.axis == -1) return;
    // Strict, to match Add: with a split at 0, a box that begins at 0 stayed in this sector, so a
    // search that ends at 0 needn't go down.
    if (query.maxs[sector.axis] > sector.splitDistance) Collect(query, sector.upperChild);
    if (query.mins[sector.axis] < sector.splitDistance) Collect(query, sector.lowerChild);
}
