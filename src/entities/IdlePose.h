#pragma once

#include <cstdint>

// How people stand who have nothing to do. The last frames of their models show it, behind those of all moves:
// content/sources/models/figures.txt draws them in this order.
namespace IdlePose {
enum Index : int32_t {
    HandsOnHips,
    ArmsFolded,
    HandsInBelt,
    HandAtChin,
    HandsBehind,
    HandsInSleeves,
    HandsAtFire,
    // With something in the right hand
    HandOnHip,
    HandInBelt,
    // With a long gun
    GunAcross,
    GunShouldered,
    GunLowered,
    // Before somebody unwelcome
    HandRaised,
    FistsUp,
    GunLevelled,
    Count
};

// What each of them has a frame for.
enum Frame : int32_t { Still, Swayed, LooksLeft, LooksRight, Blinks, FrameCount };
inline constexpr int32_t FramesOfAll = int32_t{Count} * int32_t{FrameCount};
} // namespace IdlePose
