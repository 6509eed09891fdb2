#include "game/GameStep.h"
#include "support/ShippedGame.h"

#include <benchmark/benchmark.h>

namespace {

// A step of the level with the most in it, while the player only stands there.
void StepOfQuietLevel(benchmark::State& state) {
    if (!ShippedGame::IsBuilt()) state.SkipWithError("`ninja playable` builds the content");
    ShippedGame game("amber_0");
    game.WaitFor("amber_0");
    for (auto _ : state)
        RunLevelStep();
}
BENCHMARK(StepOfQuietLevel)->Unit(benchmark::kMicrosecond);

} // namespace
