#include "support/KindLevel.h"

#include "entities/Entity.h"
#include "entities/EntityTable.h"
#include "entities/EntityWorld.h"
#include "entities/KindTable.h"
#include "entities/PairListMap.h"
#include "entities/SpawnKeys.h"
#include "game/MapDescriptor.h"
#include "game/Services.h"
#include "persistence/SaveRecords.h"

#include <cmath>
#include <fmt/format.h>

KindLevel::KindLevel(std::initializer_list<PlacedKind> kinds) : BoxLevel(Source(kinds)) {
    World().SpawnMapEntities(map.entityText);
}

MapSource KindLevel::Source(std::initializer_list<PlacedKind> kinds) {
    MapSource source = Room();
    for (const PlacedKind& placed : kinds) {
        SourceEntity& entity = source.AddEntity(std::string(FindKind(placed.kind)->className), placed.origin);
        entity.keys.insert(entity.keys.end(), placed.keys.begin(), placed.keys.end());
        if (placed.size.x == 0) continue;
        const Vector3 half{placed.size.x / 2, placed.size.y / 2, 0};
        const Vector3 top{half.x, half.y, placed.size.z};
        entity.brushes.push_back(SourceBrush::Box(placed.origin - half, placed.origin + top, SideLook{"wall"}));
    }
    return source;
}

Entity* KindLevel::Find(int32_t kind, const Entity* behind) const {
    return World().FindNextByKind(behind ? behind->GetSlotIndex() + 1 : 0, kind);
}

Entity* KindLevel::Spawn(const PlacedKind& placed) {
    std::vector<PairListMap::Pair> pairs{
        {"classname", std::string(FindKind(placed.kind)->className)},
        {"model", "*1"},
        {"origin", fmt::format("{} {} {}", placed.origin.x, placed.origin.y, placed.origin.z)}};
    pairs.insert(pairs.end(), placed.keys.begin(), placed.keys.end());
    SpawnKeyScratch scratch;
    return World().SpawnByClassName(PairListMap(std::move(pairs)), scratch);
}

void KindLevel::RunSeconds(float seconds) {
    RunSteps(static_cast<int>(std::lround(seconds * 60)));
}

void KindLevel::SaveAndLoad() {
    EntityTable& table = *World().GetTable();
    std::vector<SaveRecordGroup> groups(static_cast<size_t>(table.count));
    for (int32_t slot = 0; slot < table.count; ++slot) {
        const Entity* entity = World().GetEntity(slot);
        if (!entity || !entity->isActive || entity->isPlayer) continue;
        SaveRecordGroup& group = groups[static_cast<size_t>(slot)];
        group.kindId = entity->kindId;
        group.spawnKeys = entity->spawnKeyMap;
        entity->Save(group);
    }
    EntityWorld::ClearAll(table);
    World().RestoreFromSave(groups);
}
