#pragma once

#include "combat/weapons/WeaponSystem.h"

#include <array>
#include <cstdint>
#include <string_view>

// How a weapon loads its magazine. Only in its idle frames, which begin one early for the pistol.
struct ReloadRow {
    int32_t firstFrame = 0, lastFrame = 0;
    int32_t startFrame = 0;
    int32_t endFrame = 0; // of WeaponState::AlternateReload; else the last one for firing
    int32_t sound = 0;    // 0: the frames make the sounds
    WeaponState state = WeaponState::Reloading;
};

// The frames of a weapon in the player's hand, in four ranges that follow each other: raising it, firing, idling,
// lowering it.
struct WeaponRow {
    int32_t item = 0;
    int32_t activateLast = 0, fireLast = 0, idleLast = 0, deactivateLast = 0;
    int32_t thrownAwayFirst = 0; // the end of lowering without it in the hand, for a weapon that wears out; 0: none
    std::array<int32_t, 2> pauseFrames{}; // idle frames that mostly hold; 0: none
    std::array<int32_t, 8> fireFrames{};  // on which the fire step runs; 0: none
    int32_t partCount = 0;                // models that it is put together from
    int32_t upgradeItem = 0;              // with it the weapon shows another main model
    ReloadRow reload = {};

    constexpr int32_t FirstFire() const { return activateLast + 1; }
    constexpr int32_t FirstIdle() const { return fireLast + 1; }
};

const WeaponRow& WeaponRowOf(int32_t item);
