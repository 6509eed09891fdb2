/*
 * Runs the program frame by frame at a fixed sixtieth of a second: maps are added first, then Open
 * hands the program to the host, and Start begins a game and travels into it.
 */
#include "support/RunningGame.h"

#include "app/MainController.h"
#include "engine/Resources.h"
#include "entities/GameState.h"
#include "game/flow/GameFlowController.h"
#include "hud/HudController.h"

#include <filesystem>
#include <gtest/gtest.h>

RunningGame::RunningGame(Data data)
    : dataFolder(testing::TempDir() + "running-game"),
      host({.headless = true, .content = "content/sources", .data = dataFolder}) {
    if (data == Data::Fresh) std::filesystem::remove_all(dataFolder);
}

// Defined here because the header only declares MainController, and unique_ptr needs the whole
// type to delete it.
RunningGame::~RunningGame() = default;

void RunningGame::AddMap(const std::string& name, std::vector<std::byte> file) {
    auto asset = std::make_shared<engine::RawFile>();
    asset->bytes = std::move(file);
    engine::Resources::Add<engine::RawFile>("maps/" + name, std::move(asset));
}

void RunningGame::Open(MapGroupTable groups) {
    game = std::make_unique<MainController>(std::move(groups));
    host.SetProgram(*game);
    Frames(11);
}

void RunningGame::Frames(int count) {
    for (int i = 0; i < count; ++i)
        host.Frame(1.0 / 60);
}

void RunningGame::Travel() {
    for (int i = 0; i < 200 && (Flow().Position().way || Hud().cover.IsShown()); ++i)
        host.Frame(1.0 / 60);
    ASSERT_FALSE(Flow().Position().way);
}

void RunningGame::Start(std::string_view map) {
    ASSERT_TRUE(Flow().StartNewGame(map));
    // A failed assertion in Travel leaves only Travel, so the check below still runs.
    Travel();
    ASSERT_TRUE(IsPlaying());
}
