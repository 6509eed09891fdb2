/*
 * Checks that a skill out of range is moved to the nearer end, and that weapons stay away on a map
 * whose name begins with a certain word or whose world entity has the home key.
 */
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "support/TestGame.h"
#include "world/EntityWorld.h"

#include <gtest/gtest.h>
#include <span>
#include <string_view>

TEST(GameState, KeepsTheSkillInItsRange) {
    TestGame game;
    EXPECT_EQ(Game().skill, 2);
    for (auto [asked, given] : {std::pair{-3, 0}, {9, 5}, {4, 4}}) {
        Game().SetSkill(asked);
        EXPECT_EQ(Game().skill, given);
    }
}

TEST(LevelRecord, ReadsTheKindOfMapFromTheStartOfItsName) {
    EXPECT_TRUE(LevelRecord("rest_amber_4").isInn);
    EXPECT_TRUE(LevelRecord("rest_amber_4").KeepsWeaponsAway());
    EXPECT_TRUE(LevelRecord("shop_amber_5").isShop);
    // The word counts at the start alone: here it stands in the middle.
    EXPECT_FALSE(LevelRecord("amber_shop_1").isShop);
}

TEST(LevelRecord, AtHomeWeaponsStayPutAway) {
    TestGame game;
    EXPECT_FALSE(Level().KeepsWeaponsAway());
    constexpr std::string_view text = R"({ "classname" "world_entity" "home" "1" })";
    World().SpawnMapEntities(std::as_bytes(std::span(text)));
    EXPECT_TRUE(Level().KeepsWeaponsAway());
}
