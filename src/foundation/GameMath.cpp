/*
 * Converts between angles and directions and does small sums on vectors and bounds. Angles become
 * axes through the sines and cosines in Turn; directions become angles through the arc tangent.
 * Constants are double while inputs and results are float, so where a value is narrowed is part of
 * the result.
 */
#include "foundation/GameMath.h"

#include "foundation/Numbers.h"

#include <cmath>
#include <numbers>

namespace {

constexpr double Pi = std::numbers::pi;

// Sine and cosine of an angle in degrees.
struct Turn {
    // Multiplies in double, then narrows to float before the sine and cosine, which therefore run
    // in float.
    explicit Turn(float degrees) {
        float radians = static_cast<float>(degrees * 0.017453292519943295);
        sine = std::sin(radians);
        cosine = std::cos(radians);
    }
    // AxesOf unpacks these by position, so sine must stay first.
    float sine, cosine;
};

// At yaw 90, sy is 1 and cy 0: forward is (0, 1, 0) and right (1, 0, 0). At pitch 90, forward is
// (0, 0, -1).
Axes AxesOf(Turn pitch, Turn yaw, Turn roll) {
    auto [sp, cp] = pitch;
    auto [sy, cy] = yaw;
    auto [sr, cr] = roll;
    return {
        .forward = {cp * cy, cp * sy, -sp},
        .right = {-sr * sp * cy + -cr * -sy, -sr * sp * sy + -cr * cy, -sr * cp},
        .up = {cr * sp * cy + -sr * -sy, cr * sp * sy + -sr * cy, cr * cp},
    };
}

float ArcTangentDegrees(float y, float x) {
    return static_cast<float>(static_cast<double>(std::atan2(y, x) * 180.0f) / Pi);
}

} // namespace

Axes GameMath::AnglesToAxes(Vector3 angles) {
    return AxesOf(Turn(angles.x), Turn(angles.y), Turn(angles.z));
}

// Turns rows into columns, with right negated because a model's y points left. At yaw 90 the
// model's point (1, 0, 0) gives the products 0, 1 and 0: it lies along the world's y.
Axes GameMath::AxesOfModel(Vector3 angles) {
    const auto [forward, right, up] = AnglesToAxes(angles);
    return {{forward.x, -right.x, up.x}, {forward.y, -right.y, up.y}, {forward.z, -right.z, up.z}};
}

Vector3 GameMath::VectorToAngles(Vector3 direction) {
    // Without a horizontal part there is no yaw. Down gives -270, the same direction as 90; a zero
    // vector gets it too.
    if (direction.x == 0 && direction.y == 0) return {direction.z > 0 ? -90.0f : -270.0f, 0, 0};
    float yaw = ArcTangentDegrees(direction.y, direction.x);
    if (yaw < 0) yaw += 360;
    float pitch = ArcTangentDegrees(direction.z, std::sqrt(direction.x * direction.x + direction.y * direction.y));
    // For (1, 0, -1) the slope is -45, becomes 315 and is returned as -315, which equals 45:
    // looking down.
    if (pitch < 0) pitch += 360;
    return {-pitch, yaw, 0};
}

float GameMath::VectorToYaw(Vector3 direction) {
    if (direction.x == 0 && direction.y == 0) return 0;
    float yaw = static_cast<float>(ToInt32(static_cast<double>(std::atan2(direction.y, direction.x) * 180.0f) / Pi));
    return yaw < 0 ? yaw + 360 : yaw;
}

// When both places are equal, the zero vector stays zero and the yaw is 0.
float GameMath::YawToward(Vector3 from, Vector3 to) {
    Vector3 direction = to - from;
    NormalizeInPlace(direction);
    return VectorToYaw(direction);
}

float GameMath::NormalizeTo(Vector3 v, Vector3& out) {
    float length = Length(v);
    if (length != 0) out = v * (1 / length);
    return length;
}

void GameMath::AddPointToBounds(Vector3 point, Vector3& mins, Vector3& maxs) {
    // Two separate tests, so a first point can set both bounds if they start inside out.
    for (int i = 0; i < 3; ++i) {
        if (point[i] < mins[i]) mins[i] = point[i];
        if (point[i] > maxs[i]) maxs[i] = point[i];
    }
}

Vector3 GameMath::OffsetByAxes(Vector3 point, Vector3 offset, Vector3 forward, Vector3 right) {
    Vector3 moved = point + forward * offset.x + right * offset.y;
    moved.z += offset.z;
    return moved;
}

// From 350 to 10 the difference is -340; b becomes 370 and the answer 20.
float GameMath::AngleDelta(float a, float b) {
    if (b - a > 180) b -= 360;
    if (b - a < -180) b += 360;
    return b - a;
}

// The mask wraps negative angles as well: -90 becomes -16384, then 49152, which is 270.
float GameMath::AngleMod(float angle) {
    return 0.0054931640625f * static_cast<float>(ToInt32(angle * 182.04445f) & 0xFFFF);
}

float GameMath::DegToRad(float degrees) {
    return static_cast<float>(degrees * Pi / 180.0);
}

float GameMath::RadToDeg(float radians) {
    return static_cast<float>(radians * 57.29577951308232);
}

// From 350 to 10 at t 0.5, the way is 20 and the result 360, not 0.
Vector3 GameMath::LerpAngles(Vector3 from, Vector3 to, float t) {
    Vector3 way = to - from;
    for (int i = 0; i < 3; ++i) {
        if (way[i] > 180) way[i] -= 360;
        else if (way[i] < -180) way[i] += 360;
    }
    return from + way * t;
}
