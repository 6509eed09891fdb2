#pragma once

#include "mapcompiler/FaceBuilder.h"

// Where a corner of one face lies on the edge of another, that one gets a corner too. Without it rounding leaves
// pinholes between the two when they are drawn.
void ShareCorners(std::vector<BuiltFace>& faces);
