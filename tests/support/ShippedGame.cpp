/*
 * Runs the real game without a window for tests and moves it on by hand. The constructor gives the
 * host its options and the controller, runs one frame and then seeds chance; after that time
 * passes only through Frames, in steps of a sixtieth of a second. Hold feeds keys that later
 * frames act on, and WaitFor runs frames until a map is up.
 */
#include "support/ShippedGame.h"
#include "support/BuiltLevel.h"

#include "app/MainController.h"
#include "app/RunFigures.h"
#include "engine/input/InputSystem.h"
#include "foundation/RandomNumbers.h"
#include "hud/HudController.h"

#include <filesystem>
#include <gtest/gtest.h>

namespace {

const std::string ContentFolder = BuiltLevel::Folder;

// Empties the data folder first, so that nothing an earlier run has left there changes this one.
engine::LaunchOptions Options() {
    const std::string data = testing::TempDir() + "shipped-game";
    std::filesystem::remove_all(data);
    return {.headless = true, .content = ContentFolder, .data = data};
}

} // namespace

bool ShippedGame::IsBuilt() {
    return std::filesystem::exists(ContentFolder + "/built.stamp");
}

ShippedGame::ShippedGame(const std::string& map)
    : host(Options()), game(std::make_unique<MainController>(MapGroupTable::Shipped(), map)) {
    host.SetProgram(*game);
    Frames(1);
    // Seeded after the first frame, so the numbers from here on don't depend on how many that
    // frame has drawn.
    Random() = RandomNumbers(1);
}

ShippedGame::~ShippedGame() = default;

void ShippedGame::Frames(int count) {
    for (int i = 0; i < count; ++i)
        host.Frame(1.0 / 60);
}

bool ShippedGame::WaitFor(std::string_view map) {
    // Frames, so ten seconds of game time.
    constexpr int patience = 600;
    for (int frame = 0; (GetRunFigures().map != map || Hud().cover.IsShown()) && frame < patience; ++frame)
        Frames(1);
    return GetRunFigures().map == map;
}

void ShippedGame::Hold(const char* key, bool isDown) {
    engine::InputSystem::Feed(*engine::InputSystem::Keyboard().Find(key), isDown ? 1 : 0);
}
