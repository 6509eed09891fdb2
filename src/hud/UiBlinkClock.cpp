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

namespace {

constexpr Color DarkGrey{0.25f, 0.25f, 0.25f, 1};
constexpr Color Grey{0.6f, 0.6f, 0.6f, 1};
constexpr Color MiddleGrey = Lerp(Grey, DarkGrey, 0.5f);
constexpr Color Brown{66, 30, 16, 255}; // channels far above 1 glow
constexpr Color PaleBrown = Lerp(Brown, Color::White, 0.1f);
constexpr Color Amber{202, 120, 0, 255};
constexpr Color Orange = Lerp(Color::Yellow, Color::Red, 0.5f);
constexpr Color ClearWhite{1, 1, 1, 0};
constexpr Color ClearBlack{0, 0, 0, 0};

} // namespace

constexpr std::array<Color, 26> UiBlinkClock::palette = {{
    {0, 0, 0, 0.35f},
    ClearBlack,
    Brown,
    {66, 30, 16, 0.35f},
    DarkGrey,
    Grey,
    MiddleGrey,
    {0.5f, 0.5f, 0.5f, 0.35f},
    {0.49803922f, 0.7254902f, 0.4627451f, 1},
    {0.5176471f, 0.6745098f, 0.6039216f, 1},
    Orange,
    Amber,
    PaleBrown,
    {1, 1, 1, 0.35f},
    ClearWhite,
    {0.7f, 0.7f, 0.7f, 1},
    Color::Yellow,
    Orange,
    Lerp(Color::Yellow, PaleBrown, 0.1f),
    {0.2901961f, 0.05490196f, 0.9411765f, 1},
    {0.8f, 0.8f, 0.8f, 1},
    {0, 0, 0, 0.8f},
    Color::Yellow,
    Orange,
    {0.8f, 0, 0, 1},
    MiddleGrey,
}};
