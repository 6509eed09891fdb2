/*
 * Stages a lasting fight in a shipped level and times each level step by itself. PutUpFighters
 * spawns the two sides, StepOfFight makes them hostile in pairs and then runs 1800 steps, and the
 * sorted times give the counters. These counters are the result: the time that the library itself
 * reports also holds loading, spawning and the sound updates.
 */
#include "characters/quarrels/CharacterQuarrels.h"
#include "engine/audio/AudioRuntime.h"
#include "entities/Character.h"
#include "entities/Kinds.h"
#include "entities/KindTable.h"
#include "entities/MapKeys.h"
#include "game/GameStep.h"
#include "support/player/ScriptedPlayer.h"
#include "support/ShippedGame.h"
#include "world/EntityWorld.h"
#include "world/navigation/NavigationGraph.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <fmt/format.h>
#include <vector>

namespace {

// Two sides of 26 fight each other in a street, everybody where a way begins.
std::vector<Character*> PutUpFighters() {
    constexpr size_t count = 52;
    std::vector<Character*> fighters;
    for (const NavNode& node : Navigation().GetNodes()->nodes) {
        const auto isNear = [&](const Entity* other) { return Distance(other->position, node.position) < 60; };
        // Nodes closer than 60 to somebody already placed are passed over, so that nobody stands
        // inside another. A level with too few free nodes gives fewer fighters, which the
        // "fighters" counter shows.
        if (fighters.size() == count || std::ranges::any_of(fighters, isNear)) continue;
        Character* fighter = ToCharacter(World().SpawnByClassName(
            MapKeys({{"classname", std::string(FindKind(Kinds::Thug)->name)},
                     {"origin", fmt::format("{} {} {}", node.position.x, node.position.y, node.position.z)},
                     {"side", fighters.size() % 2 ? "2" : "3"}})));
        // The list grows only when a spawn succeeds. The side follows from its size, so after a
        // failure the next node tries the same side again and the two sides stay even.
        if (fighter && fighter->isActive) fighters.push_back(fighter);
    }
    return fighters;
}

void StepOfFight(benchmark::State& state) {
    using Clock = std::chrono::steady_clock;
    constexpr int steps = 1800;
    if (!ShippedGame::IsBuilt()) state.SkipWithError("`ninja playable` builds the content");
    for (auto _ : state) {
        ShippedGame game("amber_2");
        ScriptedPlayer player(game);
        game.WaitFor("amber_2");
        player.hands.isInvulnerable = true;
        const std::vector<Character*> fighters = PutUpFighters();
        game.Frames(60);
        for (size_t i = 0; i < fighters.size(); ++i) {
            // Enough health that the fight can go on at full size through all the steps.
            fighters[i]->health = fighters[i]->maxHealth = 100'000;
            // Odd fighters are set on the one before them, 1 on 0 and 3 on 2, which are of the
            // other side.
            if (i % 2) MakeHostile(*fighters[i], *fighters[i - 1]);
        }
        std::vector<double> milliseconds;
        for (int i = 0; i < steps; ++i) {
            const auto begin = Clock::now();
            RunLevelStep();
            milliseconds.push_back(std::chrono::duration<double, std::milli>(Clock::now() - begin).count());
            engine::AudioRuntime::Update(1.0f / 60); // or no shot would ever fade away
        }
        // Once sorted, index 900 is the median, and 1782 leaves 17 slower steps above it.
        std::ranges::sort(milliseconds);
        state.counters["fighters"] = static_cast<double>(fighters.size());
        state.counters["median_ms"] = milliseconds[steps / 2];
        state.counters["99_of_100_ms"] = milliseconds[steps * 99 / 100];
        state.counters["worst_ms"] = milliseconds.back();
    }
}
// A single iteration, since each one would overwrite the counters of the last.
BENCHMARK(StepOfFight)->Unit(benchmark::kMillisecond)->Iterations(1);

} // namespace
