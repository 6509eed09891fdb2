#pragma once

#include "characters/base/MoveTable.h"

// The moves of the armed characters, by kind.
extern const MoveTable ThugMoves, GuardMoves, BruiserMoves, SoldierMoves, ScoutMoves, TrooperMoves;
