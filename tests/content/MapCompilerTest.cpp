#include "mapcompiler/MapCompiler.h"
#include "world/collision/CollisionWorld.h"
#include "world/map/MapData.h"
#include "world/map/MapReader.h"
#include "world/map/MapVisibility.h"

#include <gtest/gtest.h>

namespace {

// Two rooms side by side, each 256 wide and 128 high, with a doorway in the wall between them.
MapSource TwoRooms() {
    MapSource source;
    auto wall = [&](Vector3 mins, Vector3 maxs) {
        source.AddBox(mins, maxs, "stone/wall");
        source.World().brushes.back().dividesSight = true;
    };
    wall({-16, -16, -16}, {544, 272, 0});
    wall({-16, -16, 128}, {544, 272, 144});
    wall({-16, -16, 0}, {0, 272, 128});
    wall({528, -16, 0}, {544, 272, 128});
    wall({0, -16, 0}, {528, 0, 128});
    wall({0, 256, 0}, {528, 272, 128});
    wall({256, 0, 0}, {272, 96, 128});
    wall({256, 160, 0}, {272, 256, 128});
    wall({256, 96, 96}, {272, 160, 128});
    source.AddEntity("light", {64, 128, 64});
    return source;
}

struct LoadedMap {
    MapData data;
    CollisionWorld world;

    explicit LoadedMap(const MapSource& source, MapShape shape = MapShape::Open) {
        MapReader::Read(CompileMap(source, shape), data);
        world.AttachMap(&data);
    }

    TraceResult Move(Vector3 from, Vector3 to, Vector3 size = {}) {
        return world.TraceThroughTree(from, to, size * -1.0f, size, data.models[0].headNode, ContentMask::Solid);
    }
};

TEST(MapCompiler, TwoRoomsHoldWhoeverWalksInThem) {
    LoadedMap map(TwoRooms(), MapShape::Closed);
    EXPECT_FLOAT_EQ(map.Move({64, 128, 64}, {464, 128, 64}, {16, 16, 28}).fraction, 1); // through the doorway
    EXPECT_NEAR(map.Move({64, 32, 64}, {464, 32, 64}, {16, 16, 28}).endPosition.x, 240, 0.1);
    EXPECT_NEAR(map.Move({64, 32, 64}, {64, 32, -500}, {16, 16, 28}).endPosition.z, 28, 0.1);
    EXPECT_EQ(map.world.ContentsFromNode({-300, 0, 0}, 0), ContentFlag::Solid); // nobody gets there
    EXPECT_EQ(map.world.ContentsFromNode({64, 64, 64}, 0), 0);
}

} // namespace
