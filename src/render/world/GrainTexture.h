#pragma once

#include <memory>

namespace engine {
class Texture2D;
}

// Pits and bumps in a low light from above, which lie over every surface: before the eye, its own picture has too few
// points. Grey is no change.
std::shared_ptr<engine::Texture2D> BuildGrainTexture();
