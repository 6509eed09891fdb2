/*
 * Gives fixed catalogue numbers readable names at compile time, so that code which starts a sound
 * needs no lookup by text. They are plain integers: the compiler can't tell a wrong number from a
 * right one. They all lie below SoundEventCatalogue::Silence, in the range of the older entries.
 */
#pragma once

#include <cstdint>

// What things sound like: entries of the sound catalogue, named as in content/sources/sounds.
namespace ThingSound {
inline constexpr int32_t Alarm = 1329;
inline constexpr int32_t Break = 1336;
inline constexpr int32_t Breakdown = 1326;
inline constexpr int32_t Burn = 1318;
inline constexpr int32_t Burst = 1413;
inline constexpr int32_t Click = 1483;
inline constexpr int32_t CrateCrack = 1275;
inline constexpr int32_t ElectricSwitch = 1559;
inline constexpr int32_t Explosion = 1383;
inline constexpr int32_t HeavySwitch = 1564;
// WeaponSound::HitMetal has the same 1280, written out a second time, so a change here doesn't
// reach it.
inline constexpr int32_t HitMetal = 1280;
inline constexpr int32_t Lever = 1562;
inline constexpr int32_t Locked = 1376;
inline constexpr int32_t MachineHum = 1328;
inline constexpr int32_t MachineStart = 1415;
inline constexpr int32_t MachineStop = 1557;
inline constexpr int32_t OutOfWater = 825;
inline constexpr int32_t Scrape = 1335;
inline constexpr int32_t ScrapeOfBarrel = 1570;
inline constexpr int32_t Secret = 948;
inline constexpr int32_t Shaking = 1327;
inline constexpr int32_t SoftSwitch = 1561;
inline constexpr int32_t SmallExplosion = 1384;
inline constexpr int32_t Spark = 1548;
inline constexpr int32_t Splash = 824;
// The switches, Lever and Valve fill 1558 to 1564, each number once.
inline constexpr int32_t Switch = 1558;
inline constexpr int32_t Tick = 1465;
inline constexpr int32_t TornBody = 696;
inline constexpr int32_t Topple = 1571;
inline constexpr int32_t Turning = 1368;
inline constexpr int32_t Unlocked = 1377;
inline constexpr int32_t Valve = 1563;
inline constexpr int32_t Vanish = 1319;
inline constexpr int32_t WoodenSwitch = 1560;
} // namespace ThingSound
