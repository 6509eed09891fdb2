/*
 * Compares the visible set with rays traced through the same level. The set may hold too much but
 * must not lack a box that a ray reaches, and it has to leave out enough to be of use. A second
 * test keeps two sets side by side to show that each answers for its own eye.
 */
#include "render/world/VisibleSet.h"

#include "assets/map/MapFormat.h"
#include "support/BoxLevel.h"
#include "world/collision/CollisionWorld.h"

#include <cmath>
#include <gtest/gtest.h>

// Two rooms with a doorway between them, and beside that a fence that one sees through.
static MapSource TwoRooms() {
    // Along y the dividing wall is solid from -256 to -32, open to 32, solid to 128, and fence to
    // 256.
    constexpr float doorway = 32, fence = 128, end = 256, height = 128;
    MapSource source;
    source.AddRoom({-end, -end, 0}, {end, end, height}, "wall");
    const auto add = [&](float from, float to, const SideLook& look) {
        source.World().brushes.push_back(SourceBrush::Box({-8, from, 0}, {8, to, height}, look));
    };
    add(-end, -doorway, {.texture = "wall"});
    add(doorway, fence, {.texture = "wall"});
    add(fence, end, {.texture = "fence", .flags = SurfaceFlag::Cutout});
    return source;
}

// Tries 9 by 9 points on the box's face at mins.x, the one turned to an eye in the west. A ray
// that ends at the fence counts as seeing. Rays can miss a narrow gap, so false doesn't prove that
// the box is hidden.
static bool IsSeen(Vector3 eye, Vector3 mins, Vector3 maxs) {
    constexpr int steps = 8;
    for (int i = 0; i <= steps; ++i)
        for (int j = 0; j <= steps; ++j) {
            const float across = static_cast<float>(i) / steps, up = static_cast<float>(j) / steps;
            const Vector3 place{mins.x, std::lerp(mins.y, maxs.y, across), std::lerp(mins.z, maxs.z, up)};
            const TraceResult way = Collision().TraceThroughWorld(eye, {}, {}, place, ContentMask::Opaque);
            if (way.fraction == 1 || way.surface->flags & SurfaceFlag::Cutout) return true;
        }
    return false;
}

TEST(VisibleSet, HasWhoeverShowsAHairInADoorwayAndNobodyBehindAWall) {
    BoxLevel level(TwoRooms());
    VisibleSet visible;
    int hidden = 0;
    for (float from = -200; from <= 200; from += 40) {
        const Vector3 eye{-150, from, 60};
        visible.LookFrom(level.map, eye);
        for (float y = -230; y <= 230; y += 2) {
            const Vector3 mins{80, y - 16, 1}, maxs{112, y + 16, 57};
            const bool isContained = visible.ContainsBox(mins, maxs);
            hidden += !isContained;
            ASSERT_TRUE(isContained || !IsSeen(eye, mins, maxs)) << "from " << from << " at " << y;
        }
    }
    // A set that contained everything would pass the loop above; this count, out of 11 eyes times
    // 231 boxes, rules that out.
    EXPECT_GT(hidden, 300);
}

TEST(VisibleSet, IsOfItsOwnPlaceWhoeverElseLooks) {
    BoxLevel level(TwoRooms());
    constexpr Vector3 west{-150, -200, 60}, east{150, -200, 60}, mins{80, -216, 1}, maxs{112, -184, 57};
    VisibleSet ofView, ofLight;
    ofView.LookFrom(level.map, west);
    // Both look before either is asked, so a result shared between them would show: the wall hides
    // the box from the west, while the east eye is in its room.
    ofLight.LookFrom(level.map, east);
    EXPECT_FALSE(ofView.ContainsBox(mins, maxs));
    EXPECT_TRUE(ofLight.ContainsBox(mins, maxs));
}
