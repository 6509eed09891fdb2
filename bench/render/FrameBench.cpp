#include "game/Services.h"
#include "persistence/SettingsManager.h"
#include "support/DrawnLevel.h"

#include <benchmark/benchmark.h>

// One frame of 640 x 360 in the hall of the first level, with more and more of what costs time.

namespace {

void DrawHall(benchmark::State& state, void (*choose)(DisplaySettings&)) {
    DrawnLevel level(640, 360, "amber_0", "build/release/content");
    if (!level.CanDraw()) return state.SkipWithError("no OpenGL 4.5 here");
    level.LoadBuilt();
    DisplaySettings& display = Settings().applied.display;
    display.advancedChoice2 = 0;
    display.advancedToggle2 = false;
    choose(display);
    const auto draw = [&] { level.Draw({-2300, 1500, 80}, {10, 40, 0}); };
    draw();
    for (auto _ : state)
        draw();
}

BENCHMARK_CAPTURE(DrawHall, first_style, [](DisplaySettings& display) { display.renderStyle = 0; })
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime();
BENCHMARK_CAPTURE(DrawHall, second_style, [](DisplaySettings&) {})
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime();
BENCHMARK_CAPTURE(DrawHall, with_glow, [](DisplaySettings& display) { display.advancedToggle2 = true; })
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime();
BENCHMARK_CAPTURE(DrawHall, with_occlusion, [](DisplaySettings& display) { display.advancedChoice2 = 2; })
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime();

} // namespace
