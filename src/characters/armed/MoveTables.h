#pragma once

#include "characters/base/MoveTable.h"

// The moves of the armed characters, by kind.
extern const MoveTable Kind18Moves, Kind21Moves, Kind22Moves, Kind23Moves, Kind24Moves, Kind25Moves;
