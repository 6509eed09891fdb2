/*
 * Names the catalogue numbers of weapon sounds at compile time. Two of them come from
 * SoundEventNames through SoundNamed, so they follow that table when a row is renumbered; the
 * others are written out and don't.
 */
#pragma once

#include "assets/sounds/SoundEventNames.h"

#include <cstdint>

// What weapons and their hits sound like: entries of the sound catalogue, named as in content/sources/sounds.
namespace WeaponSound {
// SoundNamed("shot") gives 1288, which lies between the two pistols.
inline constexpr int32_t Pistol = 1287, LongBarrel = SoundNamed("shot"), QuietPistol = 1289;
inline constexpr int32_t Rapid = 1273;
inline constexpr int32_t Aimed = 1269;
inline constexpr int32_t Shotgun = 1299, Pump = 1301;
inline constexpr int32_t GrenadeLauncher = 1266, GrenadeBounce = 1267;
inline constexpr int32_t Rocket = 1296;
// Variants of one sound; the length follows from the list.
inline constexpr int32_t Flames[] = {1261, 1262, 1263};
inline constexpr int32_t FlamesEnd = 1264, PilotFlame = 1265;
inline constexpr int32_t Swing = 1282;

inline constexpr int32_t Empty = 1283, Slide = 1284, Magazine = 1285;
inline constexpr int32_t Raise = 1286, RaiseSpare = 1290;
inline constexpr int32_t ReloadRapid = 1272, ReloadAimed = 1270, ReloadGrenades = 1268, ReloadRockets = 1295;
inline constexpr int32_t LoadShell = 1300;

inline constexpr int32_t HitSoft = 1274, HitHead = SoundNamed("blow"), ArmourHit = 1255;
inline constexpr int32_t HitStone = 1276, HitSoil = 1277, HitWood = 1281, HitMetal = 1280, HitGlass = 1279;
// Two separate runs, 1256 to 1258 and 1292 to 1294, so pick by index and don't add to the first
// number.
inline constexpr int32_t Ricochets[] = {1256, 1257, 1258, 1292, 1293, 1294};
} // namespace WeaponSound
