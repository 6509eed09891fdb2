#pragma once

#include "foundation/Matrix4x4.h"

// The arithmetic of all views, in the engine's axes (y up) and game units.
//
// Two kinds of matrix stand side by side. Those that draw multiply column vectors and look along -z; those that cull
// multiply row vectors, look along +z and serve only to find the planes of a frustum.
namespace ProjectionBuilder {

struct ViewAxes {
    Vector3 forward, right, up;
};

struct Projections {
    Matrix4x4 engine;  // depth from -1 to 1
    Matrix4x4 gpu;     // as the drawing device wants it
    Matrix4x4 culling; // for row vectors
};

// Of the game's view angles.
ViewAxes AngleVectors(Vector3 angles);
// Of the views that fill the faces of a cube texture: +x, -x, +y, -y, +z, -z.
inline constexpr int CubeFaceCount = 6;
ViewAxes CubeFaceVectors(int face);

Matrix4x4 BuildWorldToCamera(const ViewAxes& axes, Vector3 origin);
Matrix4x4 BuildCullingView(const ViewAxes& axes, Vector3 origin);
// The field of view is horizontal when the player's settings say so.
Projections Build(float fieldOfView, float aspect, float nearDistance, float farDistance);

} // namespace ProjectionBuilder
