#include "entities/GameState.h"
#include "entities/Kinds.h"
#include "entities/KindTable.h"
#include "support/KindLevel.h"
#include "world/EntitySearch.h"
#include "world/EntityWorld.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <set>
#include <string>

// Each kind that a map can name spawns, can be saved as it stands, and comes back from that with the same state.
TEST(AllKinds, SpawnAndComeBackFromASave) {
    KindLevel level({{.kind = Kinds::Motor, .size = {64, 64, 96}}}); // a brush model for those that need one
    for (const KindRow& row : AllKinds()) {
        SCOPED_TRACE(row.name);
        if (!row.makers.fromBlock) continue;
        const PlacedKind placed{.kind = row.kind,
                                .keys = {{"label", "it"}, {"target", "others"}, {"map", "amber_1"}},
                                .origin = {64, -32, 128}};
        Entity* entity = level.Spawn(placed);
        ASSERT_TRUE(entity);
        if (!entity->isActive) continue; // done with its work already
        EXPECT_EQ(entity->kindId, row.kind);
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

// Whatever a save says comes back, not only what a new entity has anyway: each number of its records is changed in
// turn.
TEST(AllKinds, TakeEveryNumberFromTheirSave) {
    // Record, sort and place of what has no meaning any more, or comes from the map.
    const std::set<std::string> notRead{
        "29 int 0",    "36 int 2",    "65 int 2",     "65 float 2", "169 int 2",  "170 int 0",  "299 int 11",
        "299 int 12",  "299 int 25",  "299 int 31",   "299 int 32", "299 int 34", "299 int 42", "299 int 43",
        "299 float 2", "299 float 8", "299 float 19", "300 int 4",  "301 int 8",  "301 int 11", "302 int 4",
        "303 int 0",   "303 float 6", "306 float 0",  "309 int 1",  "310 int 1",  "312 float 1"};
    KindLevel level({{.kind = Kinds::Motor, .size = {64, 64, 96}}});
    for (const KindRow& row : AllKinds()) {
        if (!row.makers.fromBlock || row.kind == Kinds::WorldEntity) continue;
        const PlacedKind placed{.kind = row.kind, .keys = {{"map", "amber_1"}}, .origin = {64, -32, 128}};
        Entity* entity = level.Spawn(placed);
        if (!entity->isActive) continue;
        SaveRecordGroup saved;
        entity->Save(saved);
        World().Free(*entity);
        const auto check = [&](auto EntitySaveRecord::*numbers, std::string_view sort) {
            for (size_t record = 0; record < saved.records.size(); ++record)
                for (size_t place = 0; place < (saved.records[record].*numbers).size(); ++place) {
                    const std::string name = fmt::format("{} {} {}", saved.records[record].id, sort, place);
                    if (notRead.contains(name)) continue;
                    SaveRecordGroup changed = saved, again;
                    auto& number = (changed.records[record].*numbers)[place];
                    number = number == 1 ? 0 : 1; // a flag, a count, or the player
                    Entity* restored = level.Spawn(placed);
                    restored->Load(changed);
                    restored->RestoreLinks(changed);
                    restored->Save(again);
                    EXPECT_EQ((again.records.at(record).*numbers).at(place), number) << row.name << ": " << name;
                    World().Free(*restored);
                }
        };
        check(&EntitySaveRecord::ints, "int");
        check(&EntitySaveRecord::floats, "float");
    }
}

TEST(AllKinds, StandInALevelOnTheirSkills) {
    KindLevel level({{.kind = Kinds::Relay, .options = {"not_on_peaceful"}, .keys = {{"label", "a"}}},
                     {.kind = Kinds::Relay, .options = {"not_on_easy"}, .keys = {{"label", "b"}}},
                     {.kind = Kinds::Relay, .options = {"not_from_normal"}, .keys = {{"label", "c"}}}});
    std::string found;
    for (int32_t skill = 0; skill <= GameState::HighestSkill; ++skill) {
        Game().SetSkill(skill);
        Entities().Clear();
        World().SpawnMapEntities(level.map.entityText);
        for (const char* label : {"a", "b", "c"})
            if (World().FindByLabel(label)) found += label;
        found += ' ';
    }
    EXPECT_EQ(found, "bc ac ab ab ab ab ");
}
