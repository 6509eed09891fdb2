/*
 * Steps the engine time by frames of a sixtieth and checks the two blink waves and the colours
 * that take their alpha from them. The waves move only when Update runs after the time has
 * advanced.
 */
#include "hud/UiBlinkClock.h"

#include "engine/Time.h"

#include <gtest/gtest.h>

TEST(UiBlinkClock, WavesFollowTheGameTime) {
    engine::Time::Reset();
    EXPECT_EQ(UiBlinkClock::SlowBlink(), 1);
    UiBlinkClock::Update();
    for (int frame = 1; frame <= 12; ++frame) {
        engine::Time::Advance(1.0 / 60);
        UiBlinkClock::Update();
        // Three frames are 0.05 seconds. The fast wave has risen twice as far as the slow one; 39
        // blinks slowly, 19 fast, and 40 has no colour.
        if (frame == 3) {
            EXPECT_NEAR(UiBlinkClock::SlowBlink(), 0.3f, 1e-4f);
            EXPECT_NEAR(UiBlinkClock::FastBlink(), 0.6f, 1e-4f);
            EXPECT_EQ(UiBlinkClock::ColourForValue(39)->a, UiBlinkClock::SlowBlink());
            EXPECT_EQ(UiBlinkClock::ColourForValue(19)->a, UiBlinkClock::FastBlink());
            EXPECT_FALSE(UiBlinkClock::ColourForValue(40));
        }
    }
    EXPECT_NEAR(UiBlinkClock::SlowBlink(), 0.8f, 1e-4f);
    EXPECT_NEAR(UiBlinkClock::FastBlink(), 0.4f, 1e-4f);
}

TEST(UiBlinkClock, Colours) {
    // 0.5 * 255 = 127.5 is rounded up to 128, hex 80. Parts above 1 are held at FF.
    EXPECT_EQ(UiBlinkClock::ColourToHex({1, 0.5f, 0, 1}), "<color=#FF8000>");
    EXPECT_EQ(UiBlinkClock::ColourToHex({66, 30, 16, 1}), "<color=#FFFFFF>") << "what glows";
}
