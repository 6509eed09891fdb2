#include "support/ShippedGame.h"
#include "support/WrittenPlay.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

namespace {

// As often as it takes: fights don't go the same way twice.
std::string PlayGame(const std::string& path, int reloads = 99) {
    std::string mistake = "he hasn't begun";
    for (uint32_t game = 1; game <= 3 && !mistake.empty(); ++game)
        mistake = RunWrittenPlay(path, game, reloads);
    return mistake;
}

class Game : public testing::Test {
protected:
    void SetUp() override {
        if (!ShippedGame::IsBuilt()) GTEST_SKIP() << "`ninja playable` builds the levels";
    }
};

// Those that take too long for every day.
class OtherGame : public Game, public testing::WithParamInterface<const char*> {};
class Skill : public Game, public testing::WithParamInterface<int> {};

} // namespace

// Somebody plays the game from its first film to its end as people do, with what he carries from map to map. He may
// die, and goes on from his last save.
TEST_F(Game, IsPlayedInOneGo) {
    EXPECT_EQ("", PlayGame("tests/games/whole.play"));
}

// What one game doesn't allow, another does: together they earn every achievement and complete every objective.
TEST_P(OtherGame, DISABLED_IsPlayed) {
    EXPECT_EQ("", PlayGame(std::string("tests/games/") + GetParam() + ".play"));
}
INSTANTIATE_TEST_SUITE_P(All, OtherGame, testing::Values("perfect", "villain"),
                         [](const auto& game) { return std::string(game.param); });

TEST_P(Skill, DISABLED_CanBeFinished) {
    const std::string path = testing::TempDir() + "skill.play", games = std::filesystem::absolute("tests/games");
    std::ofstream(path) << "map opening_0\nskill " << GetParam() << "\nplay " << games << "/whole.play\nachieved skill_"
                        << GetParam() << '\n';
    constexpr int patience = 999;
    EXPECT_EQ("", PlayGame(path, patience));
}
INSTANTIATE_TEST_SUITE_P(All, Skill, testing::Values(1, 3, 4, 5), testing::PrintToStringParamName());
