#pragma once

#include "foundation/Vector.h"

// The directions of a view or body in the world: x is forward at angles (0, 0, 0), z is up.
struct Axes {
    Vector3 forward, right, up;
};

// The game's conversions between angles (pitch, yaw, roll in degrees; positive pitch looks down) and directions.
// Results are compared exactly all over the game, so the order of operations and each step of precision are meant as
// they stand.
namespace GameMath {

Axes AnglesToAxes(Vector3 angles);
// Those of the world as a model sees them: the products with a place in its own space are that place in the world.
Axes AxesOfModel(Vector3 angles);
Vector3 VectorToAngles(Vector3 direction);
// Whole degrees, 0 to 359.
float VectorToYaw(Vector3 direction);
float YawToward(Vector3 from, Vector3 to);

// Both answer the length from before and leave a zero vector or its output as it was.
float NormalizeTo(Vector3 v, Vector3& out);
inline float NormalizeInPlace(Vector3& v) {
    return NormalizeTo(v, v);
}
void AddPointToBounds(Vector3 point, Vector3& mins, Vector3& maxs);
// x of the offset goes along forward, y along right, z straight up.
Vector3 OffsetByAxes(Vector3 point, Vector3 offset, Vector3 forward, Vector3 right);

// The way from a to b, corrected by one turn at most.
float AngleDelta(float a, float b);
// Into [0, 360), in steps of 1/65536 of a turn.
float AngleMod(float angle);
float DegToRad(float degrees);
float RadToDeg(float radians);

inline Vector3 LerpVector(Vector3 a, Vector3 b, float t) {
    return a + (b - a) * t;
}
// The short way round for each angle; the result may lie outside a turn.
Vector3 LerpAngles(Vector3 from, Vector3 to, float t);

} // namespace GameMath
