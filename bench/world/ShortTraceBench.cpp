/*
 * Times the same 4096 short moves by two routes through one loaded level. The fixture reads the
 * map and its navigation graph, lets the box down at randomly picked nodes and lists a move from
 * each spot it reaches. Each benchmark builds its own fixture before the timed loop and replays
 * the list through TraceMoves. The seed is fixed, so both routes get equal moves.
 */
#include "assets/map/MapData.h"
#include "assets/map/MapFormat.h"
#include "assets/map/MapReader.h"
#include "engine/Resources.h"
#include "support/BuiltLevel.h"
#include "world/collision/CollisionWorld.h"
#include "world/Moves.h"
#include "world/navigation/GraphFile.h"

#include <random>
#include <vector>

// A player's box moves five units, as in a step of a run, at places all over a shipped level: through the world as the
// game asks for it, and down the tree.

namespace {

constexpr Vector3 BodyMins{-16, -16, -24}, BodyMaxs{16, 16, 48};

struct ShortMoves {
    explicit ShortMoves(const std::string& level) {
        engine::Resources::SetContentFolder(BuiltLevel::Folder);
        MapReader::Read(*engine::Resources::ReadFile("maps/" + level + ".bytes"), map);
        // Trace needs both the attached map and its models, so the map is read and attached before
        // the loop below.
        world.AttachMap(&map);
        std::mt19937 random(3);
        std::uniform_real_distribution<float> direction(-1, 1);
        const NavNodeSet nodes(ReadNavGraph(*engine::Resources::ReadFile("maps/graph/" + level + ".bytes")));
        for (int i = 0; i < 4096; ++i) {
            const Vector3 place = nodes.nodes[random() % nodes.nodes.size()].position;
            const Vector3 floor = Trace(place, place - Vector3{0, 0, 64}).endPosition;
            // With z at 0 the move is level. A direction of (0.6, 0.8, 0) gives an offset of (3,
            // 4, 0). Braces evaluate from left to right, so x is drawn before y.
            moves.push_back({floor, floor + 5 * Normalized({direction(random), direction(random), 0})});
        }
    }
    TraceResult Trace(Vector3 from, Vector3 to) {
        return world.TraceThroughTree(from, BodyMins, BodyMaxs, to, map.models[0].headNode, ContentMask::Player);
    }

    // The world gets the address of this map, so the map stands before it and is destroyed after
    // it.
    MapData map;
    CollisionWorld world;
    std::vector<Move> moves;
};

void StepThroughWorld(benchmark::State& state, const char* level) {
    ShortMoves way(level);
    TraceMoves(state, way.moves, [&way](const Move& move) {
        return way.world.TraceThroughWorld(move.start, BodyMins, BodyMaxs, move.end, ContentMask::Player);
    });
}

void StepDownTheTree(benchmark::State& state, const char* level) {
    ShortMoves way(level);
    TraceMoves(state, way.moves, [&way](const Move& move) { return way.Trace(move.start, move.end); });
}

BENCHMARK_CAPTURE(StepThroughWorld, amber_0, "amber_0");
BENCHMARK_CAPTURE(StepDownTheTree, amber_0, "amber_0");
BENCHMARK_CAPTURE(StepThroughWorld, amber_2, "amber_2");
BENCHMARK_CAPTURE(StepDownTheTree, amber_2, "amber_2");
BENCHMARK_CAPTURE(StepThroughWorld, copper_0, "copper_0");
BENCHMARK_CAPTURE(StepDownTheTree, copper_0, "copper_0");

} // namespace
