#pragma once

#include "foundation/Vector.h"

namespace engine {

// How a control of the UI is tinted in each of its states.
struct ColourBlock {
    Colour normal = Colour::White;
    Colour pressed = Colour::White;
    Colour selected = Colour::White;
    Colour disabled = Colour::White;
    float fadeDuration = 0.1f; // seconds from one tint to the next
};

} // namespace engine
