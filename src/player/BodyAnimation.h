#pragma once

#include <cstdint>

// What PlayerAnimation::priority says of the running animation.
namespace BodyAnimation {
inline constexpr int32_t Attack = 0;
inline constexpr int32_t Ordinary = 1;
inline constexpr int32_t Airborne = 3;
inline constexpr int32_t Death = 6;
} // namespace BodyAnimation

// Frames of the player's body, played backwards when the last lies below the first.
struct BodyFrames {
    int32_t first = 0;
    int32_t last = 0;

    BodyFrames Reversed() const { return {last, first}; }
    bool IsReversed() const { return last < first; }
};
