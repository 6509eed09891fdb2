/*
 * Reports story flags, deeds and deaths to the trackers of objectives, keepsakes and achievements,
 * and checks the bits they set. An objective can be active, completed or failed, and the masks
 * keep how it ended. The fixture gives the tests a game and a data folder of their own, in which
 * achievements outlive the objects that hold them. The trackers are reached through global
 * functions, so a step within a test builds on what the steps before it have set.
 */
#include "story/objectives/ObjectiveTracker.h"
#include "combat/damage/DamageSystem.h"
#include "entities/Achievement.h"
#include "entities/CharacterNames.h"
#include "entities/ItemIndex.h"
#include "entities/Kinds.h"
#include "entities/MapKeys.h"
#include "entities/StoryFlags.h"
#include "entities/Storyteller.h"
#include "story/objectives/Objective.h"
#include "story/StoryProgress.h"

#include "engine/Host.h"
#include "entities/Character.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "player/PlayerEntity.h"
#include "story/objectives/Achievements.h"
#include "story/objectives/KeepsakeTracker.h"
#include "support/KindLevel.h"
#include "support/TestGame.h"
#include "world/EntityWorld.h"

#include "story/StoryThings.h"
#include <filesystem>
#include <gtest/gtest.h>

namespace {

struct ObjectivesTest : testing::Test {
    const std::string dataFolder = testing::TempDir() + "objectives-test";
    engine::Host host{{.headless = true, .data = dataFolder}};
    TestGame game;
    ObjectiveTracker& tracker = Objectives();

    // Removes what the test has stored, so that the next one begins without its achievements.
    ~ObjectivesTest() override { std::filesystem::remove_all(dataFolder); }

    void Tell(int32_t chapter, int32_t flag, int32_t otherFlags = 0) {
        // Replaces the flags instead of adding to them, so the conditions see nothing of earlier
        // calls. Just flag is reported as new; otherFlags count as set before.
        game.Player().storyFlags = flag | otherFlags;
        tracker.OnStoryFlag(game.Player(), chapter, flag);
    }
};

} // namespace

TEST_F(ObjectivesTest, OnlyActiveObjectivesEnd) {
    tracker.CompleteObjective(Objective::FindSignet);
    EXPECT_EQ(tracker.masks.completedMask, 0u);
    tracker.StartObjective(Objective::FindSignet);
    tracker.FailObjective(Objective::FindSignet);
    tracker.StartObjective(Objective::FindSignet); // a second chance
    tracker.CompleteObjective(Objective::FindSignet);
    // Success at the second try doesn't wipe out the failure, so the objective stands in both
    // masks.
    EXPECT_EQ(tracker.masks.failedMask, Objective::FindSignet);
    EXPECT_EQ(tracker.masks.completedMask, Objective::FindSignet);
    EXPECT_FALSE(tracker.IsActive(Objective::FindSignet));
}

TEST_F(ObjectivesTest, AllCompletedUnlocksWhicheverWayTheStoryWent) {
    // Goes up from the lowest bit and stops at the first one outside All, so the objectives must
    // fill their bits without a gap. A mask of 7 would give 1, 2 and 4.
    for (uint64_t id = 1; id & Objective::All; id <<= 1) {
        if (id == Objective::TellDaliaOfScout) continue; // the scout lives
        // Asked before each objective is completed, so the achievement has to come with the last
        // one.
        EXPECT_FALSE(UnlockedAchievements().unlockedMask & Achievement::AllObjectives);
        tracker.StartObjective(id);
        tracker.CompleteObjective(id);
    }
    EXPECT_TRUE(UnlockedAchievements().unlockedMask & Achievement::AllObjectives);
}

TEST_F(ObjectivesTest, StoryFlagsObeyTheirConditions) {
    Tell(1, AmberFlag::MetTrader, AmberFlag::TraderHasLedger);
    EXPECT_FALSE(tracker.IsActive(Objective::BringLedger));
    Tell(1, AmberFlag::MetTrader);
    EXPECT_TRUE(tracker.IsActive(Objective::BringLedger));

    Tell(3, CopperFlag::HeardOfTelegram, CopperFlag::FoundTelegram);
    EXPECT_FALSE(tracker.IsActive(Objective::FindTelegram));

    Tell(3, CopperFlag::SawStore); // before he has heard of it
    // Hearing of the store after having seen it records the search as completed without leaving it
    // active.
    Tell(3, CopperFlag::HeardOfStore, CopperFlag::SawStore);
    EXPECT_FALSE(tracker.IsActive(Objective::SearchStore));
    EXPECT_EQ(tracker.masks.completedMask, Objective::SearchStore);

    tracker.StartObjective(Objective::FindScout);
    Tell(4, DuneFlag::DaliaGaveKey);
    EXPECT_EQ(tracker.masks.completedMask, Objective::SearchStore | Objective::FindScout);
    EXPECT_TRUE(UnlockedAchievements().unlockedMask & Achievement::BefriendedScout);

    Tell(4, DuneFlag::SawRaiders, DuneFlag::MetRaiderLeader); // he comes back from their leader
    EXPECT_FALSE(tracker.IsActive(Objective::FindRaiderLeader));
    Tell(4, DuneFlag::SawRaiders);
    EXPECT_TRUE(tracker.IsActive(Objective::FindRaiderLeader));

    // Two guards who died quietly are not enough for their achievement, while freeing the
    // prisoners brings its own.
    Tell(6, FjordFlag::FreedPrisonersQuietly, FjordFlag::AlphaDiedQuietly | FjordFlag::BravoDiedQuietly);
    EXPECT_TRUE(UnlockedAchievements().unlockedMask & Achievement::FreedPrisoners);
    EXPECT_FALSE(UnlockedAchievements().unlockedMask & Achievement::GuardsDiedQuietly);
}

TEST(Errands, GoOnAsLongAsOneOfThosePeopleLives) {
    const auto named = [](int32_t person, float y) {
        return PlacedKind{
            .kind = Kinds::Bruiser, .keys = {{"name", std::string(CharacterNames::Key(person))}}, .origin = {0, y, 30}};
    };
    KindLevel level({named(Person::Brisk, 0), named(Person::Jute, 200)});
    Level().chapter = 6;
    level.PlacePlayer({200, 0, 25});
    level.RunSeconds(0.5f);
    Objectives().StartObjective(Objective::RemoveGuardsQuietly);
    Character& first = *level.FindCharacter(Kinds::Bruiser);
    Character& second = *level.FindCharacter(Kinds::Bruiser, &first);
    // Both were looked up before either dies. The check at the start runs again after the first
    // death and shows that the objective outlasts it; the second death ends it, though the player
    // struck neither blow.
    for (Character* prisoner : {&first, &second}) {
        EXPECT_TRUE(Objectives().IsActive(Objective::RemoveGuardsQuietly));
        Entity* world = World().GetWorldEntity();
        Damage().ApplyDamage(*prisoner, {.inflictor = world, .attacker = world, .damage = 1000});
    }
    EXPECT_FALSE(Objectives().IsActive(Objective::RemoveGuardsQuietly));
}

// Whoever finds the part first is done when he puts it where it belongs, and is never asked for it afterwards.
TEST_F(ObjectivesTest, PartsCountAlsoWhenNobodyMissedThemYet) {
    Entity pump;
    Level().chapter = 5;
    // The deed counts as completed though the objective was not started, which CompleteObjective
    // alone would ignore.
    tracker.OnDeed(Deed::ItemGiven, pump, &game.Player(), ItemIndex::ValveHandle);
    EXPECT_EQ(tracker.masks.completedMask, Objective::ReturnValveHandle);
    EXPECT_TRUE(Progress().Journal()[0].isCurrent) << "the journal still asks for the handle";
    Story().SetStoryFlag(EmberFlag::FoundPump);
    EXPECT_FALSE(tracker.IsActive(Objective::ReturnValveHandle));
}

TEST_F(ObjectivesTest, WhoHasUsedTheBrassKeyIsNotSentForIt) {
    Entity lock;
    // The flag is set before he tries the lock, so the attempt must not start the search for the
    // key.
    game.Player().storyFlags = FjordFlag::BoughtBrassKey;
    tracker.OnDeed(Deed::LockTried, lock, &game.Player(), ItemIndex::BrassKey);
    EXPECT_FALSE(tracker.IsActive(Objective::FindBrassKey));
}

struct KnownThing : Entity {
    explicit KnownThing(std::string_view word)
        : Entity(MapKeys(std::vector<MapKeys::Pair>{{"story", std::string(word)}})) {}
};

TEST_F(ObjectivesTest, KeepsakesLieAtTheirPlacesOnly) {
    KnownThing brush("yard_boards");
    brush.kindId = Kinds::BreakableWall;
    // Here the brush itself is named as the one who broke it, which doesn't count. The same deed
    // by the player sets the bit.
    Keepsakes().OnDeed(Deed::WallBroken, brush, &brush, 0);
    EXPECT_EQ(Keepsakes().foundMask, 0u);
    Keepsakes().OnDeed(Deed::WallBroken, brush, &game.Player(), 0);
    EXPECT_EQ(Keepsakes().foundMask, 0x40u);
}

TEST_F(ObjectivesTest, WhoFindsAllKeepsakesIsToldSo) {
    // This keepsake comes from opening a lock and needs no story word, so the loop over the table
    // doesn't cover it.
    Keepsakes().OnDeed(Deed::Unlocked, Entity(), &game.Player(), ItemIndex::ArchiveKey);
    for (const StoryThingRow& row : StoryThings()) {
        // & binds before &&, so this asks that the achievement is still missing when a row of
        // fjord_4 comes up. Rows of other maps pass unchecked.
        EXPECT_FALSE(UnlockedAchievements().unlockedMask & Achievement::AllKeepsakes && row.map == "fjord_4");
        Keepsakes().OnDeed(Deed::SecretFound, KnownThing(row.word), &game.Player(), 0);
    }
    EXPECT_TRUE(UnlockedAchievements().unlockedMask & Achievement::AllKeepsakes);
}

TEST_F(ObjectivesTest, AchievementsLastBeyondTheGame) {
    UnlockedAchievements().UnlockAchievement(Achievement::ReachedLastHall);
    UnlockedAchievements().UnlockAchievement(0x4000000); // there is no such one
    // A second object loads what the first has stored. No save is asked for in between, so
    // unlocking must store at once, and the unknown bit must have been turned down.
    Achievements later;
    later.Load();
    EXPECT_EQ(later.unlockedMask, Achievement::ReachedLastHall);
}
