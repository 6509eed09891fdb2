#include "entities/Character.h"
#include "entities/EffectEvent.h"
#include "entities/GameState.h"
#include "player/PlayerEntity.h"
#include "render/effects/EffectsManager.h"
#include "support/BoxLevel.h"

#include <benchmark/benchmark.h>

// A step and a frame of effects while explosions go off all over a room, beside the same with nothing in the air.
static void ManyExplosions(benchmark::State& state) {
    BoxLevel level;
    EffectsManager& effects = Effects();
    const auto explosions = static_cast<int>(state.range(0));
    for (auto step : state) {
        state.PauseTiming();
        effects.ResetTransient();
        for (int i = 0; i < explosions; ++i)
            effects.HandleEvent(Effect::Explosion{Blast::Big, {static_cast<float>(i * 8), 0, 64}, {0, 0, 1}, 8});
        for (int i = 0; i < 30; ++i)
            effects.Update(level.Player(), StepSeconds);
        state.ResumeTiming();
        effects.BeginStep();
        effects.Update(level.Player(), StepSeconds);
        effects.BuildMeshes(0);
    }
}
BENCHMARK(ManyExplosions)->Arg(0)->Arg(4)->Arg(12)->Unit(benchmark::kMicrosecond);
