#pragma once

#include "world/navigation/NavNodeSet.h"

// Lays navigation nodes over everything in the current level that can be walked to from the given places, so that from
// anywhere there a node lies in a straight line close by, and finds the ways between them: on foot, ducked through what
// is too low to stand in, by lifts, and by leaps where that saves a long walk. Whoever and whatever moves is taken out
// of the level for that.
std::vector<NavNode> BuildNavGraph(const std::vector<Vector3>& starts);
