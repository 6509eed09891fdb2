#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <span>

// What an animated character does on one frame: 0 decides nothing, and nothing happens.
struct AnimationFrame {
    int32_t decision = 0;
    float distance = 0;
    int32_t action = 0;
};

// A range of model frames with what happens on each. A move whose last frame lies below its first plays backwards;
// frames[i] always belongs to the lower of the two bounds plus i.
struct AnimationMove {
    int32_t firstFrame = 0;
    int32_t lastFrame = 0;
    int32_t endAction = 0;
    std::span<const AnimationFrame> frames;

    int32_t LowestFrame() const { return std::min(firstFrame, lastFrame); }
    bool Contains(int32_t frame) const { return frame >= LowestFrame() && frame <= std::max(firstFrame, lastFrame); }
    // Its lowest one while the model still shows a frame of another move.
    const AnimationFrame& At(int32_t frame) const {
        static constexpr AnimationFrame none;
        const auto index = static_cast<size_t>(Contains(frame) ? frame - LowestFrame() : 0);
        return index < frames.size() ? frames[index] : none;
    }
};
