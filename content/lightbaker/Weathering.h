#pragma once

#include "foundation/Vector.h"

// How high dirt splashes up a wall.
inline constexpr float HighestSplash = 44;

// How much light a place throws back where years have faded and stained it, for each colour: about 1. Pictures repeat
// every few steps; this doesn't. `grain` is the smallest size that will be seen, `toFloor` how high above it a wall's
// place lies.
Vector3 WeatheredTone(Vector3 place, Vector3 normal, float grain, float toFloor);
