/*
 * Builds, compiles and bakes a room in memory, then checks that light is found beneath points on a
 * line across two thin paths.
 */
#include "render/world/FloorLight.h"
#include "assets/map/MapData.h"
#include "assets/map/MapReader.h"
#include "lightbaker/LightBaker.h"
#include "mapcompiler/MapCompiler.h"
#include "support/BoxLevel.h"
#include "support/TestGame.h"

#include <gtest/gtest.h>

// The thinnest of floors counts: a path, or the ground just beside it.
TEST(FloorLight, ReachesWhoeverStandsInALitRoom) {
    MapSource source = BoxLevel::Room();
    for (const float x : {-400.0f, 0.0f})
        source.AddBox({x, -200, 0}, {x + 200, 200, 2}, "path");
    source.AddEntity("light", {100, 0, 300}).keys.push_back({"light", "600"});
    std::vector<std::byte> file = CompileMap(source);
    BakeLight(source, file);
    MapData map;
    MapReader::Read(file, map);
    const TestGame game;
    // The paths cover -400 to -200 and 0 to 200: -190 is ground 10 beside the first, -4 and 4 lie
    // on either side of an edge, and 230 is ground again.
    for (const float x : {-300.0f, -190.0f, -100.0f, -4.0f, 4.0f, 100.0f, 230.0f})
        EXPECT_GT(LightBelow(map, {x, 0, 26}).x, 0.1f) << x;
}
