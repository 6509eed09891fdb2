/*
 * The opening screens run without a window, fed from a folder of small files, and the tests
 * measure in frames how long they last. Films, key presses and the notice all come out as a single
 * number, so the tolerances leave room for a few frames at the changes.
 */
#include "app/OpeningScreens.h"
#include "engine/Host.h"
#include "engine/Time.h"
#include "foundation/Log.h"

#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>

// Counts the frames until the game itself begins.
static int FramesOfStart(std::vector<IntroVideo> videos, std::vector<int> keyPresses) {
    const std::string folder = testing::TempDir() + "boot/";
    std::filesystem::create_directories(folder);
    std::ofstream(folder + "long.json") << R"({"seconds": 60})";
    std::ofstream(folder + "short.json") << R"({"seconds": 0.5})";
    // One line presses the space bar and another lets it go two frames later.
    std::ofstream keys(folder + "keys.txt");
    keys << "# frame, key\n";
    for (int frame : keyPresses)
        keys << frame << " keyboard/space down\n" << frame + 2 << " keyboard/space up\n";
    // Closed before the host is made, so that the lines are in the file when it is read.
    keys.close();
    engine::Host host({.headless = true, .input = folder + "keys.txt", .content = folder, .data = folder});
    OpeningScreens opening(std::move(videos));
    host.Run(opening);
    return engine::Time::FrameCount();
}

TEST(Boot, ShowsFilmsAndTheNoticeAndThenTheGame) {
    // In whole frames: 30 + 600 + 33 = 663 for the notice, and 30 for half a second of film.
    constexpr int notice = 60 / 2 + 600 + 60 * 10 / 18, film = 30;
    EXPECT_NEAR(FramesOfStart({}, {}), notice, 6);
    EXPECT_NEAR(FramesOfStart({{"short"}}, {}), notice + film, 8);
    // The first press ends the long film, the short one runs out by itself, and the second press
    // ends the notice, which takes about 34 more frames to go.
    EXPECT_NEAR(FramesOfStart({{"long"}, {"short"}}, {100, 250}), 250 + 34, 8) << "a press ends what is shown";
}

TEST(Boot, PassesOverAFilmThatCantBeShown) {
    LogCapture log;
    EXPECT_LT(FramesOfStart({{"missing"}}, {}), 700);
    EXPECT_TRUE(log.Contains("missing"));
}
