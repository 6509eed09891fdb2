/*
 * Lets the lamps that light a held thing fade in and out instead of switching at once. Follow
 * first raises or lowers the shares of the lamps it has, which frees the places of those that
 * reach 0, and then gives free places to new ones.
 */
#include "render/world/HeldLight.h"

#include "world/lights/Lighting.h"

#include <algorithm>
#include <utility>

static size_t PlaceIn(const NearLights& lights, const std::shared_ptr<LevelLamp>& lamp) {
    return static_cast<size_t>(std::ranges::find(lights.lamps, lamp) - lights.lamps.begin());
}

void HeldLight::Follow(const NearLights& near, const Vector4& floorBelow, float now) {
    constexpr float fadeSeconds = 0.25f, longAgo = 0.5f;
    const float passed = now - std::exchange(last, now);
    // At 0.05 seconds a step is 0.2. If time ran backwards or half a second has passed, everything
    // changes at once.
    const float step = passed >= 0 && passed < longAgo ? passed / fadeSeconds : 1;
    const size_t most = lamps.lamps.size();
    for (size_t i = 0; i < most; ++i) {
        const bool shines = lamps.lamps[i] && PlaceIn(near, lamps.lamps[i]) < most;
        shares[i] = Clamp01(shares[i] + (shines ? step : -step));
        if (shares[i] == 0) lamps.lamps[i] = nullptr;
    }
    for (size_t i = 0; i < most; ++i) {
        const size_t free = PlaceIn(lamps, nullptr);
        // A new lamp that finds no free place waits until another has faded out.
        if (!near.lamps[i] || free == most || PlaceIn(lamps, near.lamps[i]) < most) continue;
        lamps.lamps[free] = near.lamps[i];
        lamps.radii[free] = near.radii[i];
        lamps.styles[free] = near.styles[i];
        lamps.positions[free] = near.positions[i];
        shares[free] = Clamp01(step);
    }
    // Free places can lie between used ones, so all are counted and the empty ones are black.
    lamps.count = static_cast<int32_t>(most);
    for (int channel = 0; channel < 3; ++channel) {
        for (size_t i = 0; i < most; ++i)
            lamps.colours[i][channel] = lamps.lamps[i] ? lamps.lamps[i]->colour[channel] * shares[i] : 0;
        floor[channel] = Lerp(floor[channel], floorBelow[channel], 2 * step);
    }
}
