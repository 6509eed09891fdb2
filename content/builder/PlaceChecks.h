#pragma once

#include "foundation/Vector.h"

#include <vector>

struct MapData;
struct MapSource;

// Where ways begin: players arrive first, then come the people. Throws, with all of them named, when entities are stuck
// in a wall.
std::vector<Vector3> CheckPlaces(const MapSource& source, MapData& map);

// The game takes away what it can't put down: throws, with all such places named. The level has to be put up.
void CheckFinds(const MapSource& source);
