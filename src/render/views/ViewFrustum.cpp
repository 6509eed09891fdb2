/*
 * Takes six planes out of a combined view and projection and tests boxes against them. Planes are
 * in the engine's axes, boxes in the game's, so the test swaps y and z.
 */
#include "render/views/ViewFrustum.h"

#include <cmath>

// Scaled to a normal of length 1, so that DistanceTo gives game units.
static Vector4 MakePlane(Vector4 a, Vector4 b, float sign) {
    Vector4 plane{a.x + sign * b.x, a.y + sign * b.y, a.z + sign * b.z, a.w + sign * b.w};
    const float scale = 1 / std::sqrt(plane.x * plane.x + plane.y * plane.y + plane.z * plane.z);
    return {plane.x * scale, plane.y * scale, plane.z * scale, plane.w * scale};
}

static float DistanceTo(Vector4 plane, Vector3 point) {
    return ((plane.x * point.x + plane.y * point.y) + plane.z * point.z) + plane.w;
}

void ViewFrustum::BuildFrustumPlanes(const Matrix4x4& viewProjection) {
    // a row vector times column j is component j of the clip position
    const Vector4 x = viewProjection.Column(0), y = viewProjection.Column(1);
    const Vector4 z = viewProjection.Column(2), w = viewProjection.Column(3);
    // Each plane is a clip condition: x >= -w becomes w + x >= 0, the left one.
    planes = {MakePlane(w, {}, 1), MakePlane(w, z, -1), MakePlane(w, x, 1),
              MakePlane(w, x, -1), MakePlane(w, y, -1), MakePlane(w, y, 1)};
}

bool ViewFrustum::BoxInFrustum(Vector3 mins, Vector3 maxs) const {
    for (const Vector4& plane : planes) {
        // The corner farthest along the normal; if even that isn't in front, no part of the box
        // is.
        const Vector3 farthest{plane.x < 0 ? mins.x : maxs.x, plane.y < 0 ? mins.z : maxs.z,
                               plane.z < 0 ? mins.y : maxs.y};
        if (DistanceTo(plane, farthest) <= 0) return false;
    }
    return true;
}
