#include "entities/Kinds.h"
#include "entities/KindTable.h"
#include "support/KindLevel.h"
#include "world/EntitySearch.h"
#include "world/EntityWorld.h"

#include <gtest/gtest.h>

#include <set>

// Each kind that a map can name spawns, can be saved as it stands, and comes back from that with the same state.
TEST(AllKinds, SpawnAndComeBackFromASave) {
    KindLevel level({{.kind = Kinds::Motor, .size = {64, 64, 96}}}); // a brush model for those that need one
    for (int32_t kind = Kinds::PursuitLimit; FindKind(kind); ++kind) {
        SCOPED_TRACE(kind);
        const KindRow& row = *FindKind(kind);
        if (row.name.empty() || !row.makers.fromBlock) continue;
        const PlacedKind placed{.kind = kind,
                                .keys = {{"label", "it"}, {"target", "others"}, {"map", "amber_1"}},
                                .origin = {64, -32, 128}};
        Entity* entity = level.Spawn(placed);
        ASSERT_TRUE(entity);
        if (!entity->isActive) continue; // done with its work already
        EXPECT_EQ(entity->kindId, kind);
        SaveRecordGroup saved;
        entity->Save(saved);

        Entity* restored = level.Spawn(placed);
        ASSERT_TRUE(restored);
        restored->Load(saved);
        restored->RestoreLinks(saved);
        SaveRecordGroup again;
        restored->Save(again);
        EXPECT_EQ(KindLevel::Describe(again), KindLevel::Describe(saved));
        World().Free(*restored);
        if (entity->slotIndex != 0) World().Free(*entity);
    }
}

// Doors, people and props make helpers of their own, and do so again after a load.
TEST(AllKinds, ALoadAddsNothing) {
    KindLevel level({{.kind = Kinds::SlidingDoor, .size = {64, 8, 96}, .origin = {200, 0, 0}},
                     {.kind = Kinds::Thug, .origin = {0, 0, 30}},
                     {.kind = Kinds::MeetingPoint, .origin = {0, 200, 30}},
                     {.kind = Kinds::VendingMachine, .origin = {0, -200, 40}}});
    const auto kinds = [] {
        std::multiset<int32_t> found;
        for (const Entity* entity : ActiveEntities())
            found.insert(entity->kindId);
        return found;
    };
    level.RunSeconds(1);
    const auto before = kinds();
    for (int load = 0; load < 2; ++load) {
        KindLevel::SaveAndLoad();
        level.RunSeconds(0.1f);
        EXPECT_EQ(kinds(), before);
    }
}
