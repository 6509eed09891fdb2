#include "support/ShippedGame.h"
#include "support/WrittenPlay.h"

#include <gtest/gtest.h>

#include <filesystem>

// Somebody does what each level asks for, and leaves by its exit. He may lose a fight, but not always.
TEST(Plays, AreFinished) {
    if (!ShippedGame::IsBuilt()) GTEST_SKIP() << "`ninja playable` builds the levels";
    for (const auto& entry : std::filesystem::directory_iterator("tests/walks/plays")) {
        EXPECT_EQ("", RunWrittenPlay(entry.path(), 1, 20));
    }
}
