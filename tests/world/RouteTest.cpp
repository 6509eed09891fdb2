/*
 * Lets a guard walk along two named points and checks that he gets to the second, fires what it
 * names and then heads for nothing more. Both kinds of point have to work alike.
 */
#include "entities/Character.h"
#include "entities/Kinds.h"
#include "support/KindLevel.h"

#include <gtest/gtest.h>

namespace {

// A guard walks from point to point and fires what the second one names.
TEST(Route, CharactersWalkFromPointToPoint) {
    for (int32_t pointKind : {Kinds::PatrolPoint, Kinds::WalkPoint}) {
        SCOPED_TRACE(pointKind);
        KindLevel level(
            {{.kind = Kinds::Guard, .options = {"machine_pistol"}, .keys = {{"target", "first"}}, .origin = {0, 0, 30}},
             {.kind = pointKind,
              .keys = {{"label", "first"}, {"target", "second"}, {"wait", "1"}},
              .origin = {200, 0, 30}},
             {.kind = pointKind, .keys = {{"label", "second"}, {"path_target", "wall"}}, .origin = {200, 200, 30}},
             {.kind = Kinds::SwitchableWall,
              .options = {"comes_and_goes"},
              .keys = {{"label", "wall"}},
              .size = {8, 8, 8},
              .origin = {400, 400, 0}}});
        const Character& guard = *level.FindCharacter(Kinds::Guard);
        const Entity& wall = *level.Find(Kinds::SwitchableWall);
        // Waits up to 30 seconds. The wall becomes a brush when the guard fires it, so its
        // collision kind tells that he has reached the second point.
        for (int i = 0; i < 60 && wall.collisionKind != CollisionKind::Brush; ++i)
            level.RunSeconds(0.5f);
        EXPECT_EQ(wall.collisionKind, CollisionKind::Brush);
        EXPECT_LT(Distance(guard.position, {200, 200, 25}), 60);
        level.RunSeconds(2);
        // The second point names no target to follow, so the route ends there.
        EXPECT_FALSE(guard.walk.target);
    }
}

} // namespace
