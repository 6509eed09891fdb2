/*
 * Works the opacity out from the clock at each call, with no update per frame.
 */
#include "engine/ui/Fade.h"

#include "engine/Time.h"
#include "foundation/Vector.h"

namespace engine {

static float Clock(bool isRealTime) {
    return isRealTime ? Time::UnscaledNow() : Time::Now();
}

void Fade::To(float alpha, float seconds, bool inRealTime) {
    // Must come first: Alpha() still needs the old target, clock and start.
    from = Alpha();
    target = alpha;
    duration = seconds;
    isRealTime = inRealTime;
    start = Clock(isRealTime);
}

float Fade::Alpha() const {
    const float elapsed = Clock(isRealTime) - start;
    return elapsed >= duration ? target : Lerp(from, target, elapsed / duration);
}

} // namespace engine
