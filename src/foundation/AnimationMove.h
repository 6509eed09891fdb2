#pragma once

#include <cstdint>
#include <span>

// What an animated character does on one frame: 0 runs no decision routine and fires no event.
struct AnimationFrame {
    int32_t aiRoutine = 0;
    float distance = 0;
    int32_t eventId = 0;
};

// A range of model frames with what happens on each. A move whose last frame lies below its first plays backwards;
// frames[i] always belongs to the lower of the two bounds plus i.
struct AnimationMove {
    int32_t firstFrame = 0;
    int32_t lastFrame = 0;
    int32_t endAction = 0;
    std::span<const AnimationFrame> frames;
};
