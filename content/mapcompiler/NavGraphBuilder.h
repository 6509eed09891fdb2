#pragma once

#include "characters/navigation/NavNodeSet.h"

class MapData;

// Lays navigation nodes over everything that can be walked to from the given places, so that from anywhere there a node
// lies in a straight line close by, and finds the ways between them.
std::vector<NavNode> BuildNavGraph(MapData& map, const std::vector<Vector3>& starts);
