#pragma once

#include "foundation/Vector.h"

#include <array>
#include <memory>

struct StaticLightRecord;

// The lights of the map that shine on an entity, as the lighting last sampled them.
struct EntityVisualExtras {
    std::array<float, 4> sampledLightStyles{};
    std::array<float, 4> sampledLightRadii{};
    std::array<Vector4, 4> sampledLightPositions{};
    std::array<Vector4, 4> sampledLightColours{};
    std::array<std::shared_ptr<StaticLightRecord>, 4> lights{};
};
