#include "app/RunFigures.h"
#include "engine/Display.h"
#include "engine/drawing/GlDisplay.h"
#include "support/ShippedGame.h"

#include <algorithm>
#include <benchmark/benchmark.h>
#include <chrono>

namespace {

enum class Look { Blind, Drawn };

// What a player waits for between the menu and the first half second in a unit, in frames that may come as fast as they
// can, and the longest of them, in which the picture stands still.
void WayInto(benchmark::State& state, const char* map, Look look) {
    using Clock = std::chrono::steady_clock;
    constexpr int firstFrames = 30;
    if (!ShippedGame::IsBuilt()) state.SkipWithError("`ninja playable` builds the content");
    double longest = 0;
    for (auto _ : state) {
        state.PauseTiming();
        ShippedGame game(map);
        if (look == Look::Drawn) game.host.SetDisplay(engine::OpenDisplay(nullptr));
        game.Frames(1);
        state.ResumeTiming();
        for (int framesThere = 0; framesThere < firstFrames; framesThere += GetRunFigures().map == map) {
            const auto begin = Clock::now();
            game.Frames(1);
            longest = std::max(longest, std::chrono::duration<double, std::milli>(Clock::now() - begin).count());
        }
    }
    state.counters["longest_frame_ms"] = longest;
}

} // namespace

BENCHMARK_CAPTURE(WayInto, opening, "opening_0", Look::Blind)->Unit(benchmark::kMillisecond)->Iterations(3);
BENCHMARK_CAPTURE(WayInto, amber, "amber_2", Look::Blind)->Unit(benchmark::kMillisecond)->Iterations(3);
BENCHMARK_CAPTURE(WayInto, amber_drawn, "amber_2", Look::Drawn)->Unit(benchmark::kMillisecond)->Iterations(3);
BENCHMARK_CAPTURE(WayInto, birch, "birch_0", Look::Blind)->Unit(benchmark::kMillisecond)->Iterations(3);
BENCHMARK_CAPTURE(WayInto, copper, "copper_0", Look::Blind)->Unit(benchmark::kMillisecond)->Iterations(3);
