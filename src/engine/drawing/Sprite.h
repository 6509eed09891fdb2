#pragma once

#include "foundation/Vector.h"

#include <memory>

namespace engine {

class Texture2D;

// A part of a picture as the UI draws it.
struct Sprite {
    std::shared_ptr<Texture2D> texture;
    Vector2 position{}, size{}; // in texels of the picture, from its first row
    Vector2 pivot{0.5f, 0.5f};
};

} // namespace engine
