#include "game/saves/SaveCheck.h"

#include "combat/items/ItemPickup.h"
#include "entities/Entity.h"
#include "entities/EntityTable.h"
#include "entities/Kinds.h"
#include "entities/KindTable.h"
#include "entities/MapKeys.h"
#include "entities/SaveRecords.h"
#include "game/saves/SaveGameRoot.h"
#include "objects/triggers/WorldEntity.h"
#include "world/RelationTable.h"

#include <algorithm>
#include <fmt/format.h>

namespace {

// How many values of each sort a record has at least: what later versions added may be missing.
struct RecordSize {
    size_t ints = 0, floats = 0, strings = 0, vectors = 0;
};

constexpr RecordSize EntityRecordSize{.vectors = 2}; // which every entity has

// Others of which a load reads a fixed number of values; all else may be missing.
struct NeededRecord {
    uint32_t kindClass = 0; // of those who have it; 0: the kind of the record's own number
    int32_t id = 0;
    RecordSize size = {};
};
constexpr NeededRecord NeededRecords[] = {
    {KindClass::Actor, SavedRecord::Actor, {44, 20, 9, 5}},
    {KindClass::Actor, SavedRecord::Route, {3, 2, 0, 0}},
    {KindClass::Pickup, SavedRecord::Pickup, {12, 1, 0, 0}},
    {KindClass::Film, SavedRecord::Film, {4, 2, 0, 0}},
    {0, Kinds::MeetingPoint, {2, 2, 0, 0}},
    {0, CoilPickup::Kind, {4, 0, 0, 4}},
};

void CheckRecord(const SaveRecordGroup& group, int32_t id, const RecordSize& needed) {
    const EntitySaveRecord& record = group.FindRecord(id);
    if (record.ints.size() < needed.ints || record.floats.size() < needed.floats ||
        record.strings.size() < needed.strings || record.vectors.size() < needed.vectors)
        throw SaveError(fmt::format("record {} of an entity of kind {} is cut", id, group.kindId));
}

} // namespace

void CheckSavedEntity(const SaveRecordGroup& group) {
    constexpr int32_t lastWithoutRecords = 2; // free slots and the player
    if (group.kindId >= 0 && group.kindId <= lastWithoutRecords) return;
    const KindRow* kind = FindKind(group.kindId);
    if (!kind) throw SaveError(fmt::format("there are no entities of kind {}", group.kindId));
    if (!kind->makers.isKept) return; // a load leaves it out
    CheckRecord(group, SavedRecord::Entity, EntityRecordSize);
    for (const auto& [kindClass, id, size] : NeededRecords)
        if (kindClass ? kind->makers.classes & kindClass : group.kindId == id) CheckRecord(group, id, size);
    if (group.mapKeys) Entity(*group.mapKeys); // throws for values that can't be read
}

void CheckSavedLevel(const LevelSnapshot& level) {
    if (level.groups.size() > EntityTable::SlotCount) throw SaveError("a level has too many entities");
    if (!level.groups.empty() && level.groups.front().kindId != WorldEntity::Kind)
        throw SaveError("a level has no world entity");
    const bool hasPlaces = std::ranges::all_of(level.relationCells, [](const RelationCellSnapshot& cell) {
        return RelationTable::IsPlace(cell.row) && RelationTable::IsPlace(cell.column);
    });
    if (!hasPlaces || level.participantCount < 0 || level.participantCount > RelationTable::Size)
        throw SaveError("the characters of a level don't know each other as they could");
    std::ranges::for_each(level.groups, CheckSavedEntity);
}
