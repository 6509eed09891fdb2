#pragma once

#include <cstdint>

class PlayerEntity;
struct ItemDef;

// What the scripted player knows of himself.

PlayerEntity& PlayersBody();
// Neither a journey nor a film nor the menu has taken him out of the world.
bool IsInPlay();
bool IsHardGame();
// In that gun, and in his pockets.
int32_t RoundsFor(const ItemDef& gun);
float PlayersArmour();
// Which the game puts into his hand when another gun has no more rounds: he'd blow himself up.
bool HoldsLauncher();
