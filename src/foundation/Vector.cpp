/*
 * Angles in degrees and projection for Vector3.
 */
#include "foundation/Vector.h"

#include <algorithm>

float AngleBetween(Vector3 a, Vector3 b) {
    float product = static_cast<float>(std::sqrt(static_cast<double>(SqrLength(a) * SqrLength(b))));
    if (product < 1e-15f) return 0;
    // Rounding can push the quotient just past 1, where acos gives NaN.
    float cosine = std::clamp(Dot(a, b) / product, -1.0f, 1.0f);
    return static_cast<float>(std::acos(static_cast<double>(cosine))) * 57.29578f;
}

float SignedAngle(Vector3 a, Vector3 b, Vector3 axis) {
    return AngleBetween(a, b) * (Dot(axis, Cross(a, b)) >= 0 ? 1.0f : -1.0f);
}

Vector3 ProjectOnPlane(Vector3 v, Vector3 normal) {
    float square = Dot(normal, normal);
    if (square == 0) return v;
    float along = Dot(v, normal);
    // Dividing by the square spares the normal from having length 1: (2, 3, 4) with normal (0, 0,
    // 2) gives (2, 3, 0).
    return {v.x - normal.x * along / square, v.y - normal.y * along / square, v.z - normal.z * along / square};
}
