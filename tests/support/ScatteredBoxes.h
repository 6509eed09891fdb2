#pragma once

#include "mapcompiler/MapSource.h"

#include <random>

// A hall from (-1200, -1200, -300) to (1200, 1200, 300) with up to 2400 boxes and wedges in it, some of them water.
MapSource ScatteredBoxes(int count, std::mt19937& random);
