#pragma once

#include "foundation/Service.h"
#include "foundation/Vector.h"

#include <optional>

// The directions of a view or body in the world: x is forward at angles (0, 0, 0), z is up.
struct Axes {
    Vector3 forward, right, up;
};

// The game's conversions between angles (pitch, yaw, roll in degrees; positive pitch looks down) and directions, and
// its random numbers. Results are compared exactly all over the game, so the order of operations and each step of
// precision are meant as they stand.
class GameMath {
public:
    // Every run draws other numbers unless it is given a seed.
    explicit GameMath(std::optional<uint64_t> seed = {});

    static Axes AnglesToAxes(Vector3 angles);
    // The axes of the negated angles with the right vector turned round: from a model's own space to the world.
    static Axes AxesOfModel(Vector3 angles);
    static Vector3 VectorToAngles(Vector3 direction);
    // Whole degrees, 0 to 359.
    static float VectorToYaw(Vector3 direction);
    static float YawToward(Vector3 from, Vector3 to);

    // Both answer the length from before and leave a zero vector or its output as it was.
    static float NormalizeInPlace(Vector3& v) { return NormalizeTo(v, v); }
    static float NormalizeTo(Vector3 v, Vector3& out);
    static void AddPointToBounds(Vector3 point, Vector3& mins, Vector3& maxs);
    // x of the offset goes along forward, y along right, z straight up.
    static Vector3 OffsetByAxes(Vector3 point, Vector3 offset, Vector3 forward, Vector3 right);

    // The way from a to b, corrected by one turn at most.
    static float AngleDelta(float a, float b);
    // Into [0, 360), in steps of 1/65536 of a turn.
    static float AngleMod(float angle);
    static float DegToRad(float degrees);
    static float RadToDeg(float radians);

    static Vector3 LerpVector(Vector3 a, Vector3 b, float t) { return a + (b - a) * t; }
    // The short way round for each angle; the result may lie outside a turn.
    static Vector3 LerpAngles(Vector3 from, Vector3 to, float t);

    // From 0 to below max; 0 for a max of 0.
    int RandomInt(int max);
    int RandomBits(int mask) { return RandomInt(32768) & mask; }
    // 0 to 1; 1 itself comes up now and then by rounding.
    float RandomUnit();
    float RandomScaled(float scale) { return RandomUnit() * scale; }
    // -1 to 1.
    float RandomSigned() { return (RandomUnit() - 0.5f) * 2; }
    float RandomSpread(float spread) { return (RandomUnit() - 0.5f) * 2 * spread; }

private:
    uint32_t Next();

    uint64_t state;
};

// The dice of everything that happens.
inline GameMath& Random() {
    return The<GameMath>();
}
