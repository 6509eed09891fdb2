#pragma once

#include "foundation/Vector.h"

// Players and people who stand, about the point that counts as their place.
inline constexpr Vector3 BodyMins{-16, -16, -24}, BodyMaxs{16, 16, 48};
inline constexpr float StairHeight = 18; // what they step up without a jump
