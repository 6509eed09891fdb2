#include "support/ShippedGame.h"
#include "support/WrittenPlay.h"

#include <gtest/gtest.h>

// Somebody plays the game as people do, with what he carries from map to map. He may die, and goes on from his last
// save.
TEST(Game, IsPlayedInOneGo) {
    if (!ShippedGame::IsBuilt()) GTEST_SKIP() << "`ninja playable` builds the levels";
    EXPECT_EQ("", RunWrittenPlay("tests/games/first.play", 1, 20));
}
