#pragma once

#include "foundation/Matrix4x4.h"

#include <array>

// What a view can see, as six planes. Boxes are given in the game's axes; while no view was set, nothing is
// inside.
class ViewFrustum {
public:
    // From a view and a projection for row vectors. The near plane goes through the eye.
    void BuildFrustumPlanes(const Matrix4x4& viewProjection);
    void SeeAllAround() { planes.fill({0, 0, 0, 1}); }

    // False only for a box that lies wholly behind one of the planes.
    bool BoxInFrustum(Vector3 mins, Vector3 maxs) const;

private:
    std::array<Vector4, 6> planes{}; // pointing inwards: near, far, left, right, top, bottom
};
