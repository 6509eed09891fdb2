#pragma once

#include <array>
#include <cstdint>

struct HeldWeapon;

// Moves a weapon on by one frame.
void RunFrames(HeldWeapon& held);
// The same, and loads its magazine if it has one.
void LoadAndRunFrames(HeldWeapon& held);

// How a weapon loads its magazine.
struct ReloadFrames {
    int32_t first = 0;
    int32_t last = 0;     // 0: the last one for firing
    int32_t idleFrom = 0; // when it may begin, until the last idle frame; 0: from the first one
    int32_t sound = 0;    // 0: the frames make the sounds
};

// A weapon in the player's hand. Its frames stand in four ranges that follow each other: raising it, firing and
// loading, idling, lowering it.
struct WeaponDef {
    int32_t activateLast = 0, fireLast = 0, idleLast = 0, deactivateLast = 0;
    int32_t thrownAwayFirst = 0; // the end of lowering without it in the hand, for a weapon that wears out; 0: none
    std::array<int32_t, 2> pauseFrames{}; // idle frames that mostly hold; 0: none
    std::array<int32_t, 8> fireFrames{};  // on which it fires; 0: none
    ReloadFrames reload = {};

    void (*fire)(HeldWeapon& held) = nullptr;           // moves the frame on too
    void (*think)(HeldWeapon& held) = LoadAndRunFrames; // ten times a second

    int32_t partCount = 0;    // models that it is put together from
    int32_t upgradeItem = 0;  // with it the weapon shows another main model
    int32_t humSound = 0;     // as long as it is in the hand
    float kick = 1;           // how hard a shot throws it back
    float painChance = 0.1f;  // that whoever is hit by it feels it
    bool isHandgun = false;   // held in one hand, and takes what improves pistols
    bool isAutomatic = false; // fires as long as the trigger is held
    bool isFeared = false;    // by whoever stands close

    constexpr int32_t FirstFire() const { return activateLast + 1; }
    constexpr int32_t FirstIdle() const { return fireLast + 1; }
};
