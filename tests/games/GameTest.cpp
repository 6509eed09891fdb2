#include "support/ShippedGame.h"
#include "support/WrittenPlay.h"

#include <gtest/gtest.h>

// Somebody plays the game as people do, with what he carries from map to map. He may die, and goes on from his last
// save.
TEST(Game, IsPlayedInOneGo) {
    if (!ShippedGame::IsBuilt()) GTEST_SKIP() << "`ninja playable` builds the levels";
    std::string mistake = "he hasn't begun";
    for (uint32_t game = 1; game <= 3 && !mistake.empty(); ++game)
        mistake = RunWrittenPlay("tests/games/first.play", game, 9);
    EXPECT_EQ("", mistake);
}
