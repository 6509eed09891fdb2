/*
 * Picks the size of the next frame from the screen size and a share that follows frame times.
 * Choose updates the share first and then applies it to both lengths, so it must run once per
 * frame for the counters to count frames.
 */
#include "render/targets/FrameSize.h"

#include "engine/drawing/Graphics.h"
#include "engine/Screen.h"
#include "engine/Time.h"

#include <algorithm>

void FrameSize::ChooseShare() {
    // Above 0.04 s is slow, below 0.02 s quick; anything between resets both counters.
    constexpr float slowFrame = 1.0f / 25, quickFrame = slowFrame / 2, smallest = 0.5f;
    constexpr float change = 0.75f;                  // of both lengths: a quick frame doesn't become a slow one by it
    constexpr int patience = 20, longPatience = 250; // frames
    const float seconds = engine::Time::UnscaledDeltaTime();
    slowFrames = seconds > slowFrame ? slowFrames + 1 : 0;
    quickFrames = seconds < quickFrame ? quickFrames + 1 : 0;
    if (!engine::Graphics::Device()->IsSoftware()) return;
    if (slowFrames == patience) share = std::max(share * change, smallest);
    if (quickFrames == longPatience) share = std::min(share / change, 1.0f);
    slowFrames %= patience;
    quickFrames %= longPatience;
}

std::pair<int, int> FrameSize::Choose() {
    ChooseShare();
    const std::pair size{engine::Screen::Width(), engine::Screen::Height()};
    // The first call ends up here too, since screenSize starts at zero.
    if (std::exchange(screenSize, size) != size) share = 1;
    const auto shrink = [this](int length) { return static_cast<int>(static_cast<float>(length) * share); };
    return {shrink(size.first), shrink(size.second)};
}
