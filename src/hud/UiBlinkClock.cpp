/*
 * Turns the game clock into two triangle waves, one twice as fast as the other, and makes warning
 * colours and colour tags for texts.
 */
#include "hud/UiBlinkClock.h"

#include "engine/Time.h"

#include <cmath>
#include <fmt/format.h>

UiBlinkClock::Wave UiBlinkClock::slow{.rampsPerSecond = 6};
UiBlinkClock::Wave UiBlinkClock::fast{.rampsPerSecond = 12};

void UiBlinkClock::Update() {
    slow.Update(engine::Time::Now());
    fast.Update(engine::Time::Now());
}

// A phase smaller than the last one means that a ramp has ended.
void UiBlinkClock::Wave::Update(float time) {
    float before = phase;
    phase = std::fmod(time, 1 / rampsPerSecond);
    // Slow ramps last 1/6 second: at 0.15 the level is 0.9, and at 0.18 the phase has wrapped to
    // 0.013, so it falls from 1 and stands at 0.92.
    if (phase < before) falling = !falling;
    level = falling ? 1 - phase * rampsPerSecond : phase * rampsPerSecond;
}

std::optional<Color> UiBlinkClock::ColourForValue(int value) {
    if (value >= 40) return {};
    return WithAlpha(Color::Red, value < 20 ? FastBlink() : SlowBlink());
}

std::string UiBlinkClock::ColourToHex(Color colour) {
    auto byte = [](float channel) { return static_cast<int>(std::lround(Mathf::Clamp01(channel) * 255)); };
    return fmt::format("<color=#{:02X}{:02X}{:02X}>", byte(colour.r), byte(colour.g), byte(colour.b));
}
