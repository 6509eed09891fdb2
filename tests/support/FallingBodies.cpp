/*
 * Fills the air of a level with small boxes for the physics to bring down. DropBodies draws places
 * within the bounds of the world model until enough of them are free, and gives each body its
 * size, speed and way of moving.
 */
#include "support/FallingBodies.h"

#include "assets/map/MapFormat.h"
#include "entities/Entity.h"
#include "support/BuiltLevel.h"
#include "world/collision/CollisionWorld.h"

MapSource FirstLevel() {
    return BuiltLevel::ReadSource("amber_0");
}

std::vector<Entity*> DropBodies(BoxLevel& level, int count, std::mt19937& random) {
    const MapModel& world = level.map.models[0];
    auto between = [&](float low, float high) { return std::uniform_real_distribution(low, high)(random); };
    constexpr Vector3 mins{-8, -8, 0}, maxs{8, 8, 16};
    std::vector<Entity*> bodies;
    while (static_cast<int>(bodies.size()) < count) {
        Vector3 place{between(world.mins.x, world.maxs.x), between(world.mins.y, world.maxs.y),
                      between(world.mins.z, world.maxs.z)};
        // A leaf without a cluster is no place to be in. The trace from a place to itself asks
        // whether the box fits there. Places that fail aren't counted, so the level must have room
        // or the loop won't end.
        bool isInside = level.map.leaves[Collision().LeafAtPoint(place)].cluster >= 0;
        if (!isInside || Collision().Trace(place, mins, maxs, place, nullptr, ContentMask::AllClips).allSolid) continue;
        Entity& body = level.AddBox(place);
        body.boundsMin = mins;
        body.boundsMax = maxs;
        body.moveKind = bodies.size() % 3 == 0 ? MoveKind::Bounce : MoveKind::Toss;
        body.velocity = {between(-200, 200), between(-200, 200), between(0, 200)};
        body.contentMask = ContentMask::Walker;
        // AddBox linked it at the size of a character, so it is linked again with the smaller
        // bounds.
        Collision().LinkEntity(body);
        bodies.push_back(&body);
    }
    return bodies;
}
