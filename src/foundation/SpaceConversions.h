#pragma once

#include "foundation/Vector.h"

// The game counts z upwards; drawing and sound work with y up and one unit for every ten of the game's.

inline constexpr float EngineUnitsPerGameUnit = 0.1f;

// With scaleDown for places in the engine's world, without it where only the axes are exchanged.
constexpr Vector3 GameToEngineSpace(Vector3 v, bool scaleDown) {
    float scale = scaleDown ? EngineUnitsPerGameUnit : 1;
    return {v.x * scale, v.z * scale, v.y * scale};
}
