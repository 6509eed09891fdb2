#pragma once

#include "foundation/Vector.h"

#include <benchmark/benchmark.h>

#include <vector>

struct Move {
    Vector3 start, end;
};

// Measures a trace along all of them in turn.
template <class Trace> void TraceMoves(benchmark::State& state, const std::vector<Move>& moves, const Trace& trace) {
    size_t i = 0;
    for (auto _ : state)
        benchmark::DoNotOptimize(trace(moves[i++ % moves.size()]));
}
