#pragma once

#include <cstdint>

// What taking an item sounds like: entries of the sound catalogue, named as in content/sources/sounds.
namespace ItemSound {
inline constexpr int32_t Weapon = 950;
inline constexpr int32_t Ammunition = 1526;
inline constexpr int32_t Money = 1527;
inline constexpr int32_t Great = 1528;
inline constexpr int32_t Found = 1529;
inline constexpr int32_t Healing = 1530;
inline constexpr int32_t Key = 1531;
} // namespace ItemSound
