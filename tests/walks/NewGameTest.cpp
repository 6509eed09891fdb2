#include "app/MainController.h"
#include "app/RunFigures.h"
#include "engine/Display.h"
#include "engine/drawing/GlDisplay.h"
#include "engine/Host.h"
#include "engine/input/WrittenInput.h"
#include "engine/ScreenCapture.h"
#include "entities/GameState.h"
#include "entities/MenuRequest.h"
#include "game/flow/GameFlowController.h"
#include "support/BuiltLevel.h"
#include "support/ShippedGame.h"

#include <filesystem>
#include <fmt/format.h>
#include <gtest/gtest.h>

// Whoever starts the program presses a key until he stands in the first level. All that is drawn meanwhile, with and
// without a game, is drawn here too.
TEST(NewGame, BeginsFromTheTitleAndEndsInTheMenu) {
    if (!ShippedGame::IsBuilt()) GTEST_SKIP() << "`ninja playable` builds the levels";
    auto display = engine::OpenDisplay(nullptr);
    if (!display) GTEST_SKIP() << "there is no OpenGL 4.5";
    const std::string data = testing::TempDir() + "new-game";
    std::filesystem::remove_all(data);
    engine::Host host({.headless = true, .draw = true, .content = BuiltLevel::Folder, .data = data});
    host.SetDisplay(std::move(display));
    MainController game(MapGroupTable::Shipped(), "");
    host.SetProgram(game);

    const auto frame = [&](int number) { // without a window only those are drawn of which a picture is wanted
        if (number % 8 == 0) engine::ScreenCapture::CaptureScreenshot(data + "/seen.png");
        host.Frame(1.0 / 60);
    };
    constexpr int patience = 1800, pause = 60, press = 6;
    std::string presses;
    for (int at = pause; at < patience; at += pause)
        presses += fmt::format("{} keyboard/space down\n{} keyboard/space up\n", at, at + press);
    host.SetInput(engine::WrittenInput::Parse(presses));
    for (int i = 0; i < patience && !IsPlaying(); ++i)
        frame(i);
    ASSERT_TRUE(IsPlaying());
    EXPECT_EQ(GetRunFigures().map, "opening_0");

    Flow().ReturnToMainMenu(UiPage::MainMenu);
    for (int i = 0; i < pause; ++i)
        frame(i);
    EXPECT_FALSE(IsPlaying());
}
