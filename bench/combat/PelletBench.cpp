/*
 * Compares firing a volley of pellets at a crowd of boxes with merely tracing as many lines
 * through the same crowd. Both benchmarks build the same level with FillWithCrowd; one goes
 * through FirePellets, the other straight to the collision world. The first also counts how often
 * memory is taken while it is measured.
 */
#include "Allocations.h"
#include "assets/map/MapFormat.h"
#include "combat/shots/ShotSystem.h"
#include "entities/Character.h"
#include "player/PlayerEntity.h"
#include "support/BoxLevel.h"
#include "world/collision/CollisionWorld.h"

#include <benchmark/benchmark.h>

// A hundred pellets in one step into a crowd of 64, beside as many plain traces along the same lines: the difference is
// what a hit costs.
namespace {

constexpr int Pellets = 100;
constexpr int Side = 8;

void FillWithCrowd(BoxLevel& level) {
    // The quotient gives the row and the remainder the place in it: x runs from 100 to 380, y from
    // -160 to 120.
    for (int i = 0; i < Side * Side; ++i) {
        Entity& body = level.AddBox(
            {100.0f + 40.0f * static_cast<float>(i / Side), 40.0f * static_cast<float>(i % Side) - 160, 24});
        body.damageMode = DamageMode::Takes;
        // At 5 damage a pellet this lasts for two hundred million hits, so the crowd stays the
        // same however many iterations run.
        body.health = 1e9f;
        body.moveKind = MoveKind::Step;
    }
}

void PelletsIntoCrowd(benchmark::State& state) {
    BoxLevel level;
    FillWithCrowd(level);
    Entity& shooter = level.Player();
    const auto fire = [&] {
        Shots().FirePellets(shooter, {0, 0, 24}, {1, 0, 0},
                            {.damage = 5,
                             .knockback = 50,
                             .spread = {600, 420},
                             .cause = DamageCause::ShotgunShot,
                             .style = ShotStyle::Shotgun},
                            Pellets);
    };
    // One volley beforehand, so that what is set up at first use is neither timed nor counted.
    fire();
    const int64_t before = CountAllocations();
    for (auto step : state)
        fire();
    // The sum over all iterations, not a figure for one volley.
    state.counters["allocations"] = static_cast<double>(CountAllocations() - before);
}

void TracesIntoCrowd(benchmark::State& state) {
    BoxLevel level;
    FillWithCrowd(level);
    for (auto step : state)
        for (int i = 0; i < Pellets; ++i) {
            // The lines end between -600 and 588 to the side.
            float side = static_cast<float>(i - Pellets / 2) * 12;
            benchmark::DoNotOptimize(
                Collision().Trace({0, 0, 24}, {8192, side, 24}, &level.Player(), ContentMask::Shot));
        }
}

} // namespace

BENCHMARK(PelletsIntoCrowd)->Unit(benchmark::kMicrosecond);
BENCHMARK(TracesIntoCrowd)->Unit(benchmark::kMicrosecond);
