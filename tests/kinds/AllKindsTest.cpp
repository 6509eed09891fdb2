#include "entities/Kinds.h"
#include "entities/KindTable.h"
#include "support/KindLevel.h"
#include "world/EntityWorld.h"

#include <gtest/gtest.h>

// Each kind that a map can name spawns, can be saved as it stands, and comes back from that with the same state.
TEST(AllKinds, SpawnAndComeBackFromASave) {
    KindLevel level({{.kind = 70, .size = {64, 64, 96}}}); // a brush model for those that need one
    for (int32_t kind = 3; kind <= 239; ++kind) {
        SCOPED_TRACE(kind);
        const KindRow& row = *FindKind(kind);
        if (row.className.empty() || !row.makers.fromBlock) continue;
        const PlacedKind placed{.kind = kind,
                                .keys = {{"targetname", "it"}, {"target", "others"}, {"map", "amber_1"}},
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
        if (entity->GetSlotIndex() != 0) World().Free(*entity);
    }
}

// What belongs to a prop or a door is made anew with it, not beside a saved one.
TEST(AllKinds, LoadsAddNothing) {
    KindLevel level({{.kind = Kinds::VendingMachine}, {.kind = Kinds::SlidingDoor, .size = {64, 8, 128}}});
    const auto count = [] {
        int32_t active = 0;
        for (int32_t slot = 0; slot < World().GetEntityCount(); ++slot)
            active += World().GetEntity(slot) && World().GetEntity(slot)->isActive;
        return active;
    };
    level.RunSeconds(1);
    const int32_t before = count();
    for (int32_t load = 0; load < 3; ++load) {
        KindLevel::SaveAndLoad();
        level.RunSeconds(1);
    }
    EXPECT_EQ(count(), before);
}
