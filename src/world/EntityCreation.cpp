/*
 * Turns a class name, a kind number or a save record into an entity that stands in the table.
 * Except in Adopt, which takes a finished entity, the kind's row is looked up first, and null
 * comes back when it lacks the maker needed. New entities reserve their slot before the maker
 * runs, so whatever the maker creates meanwhile lands elsewhere. A saved one goes to the slot its
 * caller names.
 */
#include "entities/Entity.h"
#include "entities/Kinds.h"
#include "entities/KindTable.h"
#include "entities/MapKeys.h"
#include "entities/SaveRecords.h"
#include "foundation/Log.h"
#include "foundation/Numbers.h"
#include "world/EntityWorld.h"

// Making entities: from a map's text, by code, and from a save.

Entity* EntityWorld::SpawnByClassName(const MapKeys& keys) {
    const KindRow* row = FindKindByName(ToLower(keys.Text("classname")));
    if (!row || !row->makers.fromBlock) return nullptr;
    int32_t slot = row->kind == Kinds::WorldEntity ? EntityTable::WorldSlot : ReserveSlot();
    if (slot < 0) return nullptr;
    try {
        return &table->Place(slot, row->makers.fromBlock(row->kind, keys));
    } catch (...) {
        // ReserveSlot left its placeholder here, which would otherwise hold the slot after the
        // maker has thrown.
        if (slot != EntityTable::WorldSlot) table->slots[slot] = nullptr; // else the world stays as it was
        throw;
    }
}

Entity* EntityWorld::CreateItemEntity(Entity& source, std::string_view name) {
    const KindRow* row = FindKindByName(name);
    if (!row || !row->makers.dropped) return nullptr;
    int32_t slot = ReserveSlot();
    return slot < 0 ? nullptr : &table->Place(slot, row->makers.dropped(row->kind, source, name));
}

Entity* EntityWorld::Create(int32_t kindId) {
    const KindRow* row = FindKind(kindId);
    if (!row || !row->makers.plain) {
        LogOnce(LogLevel::Warning, fmt::format("entities of kind {} can't be made by code", kindId));
        return nullptr;
    }
    int32_t slot = ReserveSlot();
    return slot < 0 ? nullptr : &table->Place(slot, row->makers.plain(kindId));
}

Entity* EntityWorld::Adopt(std::unique_ptr<Entity> entity) {
    int32_t slot = ReserveSlot();
    return slot < 0 ? nullptr : &table->Place(slot, std::move(entity));
}

Entity* EntityWorld::CreateFromSaveRecord(int32_t slot, const SaveRecordGroup& group) {
    const KindRow* row = FindKind(group.kindId);
    if (!row || !row->makers.isKept) return nullptr;

    static const MapKeys noKeys;
    const bool isFromBlock = row->makers.fromBlock != nullptr;
    // Kinds that a map can place are built from their map keys again, or from none if the record
    // has none; the rest need a plain maker.
    auto made = isFromBlock ? row->makers.fromBlock(group.kindId, group.mapKeys ? *group.mapKeys : noKeys)
                            : row->makers.plain(group.kindId);
    Entity& entity = table->Place(slot, std::move(made));
    if (isFromBlock && group.kindId != Kinds::WorldEntity) FinishSpawn(entity);
    // Loading comes last, so that saved values win over those from the maker and FinishSpawn.
    entity.Load(group);
    return &entity;
}
