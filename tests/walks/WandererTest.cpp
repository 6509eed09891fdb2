/*
 * Drops the player at random navigation nodes of a map and lets him run, turn and jump at random,
 * to find places that he can't leave. Each walk is judged in stretches of 240 frames, and in each
 * he has to get more than 12 units from where it began. A walk also ends, without a failure, when
 * he leaves the map. The seed is fixed, so the same numbers are drawn in each run.
 */
#include "assets/map/MapFormat.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "game/flow/GameFlowController.h"
#include "player/PlayerCommands.h"
#include "player/PlayerEntity.h"
#include "support/ShippedGame.h"
#include "world/collision/CollisionWorld.h"
#include "world/navigation/NavigationGraph.h"

#include <algorithm>
#include <fmt/format.h>
#include <gtest/gtest.h>
#include <random>

namespace {

class Wanderer : public testing::TestWithParam<const char*> {};

// Rocks, machines, and crates that something else may push.
INSTANTIATE_TEST_SUITE_P(All, Wanderer, testing::Values("dune_3", "ember_2", "trial_1"),
                         [](const auto& map) { return std::string(map.param); });

} // namespace

// Wherever somebody runs and jumps about without a plan, he never ends where he can't get away.
TEST_P(Wanderer, NeverGetsStuck) {
    if (!ShippedGame::IsBuilt()) GTEST_SKIP() << "`ninja playable` builds the levels";
    ShippedGame game(GetParam());
    auto wait = [&] {
        // At least 60 frames, and up to 1200 while nobody plays yet or a film runs.
        for (int i = 0; i < 60 || (i < 1200 && !(IsPlaying() && !IsFilmRunning())); ++i)
            game.Frames(1);
    };
    auto isHere = [] { return IsPlaying() && Level().mapName == GetParam(); };
    wait();
    std::mt19937 random(11);
    for (int walk = 0; walk < 25; ++walk) {
        if (!isHere()) { // he had found an exit
            Flow().GoToMap(GetParam());
            wait();
        }
        ASSERT_TRUE(isHere());
        PlayerEntity& player = *LocalPlayer();
        player.stateFlags |= StateFlag::Invulnerable;
        const NavNodeSet& nodes = *Navigation().GetNodes();
        const Vector3 start = nodes.At(static_cast<int32_t>(random() % nodes.Count()))->position;
        // A trace from start to start asks only whether his box fits there.
        const bool touchesWall =
            Collision()
                .Trace(start, player.boundsMin, player.boundsMax, start, &player, ContentMask::Player)
                .startSolid;
        if (touchesWall) continue; // nobody gets there on foot
        UserCommand command;
        Commands().Execute(player, command, fmt::format("teleport {} {} {}", start.x, start.y, start.z));

        constexpr int patience = 240;
        float farthest = 0;
        Vector3 place;
        ShippedGame::Hold("w", true);
        // The last i is 720, so that the third stretch is judged too: checks fall at 240, 480 and
        // 720.
        for (int i = 0; i <= 3 * patience && isHere(); ++i) {
            farthest = std::max(farthest, Distance(place, player.position));
            if (i % patience == 0) {
                // The farthest point counts, not the last one, so that running in a circle isn't
                // taken for being stuck.
                ASSERT_TRUE(i == 0 || farthest > 12) << fmt::format("at {} {} {}", place.x, place.y, place.z);
                place = player.position;
                farthest = 0;
            }
            if (i % 30 == 0) { // in the time of a patience to all sides, one after another
                // Eight turns fall into a stretch. With 130 degrees each he faces 130, 260, 30,
                // 160, 290, 60, 190 and 320.
                player.Record().lookAngles.y += static_cast<float>(130 + random() % 10);
                ShippedGame::Hold("space", random() % 3 == 0);
            }
            game.Frames(1);
        }
        ShippedGame::Hold("w", false);
    }
}
