#pragma once

#include "foundation/Vector.h"

// Rotations of the engine's objects, whose y axis points up.

Quaternion operator*(Quaternion first, Quaternion second);
constexpr Quaternion Inverse(Quaternion rotation) {
    return {-rotation.x, -rotation.y, -rotation.z, rotation.w};
}
Vector3 Rotate(Quaternion rotation, Vector3 v);

// Angles in degrees: turns about z, then x, then y.
Quaternion EulerRotation(Vector3 angles);
// The angles, each from 0 to below 360, that give this rotation.
Vector3 EulerAngles(Quaternion rotation);
