#pragma once

#include "foundation/Matrix4x4.h"

// How the weapon in the player's hand moves: it is raised, kicks with each shot, sways while it waits, is turned aside
// for loading and lowered. The frames are those in which the game's weapons fire and load.

int WeaponFrameCount(int weapon);
// In which the fire at the muzzle is seen.
int WeaponShotFrame(int weapon);
// Part 0 is the weapon, part 1 what a shot drives back, part 2 what is taken out for loading.
Matrix4x4 WeaponPose(int weapon, int part, int frame);
