/*
 * Spawns an entity for each kind from 3 to 239 that has a class name and a maker from a key block,
 * saves it, loads that save into a second entity of the same kind and compares the two saves as
 * text. BlockOf gives both the same keys, SaveOf collects an entity's records, and Describe writes
 * them out so that a failed comparison shows the values. One level serves the whole loop, which is
 * why entities are freed at the end of a round.
 */
#include "entities/Entity.h"
#include "entities/EntityTable.h"
#include "entities/EntityWorld.h"
#include "entities/KindTable.h"
#include "entities/PairListMap.h"
#include "entities/SpawnKeys.h"
#include "game/Services.h"
#include "persistence/SaveRecords.h"
#include "support/BoxLevel.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

namespace {

constexpr std::string_view BrushModel = "*1";

// A room with one brush model, for the kinds that are made of brushes.
MapSource RoomWithPillar() {
    MapSource source = BoxLevel::Room();
    SourceEntity& pillar = source.AddEntity("pillar", {});
    pillar.brushes.push_back(SourceBrush::Box({-32, -32, 0}, {32, 32, 96}, SideLook{"wall"}));
    return source;
}

PairListMap BlockOf(const KindRow& row) {
    return PairListMap({{"classname", std::string(row.className)},
                        {"model", std::string(BrushModel)},
                        {"origin", "64 -32 128"},
                        {"targetname", "it"},
                        {"target", "others"},
                        {"map", "amber_1"}});
}

SaveRecordGroup SaveOf(const Entity& entity) {
    SaveRecordGroup group;
    entity.Save(group);
    return group;
}

std::string Describe(const SaveRecordGroup& group) {
    std::string text;
    for (const EntitySaveRecord& record : group.records) {
        text += fmt::format("{}:", record.id);
        for (int32_t value : record.ints)
            text += fmt::format(" {}", value);
        // The f keeps a float of 1 apart from an integer of 1, and fmt writes enough digits that
        // different floats give different text.
        for (float value : record.floats)
            text += fmt::format(" {}f", value);
        for (const std::string& value : record.strings)
            text += fmt::format(" \"{}\"", value);
        for (Vector3 value : record.vectors)
            text += fmt::format(" ({}, {}, {})", value.x, value.y, value.z);
        text += "\n";
    }
    return text;
}

} // namespace

// Each kind that a map can name spawns, can be saved as it stands, and comes back from that with the same state.
TEST(AllKinds, SpawnAndComeBackFromASave) {
    BoxLevel level(RoomWithPillar());
    for (int32_t kind = 3; kind <= 239; ++kind) {
        SCOPED_TRACE(kind);
        // Dereferenced unchecked, so the table must hold a row for each number in the range, if
        // only one without a class name.
        const KindRow& row = *FindKind(kind);
        if (row.className.empty() || !row.makers.fromBlock) continue;
        SpawnKeyScratch scratch;
        Entity* entity = World().SpawnByClassName(BlockOf(row), scratch);
        ASSERT_TRUE(entity);
        if (!entity->isActive) continue; // done with its work already
        EXPECT_EQ(entity->kindId, kind);
        const SaveRecordGroup saved = SaveOf(*entity);

        Entity* restored = World().SpawnByClassName(BlockOf(row), scratch);
        ASSERT_TRUE(restored);
        restored->Load(saved);
        restored->RestoreLinks(saved);
        EXPECT_EQ(Describe(SaveOf(*restored)), Describe(saved));
        World().Free(*restored);
        // What sits in slot 0 stays; the others make room for the kinds that follow.
        if (entity->GetSlotIndex() != 0) World().Free(*entity);
    }
}
