/*
 * Combines rotations and applies them to vectors; in a product the right factor acts first.
 */
#include "foundation/Quaternions.h"

Quaternion operator*(Quaternion a, Quaternion b) {
    return {a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y + a.y * b.w + a.z * b.x - a.x * b.z,
            a.w * b.z + a.z * b.w + a.x * b.y - a.y * b.x, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
}

// Gives the result of rotation * v * inverse with two cross products, and needs a rotation of
// length 1.
Vector3 Rotate(Quaternion rotation, Vector3 v) {
    Vector3 axis{rotation.x, rotation.y, rotation.z};
    Vector3 across = 2 * Cross(axis, v);
    return v + rotation.w * across + Cross(axis, across);
}

Quaternion EulerRotation(Vector3 angles) {
    constexpr float radiansPerDegree = 0.017453292f;
    Vector3 half = angles * radiansPerDegree * 0.5f;
    Quaternion x{std::sin(half.x), 0, 0, std::cos(half.x)};
    Quaternion y{0, std::sin(half.y), 0, std::cos(half.y)};
    Quaternion z{0, 0, std::sin(half.z), std::cos(half.z)};
    // Read from the right: z turns first, y last.
    return y * x * z;
}
