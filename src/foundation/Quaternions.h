#pragma once

#include "foundation/Vector.h"

// Rotations, which serve in any axes.

Quaternion operator*(Quaternion first, Quaternion second);
constexpr Quaternion Inverse(Quaternion rotation) {
    return {-rotation.x, -rotation.y, -rotation.z, rotation.w};
}
Vector3 Rotate(Quaternion rotation, Vector3 v);

// Angles in degrees: turns about z, then x, then y.
Quaternion EulerRotation(Vector3 angles);
