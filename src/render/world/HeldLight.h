#pragma once

#include "entities/NearLights.h"

#include <array>

// What lights the weapon in the player's hand. Lamps, and the light of the floor, come and go within a moment: else it
// would flicker as he walks.
class HeldLight {
public:
    // At level time `now`, where these lamps and this light of the floor reach him.
    void Follow(const NearLights& near, const Vector4& floorBelow, float now);
    const NearLights& Lamps() const { return lamps; }
    const Vector4& Floor() const { return floor; }

private:
    NearLights lamps;
    std::array<float, 4> shares{}; // of each lamp's light
    Vector4 floor;
    float last = -1; // level time
};
