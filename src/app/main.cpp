/*
 * Starts the program and takes it through its stages: options, host, data folder, display, opening
 * screens, the game, and for a headless run a closing line on the standard output. Each stage
 * relies on the ones before it, and the host runs the opening and the game one after the other.
 * Failures travel as exceptions to main, which logs them and returns 1.
 */
#include "app/MainController.h"
#include "app/OpeningScreens.h"
#include "app/RunFigures.h"
#include "engine/Application.h"
#include "engine/Display.h"
#include "engine/drawing/GlDisplay.h"
#include "engine/FolderLock.h"
#include "engine/Host.h"
#include "engine/Window.h"
#include "foundation/Log.h"
#include "foundation/LogFile.h"
#include "foundation/RandomNumbers.h"
#include "game/saves/TextCipher.h"

#include <algorithm>
#include <cstdio>
#include <exception>
#include <fmt/format.h>
#include <stdexcept>

namespace {

// With what each step has cost, in seconds.
std::string ClosingLine(const RunFigures& figures, std::vector<float> costs) {
    // The list came by value, so sorting leaves the caller's order alone. With four costs the
    // median is the one at index 2, the upper of the middle two.
    std::ranges::sort(costs);
    float median = costs.empty() ? 0 : costs[costs.size() / 2];
    float worst = costs.empty() ? 0 : costs.back();
    auto [x, y, z] = figures.playerPosition;
    return fmt::format("map {}, level time {:.2f} s, {} steps (median {:.3f} ms, worst {:.3f} ms), {} entities, "
                       "player at ({:.1f}, {:.1f}, {:.1f}) with health {}, carrying {}\n",
                       figures.map.empty() ? "none" : figures.map, figures.levelTime, costs.size(), median * 1000,
                       worst * 1000, figures.entities, x, y, z, figures.playerHealth, figures.carried);
}

int Run(const engine::LaunchOptions& options) {
    engine::Host host(options);
    // Held by this local until Run returns, and taken before the log and the window's place are
    // kept in the same folder.
    const engine::FolderLock dataFolder(engine::Application::PersistentDataPath());
    KeepLogIn(engine::Application::PersistentDataPath() + "/messages.txt");
    if (host.GetWindow()) host.GetWindow()->KeepPlaceIn(engine::Application::PersistentDataPath() + "/window.txt");
    TextCipher::OfTheGame(); // tells at once when the game's files are incomplete
    if (host.GetWindow() || options.draw) {
        auto display = engine::OpenDisplay(host.GetWindow());
        // A missing display is fatal only with a window; a run that draws without one goes on with
        // none.
        if (!display && host.GetWindow())
            throw std::runtime_error("This machine can't draw the game: it needs OpenGL 4.5.");
        host.SetDisplay(std::move(display));
    }
    // A map among the options skips the opening. Quitting during the opening returns before the
    // game is made.
    if (options.map.empty()) {
        OpeningScreens opening;
        host.Run(opening);
        if (engine::Application::IsQuitting()) return engine::Application::ExitCode();
    }
    MainController game(MapGroupTable::Shipped(), options.map);
    // Set after the controller is made and before it runs, so that numbers drawn during its making
    // don't shift the sequence.
    if (!options.input.empty()) Random() = RandomNumbers(1); // written input always leads the same way
    host.Run(game);
    if (options.headless) std::fputs(ClosingLine(GetRunFigures(), game.StepCosts()).c_str(), stdout);
    return engine::Application::ExitCode();
}

} // namespace

int main(int argc, char** argv) {
    // True until the options are read, so that an error in parsing them goes to the log without
    // opening a message window.
    bool hasTerminalOnly = true;
    try {
        const auto options = engine::LaunchOptions::Parse({argv + 1, argv + argc});
        if (options.help) {
            std::fputs(engine::LaunchOptions::Usage(), stdout);
            return 0;
        }
        hasTerminalOnly = options.headless;
        return Run(options);
    } catch (const std::exception& error) {
        LogError("{}", error.what());
        if (!hasTerminalOnly) engine::Window::ShowError(error.what());
        return 1;
    }
}
