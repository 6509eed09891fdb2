#pragma once

#include "foundation/Vector.h"

// The box of the player and of people, about the point that counts as their place.
inline constexpr Vector3 BodyMins{-16, -16, -24}, BodyMaxs{16, 16, 48};
inline constexpr float CrouchedHeight = 24; // top of the box
inline constexpr float HidingHeight = 4;    // the same of who looks for a place to hide
inline constexpr float PlayerStep = 18;     // what he climbs without a jump
