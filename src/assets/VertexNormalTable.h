#pragma once

#include "foundation/Vector.h"

#include <vector>

// The 162 directions that model files choose their normals from by number, spread evenly over a sphere.
const std::vector<Vector3>& VertexNormals();
