/*
 * Checks that the two blink waves follow the engine time and that warning colours take their alpha
 * from them, then how a colour becomes a text tag.
 */
#include "hud/UiStyle.h"

#include "engine/Time.h"
#include "hud/Blink.h"

#include <gtest/gtest.h>

TEST(Blink, FollowsTheGameTime) {
    engine::Time::Reset();
    // Static, so that a repeated run in the same process keeps the value from before the first
    // Update.
    static const float beforeTheFirstFrame = Blink::Slow();
    EXPECT_EQ(beforeTheFirstFrame, 1);
    Blink::Update();
    for (int frame = 1; frame <= 12; ++frame) {
        engine::Time::Advance(1.0 / 60);
        Blink::Update();
        if (frame == 3) {
            EXPECT_NEAR(Blink::Slow(), 0.3f, 1e-4f);
            EXPECT_NEAR(Blink::Fast(), 0.6f, 1e-4f);
            // Above its limit of 39 a value stands still at full alpha. At the limit it blinks
            // slowly, and at 19 fast.
            EXPECT_EQ(UiStyle::WarningColour(40, 39).a, 1);
            EXPECT_NEAR(UiStyle::WarningColour(39, 39).a, 0.3f, 1e-4f);
            EXPECT_NEAR(UiStyle::WarningColour(19, 39).a, 0.6f, 1e-4f);
        }
    }
    EXPECT_NEAR(Blink::Slow(), 0.8f, 1e-4f);
    EXPECT_NEAR(Blink::Fast(), 0.4f, 1e-4f);
}

TEST(UiStyle, ColourTags) {
    EXPECT_EQ(UiStyle::ColourTag({1, 0.5f, 0, 1}), "<color=#FF8000>");
    EXPECT_EQ(UiStyle::ColourTag({66, 30, 16, 1}), "<color=#FFFFFF>") << "what glows";
}
