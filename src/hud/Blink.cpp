#include "hud/Blink.h"

#include "engine/Time.h"

#include <cmath>

Blink::Wave Blink::slow{.rampsPerSecond = 6};
Blink::Wave Blink::fast{.rampsPerSecond = 12};

void Blink::Update() {
    slow.Update(engine::Time::Now());
    fast.Update(engine::Time::Now());
}

// A phase smaller than the last one means that a ramp has ended.
void Blink::Wave::Update(float time) {
    float before = phase;
    phase = std::fmod(time, 1 / rampsPerSecond);
    if (phase < before) falling = !falling;
    level = falling ? 1 - phase * rampsPerSecond : phase * rampsPerSecond;
}
