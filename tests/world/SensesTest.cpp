/*
 * Checks seeing and shooting from x -300 to x 300 across a room, first by what stands between the
 * two, then by whether the shooter has a route.
 */
#include "world/Senses.h"
#include "assets/map/MapFormat.h"
#include "entities/Character.h"
#include "support/BoxLevel.h"

#include <gtest/gtest.h>

TEST(Senses, NobodySeesThroughAWallBehindTwoGrates) {
    for (bool hasWall : {false, true}) {
        MapSource source = BoxLevel::Room();
        for (float x : {0.0f, 156.0f})
            source.World().brushes.push_back(
                SourceBrush::Box({x, -200, 0}, {x + 2, 200, 200}, {"grate", SurfaceFlag::Cutout}));
        // Stands behind both grates, so a look that ends its search at the second one would miss
        // it.
        if (hasWall) source.AddBox({200, -200, 0}, {210, 200, 200}, "wall");
        BoxLevel level(source);
        Entity& looker = level.AddBox({-300, 0, 25});
        EXPECT_EQ(CanSee(looker, level.AddBox({300, 0, 25})), !hasWall);
    }
}

TEST(Senses, WhoHasNoWayShootsThroughAGap) {
    MapSource source = BoxLevel::Room();
    // Leaves a gap from y -6 to 6 around the straight line of fire.
    source.AddBox({0, -200, 0}, {8, -6, 200}, "wall");
    source.AddBox({0, 6, 0}, {8, 200, 200}, "wall");
    BoxLevel level(source);
    Character& shooter = level.AddCharacter({-300, 0, 25});
    const Entity& target = level.AddBox({300, 0, 25});
    EXPECT_FALSE(HasClearShot(shooter, target)) << "from elsewhere he has a better line";
    shooter.travel.noRouteCount = 1;
    EXPECT_TRUE(HasClearShot(shooter, target));
}
