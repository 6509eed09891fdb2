#include "entities/GameState.h"
#include "support/ShippedGame.h"
#include "support/WrittenPlay.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

namespace {

// As often as it takes: fights don't go the same way twice.
std::string PlayGame(const std::string& path, int reloads = 99) {
    std::string mistake = "he hasn't begun";
    for (uint32_t seed = 1; seed <= 3 && !mistake.empty(); ++seed)
        mistake = RunWrittenPlay(path, {.seed = seed, .reloads = reloads});
    return mistake;
}

// A game that begins anew on that skill. Answers its file.
std::string WriteGame(int skill, const std::string& orders) {
    const std::string path = testing::TempDir() + "skill.play";
    std::ofstream(path) << "map opening_0\nskill " << skill << '\n' << orders;
    return path;
}

std::string Play(const std::string& file) {
    return "play " + std::filesystem::absolute("tests/games/" + file).string() + '\n';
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

// Somebody plays the game from its first film to its end as people do, with what he carries from map to map, and by
// gamepad alone. He may die, and goes on from his last save.
TEST_F(Game, IsPlayedInOneGo) {
    EXPECT_EQ("", PlayGame("tests/games/gamepad.play"));
}

// Where rounds are scarcest and he has only a pistol.
TEST_F(Game, FirstChapterIsWonOnTheHardestSkill) {
    EXPECT_EQ("", PlayGame(WriteGame(GameState::HighestSkill, "careful\n" + Play("amber.play"))));
}

// What one game doesn't allow, another does: together they earn every achievement and complete every objective. Whoever
// is an average shot wins, too.
TEST_P(OtherGame, DISABLED_IsPlayed) {
    EXPECT_EQ("", PlayGame(std::string("tests/games/") + GetParam() + ".play"));
}
INSTANTIATE_TEST_SUITE_P(All, OtherGame, testing::Values("average", "perfect", "villain"),
                         [](const auto& game) { return std::string(game.param); });

TEST_P(Skill, DISABLED_CanBeFinished) {
    constexpr int patience = 400;
    const std::string orders = Play("whole.play") + "achieved skill_" + std::to_string(GetParam()) + '\n';
    EXPECT_EQ("", PlayGame(WriteGame(GetParam(), orders), patience));
}
INSTANTIATE_TEST_SUITE_P(All, Skill, testing::Range(0, 6), testing::PrintToStringParamName());
