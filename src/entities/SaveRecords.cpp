/*
 * Finds an entity's saved records by number and turns a gap in a save into a SaveError that names
 * it.
 */
#include "entities/SaveRecords.h"

#include <fmt/format.h>

void EntitySaveRecord::ThrowMissing(size_t index) const {
    throw SaveError(fmt::format("record {} has no value {}", id, index));
}

// The first match counts; null when there is none, for callers that can do without.
const EntitySaveRecord* SaveRecordGroup::FindOptionalRecord(int32_t id) const {
    for (const EntitySaveRecord& record : records)
        if (record.id == id) return &record;
    return nullptr;
}

const EntitySaveRecord& SaveRecordGroup::FindRecord(int32_t id) const {
    if (const EntitySaveRecord* record = FindOptionalRecord(id)) return *record;
    throw SaveError(fmt::format("an entity of kind {} has no record {}", kindId, id));
}
