#include "world/Senses.h"
#include "assets/map/MapFormat.h"
#include "entities/Entity.h"
#include "support/BoxLevel.h"

#include <gtest/gtest.h>

TEST(Senses, NobodySeesThroughAWallBehindTwoGrates) {
    for (bool hasWall : {false, true}) {
        MapSource source = BoxLevel::Room();
        for (float x : {0.0f, 156.0f})
            source.World().brushes.push_back(
                SourceBrush::Box({x, -200, 0}, {x + 2, 200, 200}, {"grate", SurfaceFlag::Cutout}));
        if (hasWall) source.AddBox({200, -200, 0}, {210, 200, 200}, "wall");
        BoxLevel level(source);
        Entity& looker = level.AddBox({-300, 0, 25});
        EXPECT_EQ(CanSee(looker, level.AddBox({300, 0, 25})), !hasWall);
    }
}
