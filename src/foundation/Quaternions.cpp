#include "foundation/Quaternions.h"

namespace {

constexpr float RadiansPerDegree = 0.017453292f;
constexpr float DegreesPerRadian = 57.29578f;

float Turn(float angle) {
    return Mathf::Repeat(angle * DegreesPerRadian, 360);
}

} // namespace

Quaternion operator*(Quaternion a, Quaternion b) {
    return {a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y + a.y * b.w + a.z * b.x - a.x * b.z,
            a.w * b.z + a.z * b.w + a.x * b.y - a.y * b.x, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
}

Vector3 Rotate(Quaternion rotation, Vector3 v) {
    Vector3 axis{rotation.x, rotation.y, rotation.z};
    Vector3 across = 2 * Cross(axis, v);
    return v + rotation.w * across + Cross(axis, across);
}

Quaternion EulerRotation(Vector3 angles) {
    Vector3 half = angles * RadiansPerDegree * 0.5f;
    Quaternion x{std::sin(half.x), 0, 0, std::cos(half.x)};
    Quaternion y{0, std::sin(half.y), 0, std::cos(half.y)};
    Quaternion z{0, 0, std::sin(half.z), std::cos(half.z)};
    return y * x * z;
}

Vector3 EulerAngles(Quaternion rotation) {
    Vector3 forward = Rotate(rotation, {0, 0, 1});
    Vector3 up = Rotate(rotation, {0, 1, 0});
    Vector3 right = Rotate(rotation, {1, 0, 0});
    float pitch = std::asin(Mathf::Clamp(-forward.y, -1, 1));
    // Looking straight up or down, y and z turn about the same line: all of it counts as y.
    if (std::fabs(forward.y) > 0.999999f) return {Turn(pitch), Turn(std::atan2(-right.z, right.x)), 0};
    return {Turn(pitch), Turn(std::atan2(forward.x, forward.z)), Turn(std::atan2(right.y, up.y))};
}
