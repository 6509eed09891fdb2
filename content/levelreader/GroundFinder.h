#pragma once

#include "mapcompiler/MapSource.h"

// Gives all entities that count their height from the floor their place above it: the first floor at or above the
// height they have now, or else the next one below.
void LetDownToGround(MapSource& source);
