#include "engine/Time.h"

#include <algorithm>

namespace engine {

void Time::Advance(double seconds) {
    unscaledDeltaTime = static_cast<float>(std::clamp(seconds, 0.0, static_cast<double>(LongestFrame)));
    deltaTime = unscaledDeltaTime * timeScale;
    unscaledNow += unscaledDeltaTime;
    now += deltaTime;
    ++frameCount;
}

void Time::Reset() {
    now = unscaledNow = 0;
    deltaTime = unscaledDeltaTime = 0;
    timeScale = 1;
    frameCount = 0;
}

} // namespace engine
