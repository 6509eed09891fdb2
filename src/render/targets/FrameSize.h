#pragma once

#include <utility>

// How large a picture the world is drawn in. Without a graphics card, large ones take too long: while frames stay slow,
// it gets smaller and is enlarged, until they have been quick for some seconds.
class FrameSize {
public:
    // For the next frame: width and height.
    std::pair<int, int> Choose();

private:
    void ChooseShare();

    std::pair<int, int> screenSize;
    float share = 1;                     // of its lengths
    int slowFrames = 0, quickFrames = 0; // one after another
};
