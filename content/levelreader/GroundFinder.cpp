/*
 * Turns heights above the floor into heights in the map. The source is compiled once, and for each
 * entity concerned a box is swept down through that map to find the floor. An entity without
 * ground below it ends the work with a SourceError.
 */
#include "levelreader/GroundFinder.h"

#include "assets/map/MapData.h"
#include "assets/map/MapReader.h"
#include "mapcompiler/MapCompiler.h"
#include "sourcetext/SourceError.h"
#include "world/collision/CollisionWorld.h"

#include <algorithm>

namespace {

// The foot of a body that stands there, as wide as people are: on a slope it touches the higher side.
std::optional<float> FloorAt(CollisionWorld& world, Vector3 place) {
    constexpr Vector3 mins{-16, -16, 0}, maxs{16, 16, 16};
    constexpr float step = 4, highest = 1024, deepest = 2048;
    auto sweep = [&](Vector3 from, float depth) {
        return world.TraceThroughTree(from, mins, maxs, from - Vector3{0, 0, depth}, 0, ContentFlag::Solid);
    };
    Vector3 above = place;
    // A place inside something solid is lifted in steps of 4 until the box is free. With a place
    // at 0 and a floor at 10 it tries 0, 4, 8 and 12, then falls back to about 10.
    while (sweep(above, 0).startSolid) {
        above.z += step;
        if (above.z > place.z + highest) return {};
    }
    const TraceResult fall = sweep(above, deepest);
    // A whole fall of 2048 without a hit means that there is no ground.
    return fall.fraction < 1 ? std::optional(fall.endPosition.z) : std::nullopt;
}

} // namespace

void LetDownToGround(MapSource& source) {
    const auto isLetDown = [](const SourceEntity& entity) { return entity.aboveGround.has_value(); };
    if (std::ranges::none_of(source.entities, isLetDown)) return; // it takes long
    MapData map;
    MapReader::Read(CompileMap(source, MapShape::Unseen), map);
    CollisionWorld world;
    world.AttachMap(&map);
    for (SourceEntity& entity : source.entities) {
        if (!entity.aboveGround) continue;
        const std::optional<float> floor = FloorAt(world, entity.origin);
        if (!floor) throw SourceError(entity.place, "there is no ground to stand on here");
        entity.origin.z = *floor + *entity.aboveGround;
        // Without this value the entity isn't let down a second time.
        entity.aboveGround.reset();
    }
}
