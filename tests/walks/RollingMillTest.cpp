#include "entities/GameState.h"
#include "entities/MapDescriptor.h"
#include "entities/PlayerClient.h"
#include "foundation/GameMath.h"
#include "player/CommandWords.h"
#include "player/PlayerCommands.h"
#include "player/PlayerEntity.h"
#include "support/ShippedGame.h"

#include <gtest/gtest.h>

namespace {

// Somebody whom nothing hurts, and who walks straight ahead.
class Walker {
public:
    explicit Walker(ShippedGame& game) : game(game) {}

    // False when something is in his way. A film ends the walk.
    bool GoTo(float x, float y) {
        constexpr int patience = 600;
        for (int frame = 0; frame < patience; ++frame) {
            PlayerEntity& player = *LocalPlayer();
            const Vector3 place(x, y, player.position.z);
            if (player.Client().inSequence || Distance(player.position, place) < 20) {
                game.Hold("w", false);
                game.Frames(30);
                return true;
            }
            player.stateFlags |= StateFlag::Invulnerable | StateFlag::Untargetable;
            player.Client().lookAngles = {0, GameMath::YawToward(player.position, place), 0};
            game.Hold("w", true);
            game.Frames(1);
        }
        game.Hold("w", false);
        return false;
    }

    void Use(Vector3 place) {
        PlayerEntity& player = *LocalPlayer();
        player.Client().lookAngles = {0, GameMath::YawToward(player.position, place), 0};
        game.Frames(3);
        UserCommand command;
        Commands().Execute(player, command, CommandWord::Interact);
    }

private:
    ShippedGame& game;
};

class RollingMill : public testing::TestWithParam<bool> {};

} // namespace

// The fuse from the cabin, over the roll that stands still, to the board: then the way to the exit is open. The film
// there leads on, whether somebody watches it or not.
TEST_P(RollingMill, WakesAndLetsOnePass) {
    if (!ShippedGame::IsBuilt()) GTEST_SKIP() << "`ninja playable` builds the levels";
    ShippedGame game("copper_2");
    ASSERT_TRUE(game.WaitFor("copper_2"));
    Walker walker(game);
    game.Frames(60);
    constexpr Vector2 toTheBoard[] = {{60, -144},   {420, -144},  {430, -236}, {1000, -240}, {1060, -260},
                                      {1190, -300}, {1020, -260}, {860, -260}, {860, 250},   {996, 280}};
    for (Vector2 place : toTheBoard)
        ASSERT_TRUE(walker.GoTo(place.x, place.y)) << place.x << " " << place.y;
    walker.Use({996, 322, 241});
    game.Frames(600);
    constexpr Vector2 toTheExit[] = {{1150, 300}, {1350, 290}, {1352, 144}, {1600, 144},
                                     {1680, 144}, {1680, 0},   {1896, 0}};
    for (Vector2 place : toTheExit)
        ASSERT_TRUE(walker.GoTo(place.x, place.y)) << place.x << " " << place.y;
    ASSERT_TRUE(LocalPlayer()->Client().inSequence);
    constexpr int filmFrames = 46 * 60;
    if (GetParam()) game.Hold("space", true);
    else game.Frames(filmFrames);
    EXPECT_TRUE(game.WaitFor("copper_3"));
    game.Hold("space", false);
}

INSTANTIATE_TEST_SUITE_P(Film, RollingMill, testing::Values(false, true),
                         [](const auto& film) { return film.param ? "Skipped" : "Watched"; });
