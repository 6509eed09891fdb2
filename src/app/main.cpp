#include "app/Scenes.h"
#include "engine/Application.h"
#include "engine/Display.h"
#include "engine/drawing/GlDisplay.h"
#include "engine/Host.h"

#include <algorithm>
#include <cstdio>
#include <exception>
#include <fmt/format.h>

namespace {

std::string ClosingLine(RunFigures figures) {
    auto& costs = figures.stepCosts;
    std::ranges::sort(costs);
    float median = costs.empty() ? 0 : costs[costs.size() / 2];
    float worst = costs.empty() ? 0 : costs.back();
    auto [x, y, z] = figures.playerPosition;
    return fmt::format("map {}, level time {:.2f} s, {} steps (median {:.3f} ms, worst {:.3f} ms), {} entities, "
                       "player at ({:.1f}, {:.1f}, {:.1f}) with health {}, carrying {}\n",
                       figures.map.empty() ? "none" : figures.map, figures.levelTime, costs.size(), median * 1000,
                       worst * 1000, figures.entities, x, y, z, figures.playerHealth, figures.carried);
}

int Run(std::span<char* const> arguments) {
    auto options = engine::LaunchOptions::Parse(arguments);
    if (options.help) {
        std::fputs(engine::LaunchOptions::Usage(), stdout);
        return 0;
    }
    engine::Host host(options);
    if (host.GetWindow() || options.draw) host.SetDisplay(engine::OpenDisplay(host.GetWindow()));
    RegisterScenes();
    LoadFirstScene(options);
    host.Run();
    if (options.headless) std::fputs(ClosingLine(GetRunFigures()).c_str(), stdout);
    return engine::Application::ExitCode();
}

} // namespace

int main(int argc, char** argv) {
    try {
        return Run({argv + 1, argv + argc});
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
