/*
 * Builds and applies 4x4 matrices that are stored column by column and multiply column vectors
 * from the left. Place, Perspective and the matrix product all assemble their result through
 * FromColumns.
 */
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

// Place calls the free function as ::Rotate, because this member hides it inside the class.
Matrix4x4 Matrix4x4::Rotate(Quaternion rotation) {
    return Place({}, rotation, {1, 1, 1});
}

// Scales along the object's own axes first, then rotates, then moves.
Matrix4x4 Matrix4x4::Place(Vector3 position, Quaternion rotation, Vector3 scale) {
    Vector3 x = ::Rotate(rotation, {1, 0, 0}) * scale.x;
    Vector3 y = ::Rotate(rotation, {0, 1, 0}) * scale.y;
    Vector3 z = ::Rotate(rotation, {0, 0, 1}) * scale.z;
    return FromColumns({x.x, x.y, x.z, 0}, {y.x, y.y, y.z, 0}, {z.x, z.y, z.z, 0},
                       {position.x, position.y, position.z, 1});
}

// Looks along -z and maps near to -1 and far to 1 after division by w. With near 1 and far 3,
// depth is -2: z -1 gives -1 / 1, z -3 gives 3 / 3.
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

// w is 1, so the translation counts; the resulting w is dropped without a division, so a
// perspective needs the Vector4 product instead.
Vector3 Matrix4x4::TransformPoint(Vector3 point) const {
    Vector4 p = *this * Vector4{point.x, point.y, point.z, 1};
    return {p.x, p.y, p.z};
}

// With w 0 the fourth column drops out, and a translation has no effect.
Vector3 Matrix4x4::TransformDirection(Vector3 direction) const {
    Vector4 d = *this * Vector4{direction.x, direction.y, direction.z, 0};
    return {d.x, d.y, d.z};
}

// In a * b, b acts on a vector first.
Matrix4x4 operator*(const Matrix4x4& a, const Matrix4x4& b) {
    return Matrix4x4::FromColumns(a * b.Column(0), a * b.Column(1), a * b.Column(2), a * b.Column(3));
}

Vector4 operator*(const Matrix4x4& m, Vector4 v) {
    return {
        m.m00 * v.x + m.m01 * v.y + m.m02 * v.z + m.m03 * v.w, m.m10 * v.x + m.m11 * v.y + m.m12 * v.z + m.m13 * v.w,
        m.m20 * v.x + m.m21 * v.y + m.m22 * v.z + m.m23 * v.w, m.m30 * v.x + m.m31 * v.y + m.m32 * v.z + m.m33 * v.w};
}
