#pragma once

#include "foundation/Matrix4x4.h"

#include <vector>

struct ItemDef;

// How the weapon in the player's hand moves: it is raised, kicks with each shot, sways while it waits, is turned aside
// for loading and lowered. The frames are those in which the game's weapons fire and load.

// In which it fires; the fire at the muzzle is seen in the next one.
std::vector<int> WeaponShotFrames(const ItemDef& weapon);

// What moves by itself; all else goes with the whole weapon.
namespace WeaponPart {
inline constexpr int Slide = 1; // or the pump: a shot drives it back
inline constexpr int Magazine = 2;
inline constexpr int LeftHand = 3;
} // namespace WeaponPart

Matrix4x4 WeaponPose(const ItemDef& weapon, int part, int frame);
