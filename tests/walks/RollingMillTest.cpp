#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/PlayerRecord.h"
#include "player/PlayerEntity.h"
#include "support/player/ScriptedPlayer.h"
#include "support/ShippedGame.h"

#include <gtest/gtest.h>

namespace {

class RollingMill : public testing::TestWithParam<bool> {};

} // namespace

// The fuse from the cabin, over the roll that stands still, to the board: when all rolls are braked, the overseer comes
// in his crane, and his fall opens the exit. The film there leads on, whether somebody watches it or not.
TEST_P(RollingMill, WakesAndLetsOnePass) {
    if (!ShippedGame::IsBuilt()) GTEST_SKIP() << "`ninja playable` builds the levels";
    ShippedGame game("copper_2");
    ASSERT_TRUE(game.WaitFor("copper_2"));
    ScriptedPlayer walker(game);
    walker.hands.isInvulnerable = true;
    walker.hands.Wait(1);
    constexpr float patience = 10;
    walker.ways.WalkStraight({60, 190}, patience);
    ASSERT_TRUE(walker.SitThroughFilms(patience, true));
    constexpr Vector2 toTheBoard[] = {{60, 190},    {60, -144},   {420, -144}, {430, -236}, {1000, -240}, {1060, -260},
                                      {1190, -300}, {1020, -260}, {860, -260}, {860, 250},  {996, 280}};
    for (Vector2 place : toTheBoard) {
        ASSERT_TRUE(walker.ways.WalkStraight(place, patience)) << place.x << " " << place.y;
        walker.hands.Wait(0.5f);
    }
    walker.ways.Use({1096, 212, 236});
    walker.hands.Wait(10);
    // Down by the eastern stair, and round through the hall: the way over the rolls is deadly now. Each roll has a
    // brake.
    walker.fights.defendsHimself = false;
    for (Vector2 place : {Vector2{1150, 300}, Vector2{1290, 262}})
        ASSERT_TRUE(walker.ways.WalkStraight(place, patience)) << place.x;
    walker.ways.Use({1290, 330, 242});
    constexpr Vector3 roundTheHall[] = {{1340, 262, 216}, {1680, 144, 24}, {910, -190, 24}};
    for (const Vector3& place : roundTheHall)
        ASSERT_TRUE(walker.ways.GoTo(place, 30)) << place.x << " " << place.y;
    walker.ways.Use({860, -156, 50});
    ASSERT_TRUE(walker.ways.GoTo({430, 200, 24}, 30));
    walker.ways.Use({430, 156, 50});
    walker.hands.Wait(40);
    ASSERT_TRUE(walker.SitThroughFilms(patience, true)); // the overseer comes in his crane
    ASSERT_TRUE(walker.ways.GoTo({1290, -200, 24}, 30));
    walker.ways.Use({1290, -156, 70});
    ASSERT_TRUE(walker.ways.GoTo({1680, 0, 24}, 30));
    walker.hands.Wait(10); // he falls, and his men open the gate
    for (float x : {1690, 1896})
        ASSERT_TRUE(walker.ways.WalkStraight({x, 0}, patience)) << x;
    walker.hands.Wait(0.5f);
    ASSERT_TRUE(IsFilmRunning());
    constexpr int filmFrames = 46 * 60;
    if (GetParam()) game.Hold("space", true);
    else game.Frames(filmFrames);
    EXPECT_TRUE(game.WaitFor("copper_3"));
    game.Hold("space", false);
}

INSTANTIATE_TEST_SUITE_P(Film, RollingMill, testing::Values(false, true),
                         [](const auto& film) { return film.param ? "Skipped" : "Watched"; });
