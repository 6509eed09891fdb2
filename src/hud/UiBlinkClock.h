#pragma once

#include "foundation/Vector.h"

#include <optional>
#include <string>

// The beat in which warnings blink, and their colours.
class UiBlinkClock {
public:
    // Triangle waves from 0 to 1 and back that serve as alpha. They stand still while the game is paused.
    static float SlowBlink() { return slow.level; }
    static float FastBlink() { return fast.level; }
    // Once a frame.
    static void Update();

    // How a number warns: blinking red below 40, faster below 20; none when it is high enough.
    static std::optional<Color> ColourForValue(int value);

    static Color WithAlpha(Color colour, float alpha) { return {colour.r, colour.g, colour.b, alpha}; }
    // The tag that begins a span of this colour in a text.
    static std::string ColourToHex(Color colour);

private:
    struct Wave {
        float rampsPerSecond;
        float level = 1;
        float phase = 0; // seconds into the ramp
        bool falling = false;

        void Update(float time);
    };
    static Wave slow, fast;
};
