#include "story/objectives/ObjectiveTracker.h"

#include "engine/Host.h"
#include "entities/Entity.h"
#include "entities/MapDescriptor.h"
#include "entities/PlayerClient.h"
#include "player/PlayerEntity.h"
#include "story/objectives/Achievements.h"
#include "story/objectives/CollectibleMask.h"
#include "support/TestGame.h"

#include <filesystem>
#include <gtest/gtest.h>

namespace {

struct ObjectivesTest : testing::Test {
    const std::string dataFolder = testing::TempDir() + "objectives-test";
    engine::Host host{{.headless = true, .data = dataFolder}};
    TestGame game;
    ObjectiveTracker& tracker = Objectives();

    ~ObjectivesTest() override { std::filesystem::remove_all(dataFolder); }

    void Tell(int32_t chapter, uint32_t flag, uint32_t otherFlags = 0) {
        game.Player().storyFlags = static_cast<int32_t>(flag | otherFlags);
        tracker.OnStoryFlag(game.Player(), chapter, static_cast<int32_t>(flag));
    }
};

} // namespace

TEST_F(ObjectivesTest, OnlyActiveObjectivesEnd) {
    tracker.CompleteObjective(0x10);
    EXPECT_EQ(tracker.masks.completedMask, 0u);
    tracker.StartObjective(0x10);
    tracker.FailObjective(0x10);
    tracker.StartObjective(0x10); // a second chance
    tracker.CompleteObjective(0x10);
    EXPECT_EQ(tracker.masks.failedMask, 0x10u);
    EXPECT_EQ(tracker.masks.completedMask, 0x10u);
    EXPECT_FALSE(tracker.IsActive(0x10));
}

TEST_F(ObjectivesTest, AllCompletedUnlocksWhicheverWayTheStoryWent) {
    for (uint64_t id = 1; id <= 0x4000000; id <<= 1) {
        if (id == 0x80000) continue; // 0x200000 stands for it
        EXPECT_FALSE(Awards().unlockedMask & 0x200);
        tracker.StartObjective(id);
        tracker.CompleteObjective(id);
    }
    EXPECT_TRUE(Awards().unlockedMask & 0x200);
}

TEST_F(ObjectivesTest, StoryFlagsObeyTheirConditions) {
    Tell(1, 0x8, 0x40000000);
    EXPECT_FALSE(tracker.IsActive(0x1));
    Tell(1, 0x8);
    EXPECT_TRUE(tracker.IsActive(0x1));

    game.Player().Client().persistent.inventory[24] = 1;
    Tell(3, 0x80000000);
    EXPECT_FALSE(tracker.IsActive(0x8000));

    tracker.StartObjective(0x200000);
    Tell(4, 0x1000);
    EXPECT_EQ(tracker.masks.completedMask, 0x200000u);
    EXPECT_TRUE(Awards().unlockedMask & 0x100000);

    Tell(6, 0x40000000, 0x0C000000);
    EXPECT_TRUE(Awards().unlockedMask & 0x400000);
    EXPECT_FALSE(Awards().unlockedMask & 0x800000);
}

TEST_F(ObjectivesTest, CollectiblesLieAtTheirPlacesOnly) {
    Entity brush;
    brush.slotIndex = 99;
    Level().chapter = 3;
    Collectibles().CheckBrushDestroyed(brush, &brush);
    EXPECT_EQ(Collectibles().foundMask, 0u);
    Collectibles().CheckBrushDestroyed(brush, &game.Player());
    EXPECT_EQ(Collectibles().foundMask, 0x40u);
}

TEST_F(ObjectivesTest, AchievementsLastBeyondTheGame) {
    Awards().UnlockAchievement(0x2000000);
    Awards().UnlockAchievement(0x4000000); // there is no such one
    Achievements later;
    later.Load();
    EXPECT_EQ(later.unlockedMask, 0x2000000u);
}
