#include "app/Scenes.h"
#include "support/ShippedGame.h"

#include <algorithm>
#include <benchmark/benchmark.h>
#include <chrono>

// What a player waits for between the menu and the first step in a unit, in frames that may come as fast as they can,
// and the longest of them, in which the picture stands still.
static void WayInto(benchmark::State& state, const char* map) {
    using Clock = std::chrono::steady_clock;
    if (!ShippedGame::IsBuilt()) state.SkipWithError("`ninja playable` builds the content");
    double longest = 0;
    for (auto _ : state) {
        ShippedGame game(map);
        while (GetRunFigures().map != map) {
            const auto begin = Clock::now();
            game.Frames(1);
            longest = std::max(longest, std::chrono::duration<double, std::milli>(Clock::now() - begin).count());
        }
    }
    state.counters["longest_frame_ms"] = longest;
}

BENCHMARK_CAPTURE(WayInto, opening, "opening_0")->Unit(benchmark::kMillisecond)->Iterations(3);
BENCHMARK_CAPTURE(WayInto, amber, "amber_2")->Unit(benchmark::kMillisecond)->Iterations(3);
BENCHMARK_CAPTURE(WayInto, birch, "birch_0")->Unit(benchmark::kMillisecond)->Iterations(3);
BENCHMARK_CAPTURE(WayInto, copper, "copper_0")->Unit(benchmark::kMillisecond)->Iterations(3);
