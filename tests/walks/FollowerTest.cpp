#include "entities/Entity.h"
#include "entities/Kinds.h"
#include "entities/PairListMap.h"
#include "entities/SpawnKeys.h"
#include "objects/movers/DoorMover.h"
#include "support/ActiveEntities.h"
#include "support/ShippedGame.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

namespace {

class Followers : public testing::TestWithParam<const char*> {
protected:
    void SetUp() override {
        if (!ShippedGame::IsBuilt()) GTEST_SKIP() << "`ninja playable` builds the levels";
    }
    static std::vector<Vector3> ClearAndFindStarts() {
        std::vector<Vector3> starts;
        for (Entity* entity : ActiveEntities()) {
            constexpr int32_t playerStart = 41;
            if (entity->kindId == playerStart) starts.push_back(entity->position);
            if (entity->IsActor()) World().Free(*entity);
        }
        return starts;
    }
    // Whoever comes back by a way has opened it before.
    static void OpenWhatSwitchesOpen(Entity& player) {
        for (Entity* entity : ActiveEntities()) {
            const bool worksOnce = entity->kindId == Kinds::WallSwitch && entity->waitTime < 0;
            if (worksOnce) entity->DispatchUse(&player, nullptr);
            if (entity->kindId != Kinds::SlidingDoor || entity->label.empty()) continue;
            static_cast<DoorMover*>(entity)->Open(&player);
        }
    }
    static Entity& SpawnFollower(Entity& player) {
        const Vector3 at = player.position;
        const PairListMap keys(std::vector<PairListMap::Pair>{{"classname", "character_22_bkjrjw6"},
                                                              {"origin", fmt::format("{} {} {}", at.x, at.y, at.z)},
                                                              {"team_bdz4bwt", "1"}});
        SpawnKeyScratch scratch;
        Entity& follower = *World().SpawnByClassName(keys, scratch);
        follower.followTarget = &player;
        return follower;
    }
};

} // namespace

// Down stairs and through doors, crawlspaces and low gates, and by a lift, to wherever the player may come into the
// level.
TEST_P(Followers, ComeAlongToEveryStart) {
    ShippedGame game(GetParam());
    auto run = [&](float seconds) { game.Frames(static_cast<int>(seconds * 60)); };
    ASSERT_TRUE(game.WaitFor(GetParam()));
    Entity& player = *World().GetPlayerEntity();
    const std::vector<Vector3> starts = ClearAndFindStarts();
    OpenWhatSwitchesOpen(player);
    const Entity& follower = SpawnFollower(player);
    run(0.5f);
    constexpr float patience = 40; // a lift may be at the other end of its shaft
    for (Vector3 start : starts) {
        player.position = start;
        Collision().LinkEntity(player);
        float waited = 0;
        for (; waited < patience && Distance(follower.position, start) > 260; waited += 0.5f)
            run(0.5f);
        EXPECT_LT(waited, patience) << fmt::format(
            "to ({:.0f}, {:.0f}, {:.0f}) it came as far as ({:.0f}, {:.0f}, {:.0f})", start.x, start.y, start.z,
            follower.position.x, follower.position.y, follower.position.z);
    }
}

INSTANTIATE_TEST_SUITE_P(Levels, Followers,
                         testing::Values("amber_2", "amber_3", "birch_2", "dune_6", "fjord_4", "fjord_5"),
                         [](const auto& level) { return std::string(level.param); });
