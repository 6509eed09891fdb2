/*
 * Makes entities with the makers in the table row of their kind: fromBlock for map text, dropped
 * for items, plain for code. When spawning, the row is checked before a slot is reserved, so a
 * refused kind costs none; the maker's result then goes into the table through Place. The narrower
 * Create methods only set the range of ids that Create accepts. A save names its own slot, and its
 * values are loaded last.
 */
#include "combat/items/ItemTable.h"
#include "entities/Entity.h"
#include "entities/EntityWorld.h"
#include "entities/KindTable.h"
#include "entities/PairListMap.h"
#include "entities/SpawnKeys.h"
#include "foundation/Log.h"
#include "foundation/Numbers.h"
#include "objects/triggers/WorldEntity.h"
#include "persistence/SaveRecords.h"

// Making entities: from a map's text, by code, and from a save.

Entity* EntityWorld::SpawnByClassName(const PairListMap& keys, SpawnKeyScratch& scratch) {
    const KindRow* row = FindKindByClassName(ToLower(keys.Get("classname")));
    if (!row || !row->makers.fromBlock) return nullptr;
    // The world has slot 0 for itself and reserves nothing; a negative slot means that none was to
    // be had.
    int32_t slot = row->kind == EntityKind185::Kind ? 0 : ReserveSlot();
    if (slot < 0) return nullptr;
    try {
        return &table->Place(slot, row->makers.fromBlock(row->kind, keys, scratch));
    } catch (...) {
        // The slot was chosen before the maker ran, so it is emptied before the exception goes on.
        table->slots[slot] = nullptr;
        throw;
    }
}

Entity* EntityWorld::CreateItemEntity(Entity& source, std::string_view className) {
    // The name must be known both as an item and as a kind.
    if (!Items().FindByClassName(className)) return nullptr;
    const KindRow* row = FindKindByClassName(className);
    if (!row || !row->makers.dropped) return nullptr;
    int32_t slot = ReserveSlot();
    return slot < 0 ? nullptr : &table->Place(slot, row->makers.dropped(row->kind, source, className));
}

Entity* EntityWorld::Create(int32_t kindId, int32_t first, int32_t last) {
    if (kindId < first || kindId > last) return nullptr;
    const KindRow* row = FindKind(kindId);
    if (!row->makers.plain) {
        LogOnce(LogLevel::Warning, fmt::format("entities of kind {} can't be made by code", kindId));
        return nullptr;
    }
    int32_t slot = ReserveSlot();
    return slot < 0 ? nullptr : &table->Place(slot, row->makers.plain(kindId));
}

Entity* EntityWorld::CreateFixupTrigger(int32_t kindId) {
    return Create(kindId, 184, 184);
}

Entity* EntityWorld::CreateHelperEntity(int32_t kindId) {
    return Create(kindId, 240, 249);
}

Entity* EntityWorld::CreateRuntimeEntity(int32_t kindId) {
    // Two ranges, split at 274: 280 is tested against 274 to 294 and passes, while 260 is tested
    // against 250 to 251 and is refused.
    return Create(kindId, kindId < 274 ? 250 : 274, kindId < 274 ? 251 : 294);
}

Entity* EntityWorld::CreateAttachedEntity(int32_t kindId) {
    return Create(kindId, 252, 269);
}

Entity* EntityWorld::CreateWeaponEntity(int32_t kindId) {
    return Create(kindId, kindId < 295 ? 270 : 295, kindId < 295 ? 273 : 298);
}

Entity* EntityWorld::CreateFromSaveRecord(int32_t slot, const SaveRecordGroup& group) {
    const KindRow* row = FindKind(group.kindId);
    if (!row || !(row->makers.fromBlock || row->makers.plain)) return nullptr;

    static const PairListMap noKeys;
    SpawnKeyScratch scratch;
    // fromBlock goes first where a row has both; a row with only a dropped maker was turned away
    // above.
    const bool isFromBlock = row->makers.fromBlock != nullptr;
    auto made = isFromBlock ? row->makers.fromBlock(group.kindId, group.spawnKeys ? *group.spawnKeys : noKeys, scratch)
                            : row->makers.plain(group.kindId);
    Entity& entity = table->Place(slot, std::move(made));
    if (isFromBlock && group.kindId != EntityKind185::Kind) FinishSpawn(entity);
    // Comes after FinishSpawn, so that the saved values replace those that spawning has set.
    entity.Load(group);
    return &entity;
}
