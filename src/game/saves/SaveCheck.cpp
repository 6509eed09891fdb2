#include "game/saves/SaveCheck.h"

#include "entities/Entity.h"
#include "entities/EntityTable.h"
#include "entities/KindTable.h"
#include "entities/MapKeys.h"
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
struct RecordRow {
    int32_t id = 0;
    RecordSize size = {};
};

constexpr int32_t EntityRecord = 0; // every entity has it
constexpr RecordSize EntityRecordSize{.vectors = 2};

// All other records that every version saved. A record belongs to the kind of the same number...
constexpr RecordRow RecordSizes[] = {
    {1, {0, 0, 1, 0}},    {7, {0, 0, 2, 0}},   {8, {1, 0, 0, 0}},   {9, {1, 0, 0, 0}},     {10, {1, 0, 0, 0}},
    {14, {1, 0, 0, 0}},   {16, {1, 0, 0, 0}},  {17, {1, 0, 0, 0}},  {26, {1, 0, 0, 0}},    {28, {1, 0, 0, 0}},
    {30, {1, 0, 0, 1}},   {31, {1, 1, 0, 0}},  {32, {3, 0, 0, 0}},  {33, {1, 0, 0, 0}},    {36, {3, 1, 1, 2}},
    {39, {1, 3, 0, 5}},   {55, {3, 1, 0, 0}},  {56, {3, 1, 0, 0}},  {57, {3, 1, 0, 0}},    {65, {2, 2, 0, 0}},
    {69, {5, 1, 1, 0}},   {82, {1, 1, 0, 0}},  {86, {2, 1, 0, 0}},  {89, {6, 2, 0, 0}},    {90, {1, 1, 0, 0}},
    {92, {2, 1, 0, 0}},   {104, {6, 1, 0, 0}}, {106, {3, 1, 0, 0}}, {107, {3, 1, 0, 0}},   {108, {3, 1, 0, 0}},
    {109, {3, 1, 0, 0}},  {110, {3, 1, 0, 0}}, {111, {3, 1, 0, 0}}, {112, {3, 1, 0, 0}},   {113, {3, 1, 0, 0}},
    {114, {2, 1, 0, 0}},  {116, {1, 0, 0, 0}}, {118, {3, 1, 0, 0}}, {120, {3, 1, 0, 0}},   {123, {1, 1, 0, 0}},
    {124, {1, 1, 0, 0}},  {126, {3, 1, 0, 0}}, {127, {0, 1, 0, 0}}, {129, {3, 1, 0, 0}},   {130, {1, 1, 0, 0}},
    {131, {6, 1, 0, 0}},  {135, {1, 1, 0, 0}}, {137, {6, 2, 0, 0}}, {142, {4, 1, 0, 0}},   {143, {3, 1, 0, 0}},
    {145, {4, 1, 0, 0}},  {146, {3, 1, 0, 0}}, {147, {3, 1, 0, 0}}, {148, {3, 1, 0, 0}},   {149, {3, 1, 0, 0}},
    {150, {3, 1, 0, 0}},  {151, {3, 1, 0, 0}}, {152, {3, 1, 0, 0}}, {153, {3, 1, 0, 0}},   {154, {3, 1, 0, 0}},
    {160, {0, 1, 0, 0}},  {167, {0, 1, 0, 0}}, {168, {2, 2, 0, 0}}, {169, {5, 6, 0, 1}},   {171, {4, 0, 0, 0}},
    {215, {4, 0, 0, 4}},  {246, {1, 1, 0, 0}}, {250, {3, 1, 3, 0}}, {299, {44, 20, 9, 5}}, {300, {5, 1, 0, 1}},
    {301, {12, 1, 0, 0}}, {302, {4, 2, 0, 0}}, {303, {2, 8, 0, 5}}, {304, {0, 1, 0, 0}},   {305, {1, 0, 0, 0}},
    {306, {3, 1, 0, 0}},  {307, {3, 1, 1, 0}}, {308, {8, 2, 1, 0}}, {309, {9, 4, 0, 0}},   {310, {4, 0, 3, 1}},
    {312, {3, 2, 0, 0}},
};

// ... and to these, by first and last kind.
struct SharedRecord {
    int32_t firstKind = 0, lastKind = 0, id = 0;
};
constexpr SharedRecord SharedRecords[] = {
    {66, 67, 1},     {37, 37, 36},  {39, 39, 36},    {247, 247, 246},
    {18, 25, 299},   {33, 39, 300}, {186, 239, 301}, {62, 62, 302},
    {64, 64, 302},   {33, 39, 303}, {52, 54, 304},   {44, 51, 305},
    {82, 82, 306},   {87, 88, 306}, {80, 81, 307},   {98, 99, 307},
    {133, 134, 307}, {77, 79, 308}, {172, 176, 309}, {179, 181, 309},
    {34, 35, 310},   {38, 38, 310}, {18, 25, 312},   {Kinds::NewPickups, INT32_MAX, 301},
};

void CheckRecord(const SaveRecordGroup& group, int32_t id, const RecordSize& needed) {
    const EntitySaveRecord& record = group.FindRecord(id);
    if (record.ints.size() < needed.ints || record.floats.size() < needed.floats ||
        record.strings.size() < needed.strings || record.vectors.size() < needed.vectors)
        throw SaveError(fmt::format("record {} of an entity of kind {} is cut", id, group.kindId));
}

const RecordSize* FindSize(int32_t recordId) {
    const auto row = std::ranges::find(RecordSizes, recordId, &RecordRow::id);
    return row == std::end(RecordSizes) ? nullptr : &row->size;
}

} // namespace

void CheckSavedEntity(const SaveRecordGroup& group) {
    constexpr int32_t lastWithoutRecords = 2; // free slots and the player
    if (group.kindId >= 0 && group.kindId <= lastWithoutRecords) return;
    const KindRow* kind = FindKind(group.kindId);
    if (!kind) throw SaveError(fmt::format("there are no entities of kind {}", group.kindId));
    if (!kind->makers.isKept) return; // a load leaves it out
    CheckRecord(group, EntityRecord, EntityRecordSize);
    if (const RecordSize* size = FindSize(group.kindId)) CheckRecord(group, group.kindId, *size);
    for (const SharedRecord& shared : SharedRecords)
        if (group.kindId >= shared.firstKind && group.kindId <= shared.lastKind)
            CheckRecord(group, shared.id, *FindSize(shared.id));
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
