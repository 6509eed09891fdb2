#include "render/lights/DynamicLightLayer.h"

#include <gtest/gtest.h>

TEST(DynamicLightLayer, PointLightsShrinkOverTheirLife) {
    constexpr float step = 1.0f / 60;
    DynamicLightLayer lights;
    lights.AddPointLight({1, 2, 3}, {1, 1, 1}, 200, 0.2f);
    lights.Update(step);
    ASSERT_EQ(lights.PointLights().size(), 1u);
    EXPECT_NEAR(lights.PointLights().front().radius, 183.3f, 0.1f);
    for (int i = 0; i < 12; ++i)
        lights.Update(step);
    EXPECT_TRUE(lights.PointLights().empty());
}

TEST(DynamicLightLayer, DropsLightsThatHaveNoRoom) {
    DynamicLightLayer lights;
    for (int i = 0; i < 300; ++i)
        lights.AddEntityLightFromEffect({}, {}, {1, 1, 1}, 20);
    EXPECT_EQ(lights.EntityLights().size(), 256u);
    lights.BeginTick();
    EXPECT_TRUE(lights.EntityLights().empty());
}
