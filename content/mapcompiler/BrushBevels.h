#pragma once

#include "mapcompiler/ConvexSolid.h"

// Planes that touch the brush without cutting it: those along the axes and those through each sloped edge. A trace
// pushes the sides of a brush outward by the size of the moving box; without these it would stop in the air beyond
// sharp edges. Outward planes that the brush doesn't have yet.
std::vector<int> FindBevels(PlaneTable& planes, const ConvexSolid& brush);
