/*
 * Lets pickups fall, be taken, refused, dropped, saved and loaded, and checks where they lie and
 * what they give. Store builds the room, and the fixture spawns its entities and runs a few steps
 * before a test looks at them. In the fixture's tests a load is played by hand: SaveAll collects
 * the records, the entities are freed, and RestoreFromSave makes them again, so pickups are looked
 * up anew with Find afterwards.
 */
#include "combat/items/ItemPickup.h"
#include "combat/items/ItemTable.h"
#include "entities/Character.h"
#include "entities/ItemIndex.h"
#include "entities/Kinds.h"
#include "entities/KindTable.h"
#include "entities/PlayerRecord.h"
#include "entities/SaveRecords.h"
#include "player/PlayerEntity.h"
#include "support/KindLevel.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntitySearch.h"
#include "world/EntityWorld.h"

#include <gtest/gtest.h>

#include <map>

namespace {

constexpr float Lying = 15;                     // middle of a pickup above what it lies on
constexpr float RampHeight = 40, Steepness = 4; // in the ramp's middle; units along it for one of height

// A room with a doorway, a ramp, and a sliding door that lies flat like a lift.
MapSource Store() {
    MapSource map = BoxLevel::Room();
    // Begins at height 40, which leaves the doorway open beneath it.
    map.AddBox({-512, -16, 40}, {512, 0, 512}, "wall");
    SourceBrush ramp = SourceBrush::Box({-400, 200, 0}, {-200, 400, 80}, {"wall"});
    const Vector3 slope = Normalized({1, 0, Steepness});
    // Cuts the box along a plane through (-300, 300, 40) that falls by 1 for 4 units along x: from
    // 65 at x = -400 to 15 at x = -200.
    ramp.sides.push_back({{slope, Dot(slope, {-300, 300, RampHeight})}, {"wall"}});
    map.World().brushes.push_back(ramp);
    map.AddEntity("first_aid", {0, -8, 20}); // in the doorway
    map.AddEntity("bandage", {300, 300, 120}).keys.push_back({"label", "on the lift"});
    map.AddEntity("shells", {-300, 300, 100}).keys.push_back({"count", "4"});
    map.AddEntity("red_key", {505, 300, 100}); // in the wall
    SourceEntity& lift = map.AddEntity("sliding_door", {});
    lift.brushes.push_back(SourceBrush::Box({200, 200, 48}, {400, 400, 64}, SideLook{"metal"}));
    return map;
}

class Pickups : public testing::Test {
protected:
    Pickups() {
        player.ResetForNewGame();
        World().SpawnMapEntities(level.map.entityText);
        BoxLevel::RunSteps(10);
    }

    // First active pickup of the item, or null. Other entities fail the cast, so their item is
    // never read.
    static Entity* Find(int item) {
        for (Entity* entity : ActiveEntities())
            if (const auto* pickup = dynamic_cast<ItemPickup*>(entity); pickup && pickup->item->index == item)
                return entity;
        return nullptr;
    }
    void WalkOver(const Entity& pickup) {
        player.position = pickup.position;
        Collision().LinkEntity(player);
        World().TouchTriggers(player);
    }

    BoxLevel level{Store()};
    PlayerEntity& player = level.Player();
    PlayerBelongings& carried = player.Record().carried;
};

std::vector<SaveRecordGroup> SaveAll() {
    // One group per slot, also for empty ones, which keep their defaults, so that an entity's
    // place in the list is its slot.
    std::vector<SaveRecordGroup> groups(Entities().count);
    for (Entity* entity : ActiveEntities()) {
        const int32_t slot = entity->slotIndex;
        groups[slot].kindId = entity->kindId;
        groups[slot].mapKeys = entity->mapKeys;
        entity->Save(groups[slot]);
    }
    return groups;
}

} // namespace

TEST_F(Pickups, LieOnWhatIsBelowThem) {
    EXPECT_NEAR(Find(ItemIndex::FirstAid)->position.z, Lying, 0.1f);
    EXPECT_NEAR(Find(ItemIndex::Bandage)->position.z, 64 + Lying, 0.1f);
    // 40 + 15 + 15 / 4 = 58.75: the box reaches 15 to the uphill side, where the ramp is 3.75
    // higher than in its middle.
    EXPECT_NEAR(Find(ItemIndex::Shells)->position.z, RampHeight + Lying + Lying / Steepness, 0.1f)
        << "its upper edge touches the ramp";
    EXPECT_EQ(Find(ItemIndex::RedKey), nullptr); // it would be stuck for ever
}

TEST_F(Pickups, AreTakenOnceAndStayWhenRefused) {
    player.health = player.maxHealth;
    Entity* health = Find(ItemIndex::FirstAid);
    WalkOver(*health);
    EXPECT_TRUE(health->isActive);
    player.health = 50;
    WalkOver(*health);
    EXPECT_FALSE(health->isActive);
    EXPECT_EQ(player.health, 75);
    WalkOver(*Find(ItemIndex::Shells));
    EXPECT_EQ(carried.inventory[ItemIndex::Shells], 4);
}

TEST_F(Pickups, DroppedOnesCannotBeTakenBackAtOnce) {
    player.position = {100, -100, 24};
    Entity* shotgun = World().CreateItemEntity(player, "shotgun");
    ASSERT_TRUE(shotgun);
    WalkOver(*shotgun);
    EXPECT_EQ(carried.inventory[ItemIndex::Shotgun], 0);
    BoxLevel::RunSteps(90);
    EXPECT_NEAR(shotgun->position.z, Lying, 0.5f);
    WalkOver(*shotgun);
    EXPECT_EQ(carried.inventory[ItemIndex::Shotgun], 1);
    // Neither the magazine nor the reserve has gained a shell, as a dropped weapon comes unloaded.
    EXPECT_EQ(
        carried.inventory[ItemIndex::Shells] + carried.magazine[ItemTable::Find(ItemIndex::Shotgun)->magazineSlot], 0);
}

TEST_F(Pickups, SurviveASaveWhereTheyLieWithWhatTheyAreWorth) {
    player.position = {0, 200, 24};
    static_cast<ItemPickup*>(World().CreateItemEntity(player, "loose_change"))->money = 40;
    // The loose change has to lie still before the places are noted.
    BoxLevel::RunSteps(120);
    std::map<int, Vector3> places;
    for (int item : {ItemIndex::Shells, ItemIndex::LooseChange, ItemIndex::FirstAid, ItemIndex::Bandage})
        places[item] = Find(item)->position;

    std::vector<SaveRecordGroup> saved = SaveAll();
    for (Entity* entity : ActiveEntities())
        World().Free(*entity);
    World().RestoreFromSave(saved);
    // Whatever had lost its support in the load would fall during these steps.
    BoxLevel::RunSteps(30);
    for (auto [item, place] : places) {
        ASSERT_TRUE(Find(item)) << item;
        EXPECT_LT(Distance(Find(item)->position, place), 0.1f) << item;
    }
    WalkOver(*Find(ItemIndex::LooseChange));
    WalkOver(*Find(ItemIndex::Shells));
    EXPECT_EQ(carried.money, 40);
    EXPECT_EQ(carried.inventory[ItemIndex::Shells], 4);
}

// Close to a wall, where its wide box doesn't fit.
TEST_F(Pickups, FallOnAfterALoad) {
    player.position = {488, 100, 60};
    player.eulerAngles = {};
    World().CreateItemEntity(player, "shotgun");
    BoxLevel::RunSteps(25);
    const float height = Find(ItemIndex::Shotgun)->position.z;
    EXPECT_GT(height, 80);
    for (int load = 0; load < 2; ++load) {
        std::vector<SaveRecordGroup> saved = SaveAll();
        for (Entity* entity : ActiveEntities())
            World().Free(*entity);
        World().RestoreFromSave(saved);
        // No step after the first load, so the second save still catches the shotgun in the air;
        // after the second, 120 steps let it reach the floor.
        BoxLevel::RunSteps(load * 120);
    }
    EXPECT_NEAR(Find(ItemIndex::Shotgun)->position.z, Lying, 0.5f);
}

TEST(PickupsOnALift, RideAlongAlsoAfterALoad) {
    const int32_t firstAid = FindKindByName("first_aid")->kind;
    KindLevel level(
        {{.kind = Kinds::Lift, .keys = {{"target", "low"}, {"speed", "64"}}, .size = {128, 128, 8}},
         {.kind = Kinds::Marker, .keys = {{"label", "low"}, {"target", "high"}}, .origin = {0, 0, 16}},
         {.kind = Kinds::Marker, .keys = {{"label", "high"}, {"target", "low"}, {"wait", "1"}}, .origin = {0, 0, 136}},
         {.kind = firstAid, .origin = {20, 20, 60}}});
    // Looks both up at each call, since a load makes them anew. The result is 0 when the pickup's
    // middle is exactly 15 above the platform's top; boundsMax is 1 too high, which margin gives
    // back.
    const auto heightAboveLift = [&] {
        const Entity& platform = *level.Find(Kinds::Lift);
        constexpr float margin = 1; // of the boxes of brush models
        return level.Find(firstAid)->position.z - Lying - platform.position.z - platform.boundsMax.z + margin;
    };
    for (int i = 0; i < 12; ++i) {
        level.RunSeconds(0.5f);
        EXPECT_NEAR(heightAboveLift(), 0, 0.1f) << "after " << i << " half seconds";
        // Twelve loads in six seconds; each must leave the pickup on the lift at once, before
        // another step can put it right.
        level.SaveAndLoad();
        EXPECT_NEAR(heightAboveLift(), 0, 0.1f) << "loaded after " << i << " half seconds";
    }
}
