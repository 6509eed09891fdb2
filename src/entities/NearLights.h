#pragma once

#include "foundation/Vector.h"

#include <array>
#include <cstdint>
#include <memory>

struct LevelLamp;

// The lamps of the map that shine on an entity, as the lighting last found them, laid out as the shaders want them.
struct NearLights {
    int32_t count = 0;
    std::array<float, 4> styles{};
    std::array<float, 4> radii{};
    std::array<Vector4, 4> positions{};
    std::array<Vector4, 4> colours{};
    std::array<std::shared_ptr<LevelLamp>, 4> lamps{};
};
