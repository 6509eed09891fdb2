/*
 * Times long moves of a box through a crowd of boxes by three routes: the trace of the collision
 * world, the descent of the map's tree alone, and a plain tracer built from the map. Each
 * benchmark sets up its own level from the same seed before the timed loop, so their times compare
 * on equal moves. The first two reach the world through Collision(), so the level has to stay
 * alive while they run.
 */
#include "assets/map/MapFormat.h"
#include "entities/Entity.h"
#include "support/BoxLevel.h"
#include "support/PlainTrace.h"
#include "support/ScatteredBoxes.h"
#include "world/collision/CollisionWorld.h"
#include "world/Moves.h"

#include <random>

namespace {

constexpr Vector3 BodyMins{-16, -16, -24}, BodyMaxs{16, 16, 32};

// Moves of 200 units, near each other as those of one step are.
struct CrowdedLevel {
    CrowdedLevel() : level(ScatteredBoxes(2000, random)) {
        std::uniform_real_distribution<float> place(-1150, 1150), direction(-1, 1);
        for (int i = 0; i < 500; ++i)
            level.AddBox({place(random), place(random), place(random) / 5});
        Vector3 centre;
        for (int i = 0; i < 4096; ++i) {
            // The centre changes every 64 moves, so the 4096 moves form 64 groups, whose starts
            // lie at most 60 units from their centre along each axis.
            if (i % 64 == 0) centre = {place(random), place(random), place(random) / 5};
            Vector3 start = centre + 60 * Vector3{direction(random), direction(random), direction(random)};
            Vector3 way = Normalized({direction(random), direction(random), direction(random) / 4});
            moves.push_back({start, start + 200 * way});
        }
    }

    // This has to stay declared before the level, since members are set up in order of declaration
    // and the level's boxes already draw from it.
    std::mt19937 random{5};
    BoxLevel level;
    std::vector<Move> moves;
};

void TraceBoxInWorld(benchmark::State& state) {
    CrowdedLevel crowded;
    TraceMoves(state, crowded.moves, [](const Move& move) {
        return Collision().Trace(move.start, BodyMins, BodyMaxs, move.end, nullptr, ContentMask::Walker);
    });
}
BENCHMARK(TraceBoxInWorld);

void TraceBoxThroughTree(benchmark::State& state) {
    CrowdedLevel crowded;
    int32_t headNode = crowded.level.map.models[0].headNode;
    TraceMoves(state, crowded.moves, [headNode](const Move& move) {
        return Collision().TraceThroughTree(move.start, BodyMins, BodyMaxs, move.end, headNode, ContentMask::Walker);
    });
}
BENCHMARK(TraceBoxThroughTree);

void TraceBoxPastAllBrushes(benchmark::State& state) {
    CrowdedLevel crowded;
    PlainTracer plain(crowded.level.map);
    TraceMoves(state, crowded.moves, [&plain](const Move& move) {
        return plain.Trace(move.start, move.end, BodyMins, BodyMaxs, ContentMask::Walker);
    });
}
BENCHMARK(TraceBoxPastAllBrushes);

} // namespace
