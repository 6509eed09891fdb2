#pragma once

#include "foundation/Vector.h"

// The game counts z upwards, drawing and sound count y.
constexpr Vector3 ToEngineAxes(Vector3 v) {
    return {v.x, v.z, v.y};
}

// Sound has one unit for every ten of the game's, too.
inline Vector3 ToSoundPlace(Vector3 v) {
    constexpr float soundUnitsPerGameUnit = 0.1f;
    return ToEngineAxes(v) * soundUnitsPerGameUnit;
}
