/*
 * Judges from a runner's place and the time whether he gets anywhere. GetsOn watches for standing
 * still and for a leg that takes too long; Wavers ends a leg after 80 units. During an unbroken
 * run only Wavers renews the leg, so GetsOn's 3 second limit counts on both being called.
 */
#include "entities/RunProgress.h"

#include <utility>

bool RunProgress::GetsOn(Vector3 place, bool turns, float now) {
    constexpr float patience = 0.6f, turnPatience = 1.2f, legPatience = 3;
    constexpr float leastWay = 24;
    constexpr float betweenSteps = 0.15f;
    const float sinceStep = now - std::exchange(stepTime, now);
    // A gap above 0.15 s, or a clock that went back, starts a new run with fresh marks.
    const bool hasJustBegun = sinceStep < 0 || sinceStep > betweenSteps;
    if (!hasJustBegun && Distance(place, lastPlace) < leastWay)
        return now - lastTime <= (turns ? turnPatience : patience);
    lastPlace = place;
    lastTime = now;
    // Running 30 units up and down can pass the 24 unit test but ends no leg, so this turns false
    // after 3 s.
    if (!hasJustBegun) return now - legTime <= legPatience;
    BeginLeg(place, now);
    legDirection = {};
    return true;
}

bool RunProgress::Wavers(Vector3 place, float now) {
    constexpr float legLength = 80;
    constexpr float justBefore = 4;
    constexpr float opposite = -0.7f;
    const Vector3 leg = place - legStart;
    if (Length(leg) < legLength) return false;
    BeginLeg(place, now);
    const Vector3 before = std::exchange(legDirection, Normalized(leg));
    // After a fresh start the direction before is zero, so the dot product is 0 and the first leg
    // is no turn.
    if (Dot(before, legDirection) > opposite) return false;
    // Compares with the turn before while storing this one: turns at 10 s and 13 s make the second
    // true, at 10 s and 15 s not.
    return now - std::exchange(turnBackTime, now) < justBefore;
}

void RunProgress::BeginLeg(Vector3 place, float now) {
    legStart = place;
    legTime = now;
}
