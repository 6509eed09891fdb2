/*
 * Times the running of all active entities in a table that is filled until Spawn gives no more.
 * OneStep sets the clock and then walks the slots, and StepFullTable lets it run for a while
 * before it counts memory and time.
 */
#include "Allocations.h"
#include "entities/Entity.h"
#include "entities/EntityTable.h"
#include "entities/GameState.h"
#include "entities/Kinds.h"
#include "entities/LevelRecord.h"
#include "support/KindLevel.h"
#include "world/EntityWorld.h"

#include <benchmark/benchmark.h>

namespace {

void OneStep() {
    // Worked out from the count of steps and not added up, so rounding errors don't pile up. It
    // comes before the entities run, so they all see the new time.
    Level().levelTime = static_cast<float>(++Level().stepCount) * StepSeconds;
    for (int32_t slot = 2; slot < EntityTable::SlotCount; ++slot)
        if (Entity* entity = World().GetEntity(slot); entity && entity->isActive) World().RunEntity(*entity);
}

// One step of a full table: everything moves, so that it is linked anew, and thinks as characters do.
void StepFullTable(benchmark::State& state) {
    KindLevel level({});
    int32_t number = 0;
    // Rows of 45, 20 apart: number 46 stands at x -430, y -430.
    while (Entity* entity = level.Spawn({.kind = Kinds::MusicBox, // thinks every tenth of a second
                                         .origin = {static_cast<float>(number % 45) * 20 - 450,
                                                    static_cast<float>(number / 45) * 20 - 450, 100}})) {
        entity->moveKind = MoveKind::NoClip;
        entity->velocity = {0, 0, number % 2 == 0 ? 1.0f : -1.0f};
        // Spreads the thinking over six steps, or all would think in the same one. The number is
        // raised only here, after place and direction have used it.
        entity->thinkDueTime += static_cast<float>(number++ % 6) * StepSeconds;
    }
    for (int i = 0; i < 60; ++i)
        OneStep();
    const int64_t before = CountAllocations();
    for (auto _ : state)
        OneStep();
    state.counters["allocations"] = static_cast<double>(CountAllocations() - before);
    // Inverted, the rate becomes measured seconds per simulated second: 0.01 means that a step
    // takes a hundredth of the time it stands for.
    state.counters["share of a step"] = benchmark::Counter(static_cast<double>(state.iterations()) * StepSeconds,
                                                           benchmark::Counter::kIsRate | benchmark::Counter::kInvert);
    state.counters["bytes of a record"] = sizeof(Entity);
}
BENCHMARK(StepFullTable)->Unit(benchmark::kMicrosecond);

} // namespace
