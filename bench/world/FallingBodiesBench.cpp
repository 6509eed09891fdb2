#include "entities/Entity.h"
#include "support/FallingBodies.h"

#include <benchmark/benchmark.h>

namespace {

// Five seconds in which all come down. The time has to grow with their number, not with its square.
void BodiesFallInFirstLevel(benchmark::State& state) {
    const MapSource source = FirstLevel();
    for (auto _ : state) {
        state.PauseTiming();
        {
            BoxLevel level(source, MapShape::Closed);
            std::mt19937 random(1);
            DropBodies(level, static_cast<int>(state.range(0)), random);
            state.ResumeTiming();
            level.RunSteps(300);
            state.PauseTiming();
        }
        state.ResumeTiming();
    }
    state.SetComplexityN(state.range(0));
}
BENCHMARK(BodiesFallInFirstLevel)->RangeMultiplier(2)->Range(128, 1024)->Unit(benchmark::kMillisecond)->Complexity();

} // namespace
