#include "game/flow/GameFlowController.h"
#include "game/saves/SaveFiles.h"
#include "support/FullMap.h"
#include "support/RunningGame.h"

#include <benchmark/benchmark.h>

// How long the game stands still for a save of a unit of nine maps with a thousand entities each.
static void SaveFullUnit(benchmark::State& state) {
    RunningGame game;
    std::vector<MapGroup> groups(2);
    const std::vector<std::byte> map = FullMap(1000);
    for (int i = 0; i < 9; ++i) {
        groups[1].maps.push_back({.name = "full_" + std::to_string(i)});
        RunningGame::AddMap(groups[1].maps.back().name, map);
    }
    game.Open(MapGroupTable(std::move(groups)));
    game.Start("full_0");
    for (auto _ : state) {
        if (!Flow().SaveToSlot("bench")) state.SkipWithError("the game could not be saved");
        state.PauseTiming();
        SaveFiles::WaitUntilWritten();
        state.ResumeTiming();
    }
}
BENCHMARK(SaveFullUnit)->Unit(benchmark::kMillisecond)->UseRealTime();
