#pragma once

#include "foundation/Vector.h"

namespace engine {

// How a control of the UI is tinted in each of its states.
struct ColorBlock {
    Color normal = Color::White;
    Color pressed = Color::White;
    Color selected = Color::White;
    Color disabled = Color::White;
    float fadeDuration = 0.1f; // seconds from one tint to the next
};

} // namespace engine
