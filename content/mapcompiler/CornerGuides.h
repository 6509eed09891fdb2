#pragma once

#include "mapcompiler/MapSource.h"

// Puts unseen wedges beside whatever juts out of a wall by a hand's breadth, such as pillars and door frames: a player
// who walks along the wall slides past it and isn't stopped.
void AddCornerGuides(MapSource& source);
