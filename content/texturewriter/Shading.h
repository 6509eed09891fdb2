#pragma once

#include "foundation/Vector.h"

#include <cmath>
#include <numbers>

inline constexpr float FullTurn = 2 * std::numbers::pi_v<float>;

// 0 before the first value, 1 after the second, and soft between them.
inline float Smooth(float from, float to, float x) {
    const float t = Clamp01((x - from) / (to - from));
    return t * t * (3 - 2 * t);
}

inline Colour Scale(Colour c, float factor) {
    return {c.r * factor, c.g * factor, c.b * factor, c.a};
}

// How much a soft oval covers a point that lies so far from its middle.
inline float Oval(float x, float y, float width, float height, float softness) {
    return 1 - Smooth(1 - softness, 1, std::hypot(x / width, y / height));
}
