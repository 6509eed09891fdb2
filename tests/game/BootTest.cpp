#include "app/BootLoader.h"
#include "engine/GameObject.h"
#include "engine/Host.h"
#include "engine/Scene.h"
#include "foundation/Log.h"
#include "game/SceneNames.h"

#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>

static std::vector<IntroVideo> films;
static bool hasBegun;

// Counts the frames until the main scene begins.
static int FramesOfStart(std::vector<IntroVideo> videos, std::vector<int> keyPresses) {
    films = std::move(videos);
    hasBegun = false;
    const std::string folder = testing::TempDir() + "boot/";
    std::filesystem::create_directories(folder);
    std::ofstream(folder + "long.json") << R"({"seconds": 60})";
    std::ofstream(folder + "short.json") << R"({"seconds": 0.5})";
    std::ofstream keys(folder + "keys.txt");
    keys << "# frame, key\n";
    for (int frame : keyPresses)
        keys << frame << " keyboard/space down\n" << frame + 2 << " keyboard/space up\n";
    keys.close();
    engine::Host host({.headless = true, .input = folder + "keys.txt", .content = folder, .data = folder});
    engine::Scene::Register(SceneNames::Boot,
                            [] { engine::GameObject::Create("BootLoader").AddComponent<BootLoader>(films); });
    engine::Scene::Register(SceneNames::Main, [] { hasBegun = true; });
    engine::Scene::Load(SceneNames::Boot);
    int frame = 0;
    for (; !hasBegun && frame < 10000; ++frame)
        host.Frame(1.0 / 60);
    return frame;
}

TEST(Boot, ShowsFilmsAndTheNoticeAndThenTheGame) {
    constexpr int notice = 60 / 2 + 600 + 60 * 10 / 18, film = 30;
    EXPECT_NEAR(FramesOfStart({}, {}), notice, 6);
    EXPECT_NEAR(FramesOfStart({{"short"}}, {}), notice + film, 8);
    EXPECT_NEAR(FramesOfStart({{"long"}, {"short"}}, {100, 250}), 250 + 34, 8) << "a press ends what is shown";
}

TEST(Boot, PassesOverAFilmThatCantBeShown) {
    LogCapture log;
    EXPECT_LT(FramesOfStart({{"missing"}}, {}), 700);
    EXPECT_TRUE(log.Contains("missing"));
}
