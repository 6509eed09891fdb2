#pragma once

#include "foundation/Vector.h"

// A 4 x 4 matrix for column vectors (p' = M * p), kept by columns: m01 is in row 0, column 1.
struct Matrix4x4 {
    float m00 = 1, m10 = 0, m20 = 0, m30 = 0;
    float m01 = 0, m11 = 1, m21 = 0, m31 = 0;
    float m02 = 0, m12 = 0, m22 = 1, m32 = 0;
    float m03 = 0, m13 = 0, m23 = 0, m33 = 1;

    static Matrix4x4 FromColumns(Vector4 c0, Vector4 c1, Vector4 c2, Vector4 c3);
    static Matrix4x4 Translate(Vector3 way);
    static Matrix4x4 Scale(Vector3 scale);
    static Matrix4x4 Rotate(Quaternion rotation);
    // Moves after turning, turns after scaling.
    static Matrix4x4 Place(Vector3 position, Quaternion rotation, Vector3 scale);
    // Right-handed, looking along -z; depth runs from -1 at the near plane to 1 at the far one.
    static Matrix4x4 Perspective(float verticalFieldOfView, float aspect, float nearPlane, float farPlane);

    // The 16 values as they lie in memory, column after column.
    float* Data() { return &m00; }
    const float* Data() const { return &m00; }
    Vector4 Column(int i) const;
    void SetColumn(int i, Vector4 column);

    Vector3 TransformPoint(Vector3 point) const;
    Vector3 TransformDirection(Vector3 direction) const;

    friend Matrix4x4 operator*(const Matrix4x4& a, const Matrix4x4& b);
    friend Vector4 operator*(const Matrix4x4& m, Vector4 v);
};
