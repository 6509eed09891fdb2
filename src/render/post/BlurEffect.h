#pragma once

#include <cstdint>

// Blurs the frozen picture behind menus.
class BlurEffect {
public:
    // Passes 0 to 10, one after another.
    void BlurOnUpdate(int32_t step);
    void PresentPausedFrame();
};
