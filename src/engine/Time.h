#pragma once

namespace engine {

// The clocks of a run. Scaled time follows the time scale, unscaled time is what really passed; a frame counts for a
// third of a second at most, however long it took.
class Time {
public:
    static constexpr float LongestFrame = 1.0f / 3.0f;

    // Begins the next frame, `seconds` after the last one.
    static void Advance(double seconds);
    // Back to the start of a run with the scale at 1.
    static void Reset();

    static float Now() { return static_cast<float>(now); }
    static float DeltaTime() { return deltaTime; }
    static float UnscaledNow() { return static_cast<float>(unscaledNow); }
    static float UnscaledDeltaTime() { return unscaledDeltaTime; }
    // For waits: a float has only milliseconds left after some hours.
    static double PreciseNow() { return now; }
    static int FrameCount() { return frameCount; }
    static float TimeScale() { return timeScale; }
    static void SetTimeScale(float scale) { timeScale = scale; }

private:
    static inline double now = 0, unscaledNow = 0;
    static inline float deltaTime = 0, unscaledDeltaTime = 0, timeScale = 1;
    static inline int frameCount = 0;
};

} // namespace engine
