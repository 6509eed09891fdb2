/*
 * Checks where invisible guides are added beside things that jut out of a wall. Each case builds a
 * room with one box at its northern wall, counts the brushes that AddCornerGuides appends and
 * looks at where they lie.
 */
#include "mapcompiler/CornerGuides.h"

#include <algorithm>
#include <gtest/gtest.h>

// A room whose northern wall lies at y 200, with something that juts out of it.
TEST(CornerGuides, LeadPastWhatJutsOutALittle) {
    const struct {
        const char* what;
        float depth, height;
        size_t guides;
    } cases[] = {{"a pillar", 8, 200, 2}, {"a ledge to step over", 8, 16, 0}, {"a buttress", 40, 200, 0}};
    for (const auto& [what, depth, height, count] : cases) {
        MapSource source;
        source.AddRoom({-200, -200, 0}, {200, 200, 200}, "wall");
        source.AddBox({-20, 200 - depth, 0}, {20, 200, height}, "wall");
        const size_t before = source.World().brushes.size();
        AddCornerGuides(source);
        ASSERT_EQ(source.World().brushes.size() - before, count) << what;
        for (size_t i = before; i < source.World().brushes.size(); ++i) {
            const SourceBrush& guide = source.World().brushes[i];
            EXPECT_EQ(guide.contents, ContentFlag::PlayerClip);
            // A brush is the space behind all of its planes, so a point with no positive distance
            // is inside or on its surface.
            const auto isInside = [&](Vector3 point) {
                return std::ranges::all_of(guide.sides,
                                           [&](const SourceSide& side) { return side.plane.DistanceTo(point) <= 0; });
            };
            // The pillar reaches from x -20 to 20 and from y 192 to 200. The first points lie 3
            // beside it and 2 before the wall; the others, at y 191, are already 1 in front of it.
            EXPECT_TRUE(isInside({-23, 198, 50}) || isInside({23, 198, 50})) << "in the pillar's corner";
            EXPECT_FALSE(isInside({-23, 191, 50}) || isInside({23, 191, 50})) << "not before it";
        }
    }
}
