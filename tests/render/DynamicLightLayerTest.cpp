/*
 * Steps a light layer by hand to check that fading lights shrink and go out, and that moving
 * lights are capped and then cleared.
 */
#include "render/lights/DynamicLightLayer.h"

#include <gtest/gtest.h>

TEST(DynamicLightLayer, PointLightsShrinkOverTheirLife) {
    constexpr float step = 1.0f / 60;
    DynamicLightLayer lights;
    lights.AddFadingLight({1, 2, 3}, {1, 1, 1}, 200, 0.2f);
    lights.Update(step);
    ASSERT_EQ(lights.FadingLights().size(), 1u);
    // One step is a twelfth of the 0.2 s life: 200 * (1 - 1/12) = 183.3.
    EXPECT_NEAR(lights.FadingLights().front().radius, 183.3f, 0.1f);
    for (int i = 0; i < 12; ++i)
        lights.Update(step);
    EXPECT_TRUE(lights.FadingLights().empty());
}

TEST(DynamicLightLayer, DropsLightsThatHaveNoRoom) {
    DynamicLightLayer lights;
    for (int i = 0; i < 300; ++i)
        lights.AddMovingLight({}, {}, {1, 1, 1}, 20);
    EXPECT_EQ(lights.MovingLights().size(), 256u);
    lights.BeginStep();
    EXPECT_TRUE(lights.MovingLights().empty());
}
