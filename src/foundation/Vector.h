/*
 * Small value types with their arithmetic, passed by copy and without any shared state. The
 * functions below them build on one another: distances on lengths, lengths on squared lengths, and
 * PingPong on Repeat. Degenerate input, such as a vector too short to normalize, mostly gets a
 * defined answer instead of an error; a wrong index throws.
 */
#pragma once

#include <cmath>
#include <cstdint>
#include <stdexcept>

// The plain value types of all positions, directions, angles and colours. Single precision throughout; the order of the
// operations is part of their meaning, since results are compared exactly.

struct Vector2 {
    float x = 0, y = 0;

    friend Vector2 operator+(Vector2 a, Vector2 b) { return {a.x + b.x, a.y + b.y}; }
    friend Vector2 operator-(Vector2 a, Vector2 b) { return {a.x - b.x, a.y - b.y}; }
    friend Vector2 operator*(Vector2 v, float s) { return {v.x * s, v.y * s}; }
    friend Vector2 operator/(Vector2 v, float s) { return {v.x / s, v.y / s}; }
};

struct Vector3 {
    float x = 0, y = 0, z = 0;

    float& operator[](int i) { return i == 0 ? x : i == 1 ? y : i == 2 ? z : throw std::out_of_range("Vector3 index"); }
    // Casting const away does no harm here, since the shared operator only picks a component and
    // this one returns its value.
    float operator[](int i) const { return const_cast<Vector3&>(*this)[i]; }
    explicit operator Vector2() const { return {x, y}; }

    Vector3& operator+=(Vector3 b) { return *this = *this + b; }
    Vector3& operator-=(Vector3 b) { return *this = *this - b; }
    Vector3& operator*=(float s) { return *this = *this * s; }

    friend Vector3 operator+(Vector3 a, Vector3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
    friend Vector3 operator-(Vector3 a, Vector3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
    friend Vector3 operator-(Vector3 v) { return {-v.x, -v.y, -v.z}; }
    friend Vector3 operator*(Vector3 v, float s) { return {v.x * s, v.y * s, v.z * s}; }
    friend Vector3 operator*(float s, Vector3 v) { return {s * v.x, s * v.y, s * v.z}; }
    friend Vector3 operator/(Vector3 v, float s) { return {v.x / s, v.y / s, v.z / s}; }
    // Equal within a small distance; Identical compares the components.
    friend bool operator==(Vector3 a, Vector3 b) {
        Vector3 d = a - b;
        // The limit is the square of about 0.00001: points 0.000005 apart are equal, points
        // 0.00002 apart are not. Two vectors that both equal a third can therefore differ from
        // each other, and a NaN equals nothing, itself included.
        return (d.x * d.x + d.y * d.y) + d.z * d.z < 9.9999994e-11f;
    }
};

struct Vector4 {
    float x = 0, y = 0, z = 0, w = 0;

    float& operator[](int i) {
        return i == 0 ? x : i == 1 ? y : i == 2 ? z : i == 3 ? w : throw std::out_of_range("Vector4 index");
    }
    float operator[](int i) const { return const_cast<Vector4&>(*this)[i]; }
};

// The default is the rotation that turns nothing.
struct Quaternion {
    float x = 0, y = 0, z = 0, w = 1;
};

struct Colour {
    float r = 0, g = 0, b = 0, a = 1;

    constexpr operator Vector4() const { return {r, g, b, a}; }
    constexpr Colour WithAlpha(float alpha) const { return {r, g, b, alpha}; }

    // Only declared here, because Colour is still incomplete inside its own body; the values
    // follow below it.
    static const Colour Black, Red, Green, White, Yellow;
};
inline constexpr Colour Colour::Black{0, 0, 0, 1};
inline constexpr Colour Colour::Red{1, 0, 0, 1};
inline constexpr Colour Colour::Green{0, 1, 0, 1};
inline constexpr Colour Colour::White{1, 1, 1, 1};
inline constexpr Colour Colour::Yellow{1, 0.92156863f, 0.015686275f, 1};

inline constexpr Vector3 ZeroVector{0, 0, 0};

// A NaN fails both comparisons and comes out as it went in.
constexpr float Clamp01(float x) {
    return x < 0 ? 0 : x > 1 ? 1 : x;
}
// Stops at the ends: from 10 to 20, a t of 1.5 gives 20.
constexpr float Lerp(float a, float b, float t) {
    return a + (b - a) * Clamp01(t);
}
// Begins anew at each length, or goes back from it.
inline float Repeat(float t, float length) {
    // Floor rounds down, so negative times wrap as well: -1 with length 4 gives 3. The bounds
    // catch rounding errors, and for a length of 0 fmax replaces the NaN with 0.
    return std::fmin(std::fmax(t - std::floor(t / length) * length, 0.0f), length);
}
inline float PingPong(float t, float length) {
    // Rises to length and falls back over twice the length: 5 with length 4 gives 4 - |5 - 4| = 3.
    return length - std::fabs(Repeat(t, length * 2) - length);
}

inline float SqrLength(Vector2 v) {
    return v.x * v.x + v.y * v.y;
}
inline float Length(Vector2 v) {
    return static_cast<float>(std::sqrt(static_cast<double>(SqrLength(v))));
}
inline float Distance(Vector2 a, Vector2 b) {
    return Length(a - b);
}
inline Vector2 Normalized(Vector2 v) {
    float length = Length(v);
    return length > 1e-5f ? v / length : Vector2{};
}
inline Vector2 ClampLength(Vector2 v, float max) {
    // Compares squares, so short vectors need no root. Written with a negation, the test also
    // returns a vector with a NaN unchanged. Past it the length is above 0 and can divide: (3, 4)
    // with a max of 2.5 becomes (1.5, 2).
    if (!(SqrLength(v) > max * max)) return v;
    float length = Length(v);
    return {v.x / length * max, v.y / length * max};
}

inline float Dot(Vector3 a, Vector3 b) {
    // The brackets fix the order of the additions; another grouping can change the last bit.
    return (a.x * b.x + a.y * b.y) + a.z * b.z;
}
inline Vector3 Cross(Vector3 a, Vector3 b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
inline float SqrLength(Vector3 v) {
    return (v.x * v.x + v.y * v.y) + v.z * v.z;
}
inline float Length(Vector3 v) {
    return std::sqrt(SqrLength(v));
}
inline float Distance(Vector3 a, Vector3 b) {
    return Length(a - b);
}
// The zero vector for lengths up to 1e-5. GameMath::NormalizeInPlace has no such threshold and answers the length.
inline Vector3 Normalized(Vector3 v) {
    float length = Length(v);
    return length > 1e-5f ? v / length : Vector3{};
}
// For when even the smallest change counts; 0 and -0 still pass as the same.
inline bool Identical(Vector3 a, Vector3 b) {
    return a.x == b.x && a.y == b.y && a.z == b.z;
}

// Unsigned angle in degrees.
float AngleBetween(Vector3 a, Vector3 b);
// The angle between a and b, negative when they turn against the axis.
float SignedAngle(Vector3 a, Vector3 b, Vector3 axis);
// Takes away the part of v that runs along the normal, which may have any length; a zero normal
// leaves v as it is.
Vector3 ProjectOnPlane(Vector3 v, Vector3 normal);
// Alpha is blended like the other channels.
constexpr Colour Lerp(Colour a, Colour b, float t) {
    t = Clamp01(t);
    return {a.r + (b.r - a.r) * t, a.g + (b.g - a.g) * t, a.b + (b.b - a.b) * t, a.a + (b.a - a.a) * t};
}
