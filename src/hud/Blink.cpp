/*
 * Works out two triangle waves of different speed from the engine's time and keeps their levels
 * for reading.
 */
#include "hud/Blink.h"

#include "engine/Time.h"

#include <cmath>

Blink::Wave Blink::slow{.rampsPerSecond = 6};
Blink::Wave Blink::fast{.rampsPerSecond = 12};

void Blink::Update() {
    slow.Update(engine::Time::Now());
    fast.Update(engine::Time::Now());
}

void Blink::Wave::Update(float time) {
    // At 6 ramps a second, a time of 0.25 gives 1.5: halfway down, so the level is 0.5.
    const float ramps = std::fmod(time * rampsPerSecond, 2.0f); // one up, one down
    level = ramps < 1 ? ramps : 2 - ramps;
}
