#pragma once

#include "support/BoxLevel.h"

#include <random>
#include <vector>

// The first level of the game, from its source. Tests and measurements run in the project's folder.
MapSource FirstLevel();

// Crates and balls in the air, at random places where there is room for them.
std::vector<Entity*> DropBodies(BoxLevel& level, int count, std::mt19937& random);
