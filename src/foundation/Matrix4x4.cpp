#include "foundation/Matrix4x4.h"

#include "foundation/Quaternions.h"

Matrix4x4 Matrix4x4::FromColumns(Vector4 c0, Vector4 c1, Vector4 c2, Vector4 c3) {
    return {c0.x, c0.y, c0.z, c0.w, c1.x, c1.y, c1.z, c1.w, c2.x, c2.y, c2.z, c2.w, c3.x, c3.y, c3.z, c3.w};
}

Matrix4x4 Matrix4x4::Translate(Vector3 way) {
    Matrix4x4 m;
    m.SetColumn(3, {way.x, way.y, way.z, 1});
    return m;
}

Matrix4x4 Matrix4x4::Scale(Vector3 scale) {
    Matrix4x4 m;
    m.m00 = scale.x, m.m11 = scale.y, m.m22 = scale.z;
    return m;
}

Matrix4x4 Matrix4x4::Rotate(Quaternion rotation) {
    return Place({}, rotation, {1, 1, 1});
}

Matrix4x4 Matrix4x4::Place(Vector3 position, Quaternion rotation, Vector3 scale) {
    Vector3 x = ::Rotate(rotation, {1, 0, 0}) * scale.x;
    Vector3 y = ::Rotate(rotation, {0, 1, 0}) * scale.y;
    Vector3 z = ::Rotate(rotation, {0, 0, 1}) * scale.z;
    return FromColumns({x.x, x.y, x.z, 0}, {y.x, y.y, y.z, 0}, {z.x, z.y, z.z, 0},
                       {position.x, position.y, position.z, 1});
}

Matrix4x4 Matrix4x4::Perspective(float verticalFieldOfView, float aspect, float nearPlane, float farPlane) {
    float reach = 1 / std::tan(verticalFieldOfView * 0.5f * 0.017453292f);
    float depth = nearPlane - farPlane;
    return FromColumns({reach / aspect, 0, 0, 0}, {0, reach, 0, 0}, {0, 0, (nearPlane + farPlane) / depth, -1},
                       {0, 0, 2 * nearPlane * farPlane / depth, 0});
}

Vector4 Matrix4x4::Column(int i) const {
    const float* c = Data() + 4 * i;
    return {c[0], c[1], c[2], c[3]};
}

void Matrix4x4::SetColumn(int i, Vector4 column) {
    for (int row = 0; row < 4; ++row)
        Data()[4 * i + row] = column[row];
}

Matrix4x4 Matrix4x4::Inverse() const {
    // the determinants of the 2 x 2 blocks in the upper and lower two rows
    float s0 = m00 * m11 - m10 * m01, s1 = m00 * m12 - m10 * m02, s2 = m00 * m13 - m10 * m03;
    float s3 = m01 * m12 - m11 * m02, s4 = m01 * m13 - m11 * m03, s5 = m02 * m13 - m12 * m03;
    float c5 = m22 * m33 - m32 * m23, c4 = m21 * m33 - m31 * m23, c3 = m21 * m32 - m31 * m22;
    float c2 = m20 * m33 - m30 * m23, c1 = m20 * m32 - m30 * m22, c0 = m20 * m31 - m30 * m21;
    float determinant = s0 * c5 - s1 * c4 + s2 * c3 + s3 * c2 - s4 * c1 + s5 * c0;
    if (determinant == 0) return FromColumns({}, {}, {}, {});

    Matrix4x4 r;
    r.m00 = m11 * c5 - m12 * c4 + m13 * c3, r.m01 = -m01 * c5 + m02 * c4 - m03 * c3;
    r.m02 = m31 * s5 - m32 * s4 + m33 * s3, r.m03 = -m21 * s5 + m22 * s4 - m23 * s3;
    r.m10 = -m10 * c5 + m12 * c2 - m13 * c1, r.m11 = m00 * c5 - m02 * c2 + m03 * c1;
    r.m12 = -m30 * s5 + m32 * s2 - m33 * s1, r.m13 = m20 * s5 - m22 * s2 + m23 * s1;
    r.m20 = m10 * c4 - m11 * c2 + m13 * c0, r.m21 = -m00 * c4 + m01 * c2 - m03 * c0;
    r.m22 = m30 * s4 - m31 * s2 + m33 * s0, r.m23 = -m20 * s4 + m21 * s2 - m23 * s0;
    r.m30 = -m10 * c3 + m11 * c1 - m12 * c0, r.m31 = m00 * c3 - m01 * c1 + m02 * c0;
    r.m32 = -m30 * s3 + m31 * s1 - m32 * s0, r.m33 = m20 * s3 - m21 * s1 + m22 * s0;
    for (int i = 0; i < 16; ++i)
        r.Data()[i] /= determinant;
    return r;
}

Vector3 Matrix4x4::TransformPoint(Vector3 point) const {
    Vector4 p = *this * Vector4{point.x, point.y, point.z, 1};
    return {p.x, p.y, p.z};
}

Vector3 Matrix4x4::TransformDirection(Vector3 direction) const {
    Vector4 d = *this * Vector4{direction.x, direction.y, direction.z, 0};
    return {d.x, d.y, d.z};
}

Matrix4x4 operator*(const Matrix4x4& a, const Matrix4x4& b) {
    return Matrix4x4::FromColumns(a * b.Column(0), a * b.Column(1), a * b.Column(2), a * b.Column(3));
}

Vector4 operator*(const Matrix4x4& m, Vector4 v) {
    return {
        m.m00 * v.x + m.m01 * v.y + m.m02 * v.z + m.m03 * v.w, m.m10 * v.x + m.m11 * v.y + m.m12 * v.z + m.m13 * v.w,
        m.m20 * v.x + m.m21 * v.y + m.m22 * v.z + m.m23 * v.w, m.m30 * v.x + m.m31 * v.y + m.m32 * v.z + m.m33 * v.w};
}
