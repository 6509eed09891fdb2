#include "support/ShippedGame.h"
#include "support/WrittenPlay.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <string>
#include <vector>

namespace {

std::vector<std::string> ListPlays() {
    std::vector<std::string> names;
    std::error_code noFolder; // asked for its tests, the program runs anywhere
    for (const auto& entry : std::filesystem::directory_iterator("tests/walks/plays", noFolder))
        names.push_back(entry.path().stem());
    std::ranges::sort(names);
    return names;
}

class Plays : public testing::TestWithParam<std::string> {};

// Somebody does what each level asks for, and leaves by its exit. He may lose a fight, but not always.
TEST_P(Plays, IsFinished) {
    if (!ShippedGame::IsBuilt()) GTEST_SKIP() << "`ninja playable` builds the levels";
    EXPECT_EQ("", RunWrittenPlay("tests/walks/plays/" + GetParam() + ".play"));
}
INSTANTIATE_TEST_SUITE_P(Levels, Plays, testing::ValuesIn(ListPlays()), [](const auto& play) { return play.param; });
GTEST_ALLOW_UNINSTANTIATED_PARAMETERIZED_TEST(Plays);

} // namespace
