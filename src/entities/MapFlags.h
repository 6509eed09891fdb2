#pragma once

#include <cstdint>

// What the maps of one chapter tell each other; each chapter has the first eight bits for itself.
namespace MapFlag {
inline constexpr int32_t All = 0xFF;
inline constexpr int32_t PeopleDied = 0x80; // who did the player no harm, and somebody saw it
// The harbour town
inline constexpr int32_t WardenCaged = 0x1;
inline constexpr int32_t RefusedAtLanding = 0x4;
inline constexpr int32_t SignetTaken = 0x8;
// The abbey
inline constexpr int32_t CryptSeen = 0x1;
inline constexpr int32_t BellFallen = 0x2;
inline constexpr int32_t RiddleRead = 0x4;
// The desert
inline constexpr int32_t CisternFlooded = 0x1;
// What the whole game remembers
inline constexpr int32_t HaleDied = 0x100;
} // namespace MapFlag
