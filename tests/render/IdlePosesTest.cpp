/*
 * Checks how idle poses fade in and out as characters get or lose an enemy or a walking role. The
 * tests give characters a made-up model, then call Update with a list of people and a time, and
 * read back the shares of body and legs and the chosen frames. Time is passed in by hand, so a
 * test can look ahead of the level's clock or jump back before it.
 */
#include "render/world/IdlePoses.h"

#include "assets/ModelCache.h"
#include "assets/ModelFile.h"
#include "entities/Character.h"
#include "entities/IdlePose.h"
#include "entities/Kinds.h"
#include "entities/LevelRecord.h"
#include "modelwriter/ModelWriter.h"
#include "support/KindLevel.h"
#include "world/physics/Pose.h"

#include <gtest/gtest.h>

namespace {

constexpr int32_t FirstIdleFrame = 10;

// The model needs frames up to the end of the idle ones, but their shape doesn't matter: one box
// does for all.
void GiveModel(Character& person) {
    ModelSource source;
    source.frameCount = FirstIdleFrame + IdlePose::FramesOfAll;
    source.shape.AddBox({}, {-8, -4, 0}, {8, 4, 6});
    auto entry = std::make_shared<ModelCacheEntry>();
    entry->file = std::make_shared<ModelFile>(WriteModel(source), ModelFile::Normals::FromFile);
    (*person.model.slots)[BodySlot::Torso].model = entry;
}

} // namespace

TEST(IdlePoses, NeighboursStandInTheirOwnWaysUntilTheyHaveSomethingToDo) {
    KindLevel level({{.kind = Kinds::Thug, .origin = {0, 0, 30}}, {.kind = Kinds::Thug, .origin = {100, 0, 30}}});
    Character* one = level.FindCharacter(Kinds::Thug);
    Character* other = level.FindCharacter(Kinds::Thug, one);
    GiveModel(*one), GiveModel(*other);
    std::vector<Entity*> people{one, other};
    IdlePoses poses;
    const auto pass = [&](float seconds) {
        for (float i = 0; i < seconds; i += 0.1f) {
            level.RunSeconds(0.1f);
            poses.Update(people, Level().levelTime);
        }
    };
    pass(1);
    EXPECT_EQ(poses.SharesOf(*one).body, 1);
    const auto poseOf = [&](const Character& person) {
        // Counts whole poses from the first idle frame, so two people at different moments of the
        // same pose still compare equal.
        return (poses.FramesOf(person).to - FirstIdleFrame) / IdlePose::FrameCount;
    };
    EXPECT_NE(poseOf(*one), poseOf(*other));

    one->enemy = other;
    // The level itself doesn't run here: only the time handed over moves on, 0.1 s for a share
    // between 0 and 1, then 0.5 s for none.
    poses.Update(people, Level().levelTime + 0.1f);
    EXPECT_GT(poses.SharesOf(*one).body, 0) << "he comes out of it smoothly";
    EXPECT_LT(poses.SharesOf(*one).body, 1);
    poses.Update(people, Level().levelTime + 0.5f);
    EXPECT_EQ(poses.SharesOf(*one).body, 0);
    EXPECT_EQ(poses.SharesOf(*other).body, 1);

    one->enemy = nullptr;
    pass(2);
    EXPECT_EQ(poses.SharesOf(*one).body, 1);
    one->enemy = other;
    // With nobody in the list there is no fading: the same 0.1 s that left a part of the pose
    // above now has to leave nothing.
    poses.Update({}, Level().levelTime + 0.1f);
    EXPECT_EQ(poses.SharesOf(*one).body, 0) << "his shadow, when he himself is behind the player";
    poses.Update(people, 0); // an earlier save
    const float moved = poses.FramesOf(*other).share;
    EXPECT_TRUE(moved >= 0 && moved <= 1) << moved;
}

TEST(IdlePoses, WhoFightsKeepsHisHandsUpWhenHeTakesAStep) {
    KindLevel level({{.kind = Kinds::Thug, .keys = {{"side", "2"}}, .origin = {0, 0, 30}},
                     {.kind = Kinds::Thug, .origin = {300, 0, 30}}});
    Character* one = level.FindCharacter(Kinds::Thug);
    GiveModel(*one);
    one->enemy = level.FindCharacter(Kinds::Thug, one);
    StartRole(*one, MoveRole::GoalWalk);
    IdlePoses poses;
    std::vector<Entity*> people{one};
    // The first pass meets him, and the second, half a second later, finds the pose fully blended
    // in.
    for (const float now : {1.0f, 1.5f})
        poses.Update(people, now);
    EXPECT_EQ(poses.SharesOf(*one).body, 1);
    EXPECT_EQ(poses.SharesOf(*one).legs, 0);
    one->enemy = nullptr;
    poses.Update(people, 2);
    // He still has his walking role, so without an enemy the body gives up the pose as well.
    EXPECT_EQ(poses.SharesOf(*one).body, 0);
}
