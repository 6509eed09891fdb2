/*
 * Turns angles, an origin and a field of view into the matrices of a view. AngleVectors or
 * CubeFaceVectors supplies the axes, the two view builders place them at the origin, and Build
 * makes the projections. A drawing view belongs with the engine or gpu projection, a culling view
 * with the culling one; mixing them gives wrong planes.
 */
#include "render/views/ProjectionBuilder.h"

#include "assets/settings/DisplaySettings.h"
#include "engine/drawing/Graphics.h"
#include "foundation/GameMath.h"
#include "foundation/SpaceConversions.h"

#include <cmath>
#include <numbers>

namespace ProjectionBuilder {

ViewAxes AngleVectors(Vector3 angles) {
    const Axes axes = GameMath::AnglesToAxes(angles);
    return {ToEngineAxes(axes.forward), ToEngineAxes(axes.right), ToEngineAxes(axes.up)};
}

// The face is used as an index unchecked and must be from 0 to 5.
ViewAxes CubeFaceVectors(int face) {
    static constexpr ViewAxes faces[CubeFaceCount] = {
        {{1, 0, 0}, {0, 0, -1}, {0, 1, 0}}, {{-1, 0, 0}, {0, 0, 1}, {0, 1, 0}}, {{0, 1, 0}, {1, 0, 0}, {0, 0, -1}},
        {{0, -1, 0}, {1, 0, 0}, {0, 0, 1}}, {{0, 0, 1}, {1, 0, 0}, {0, 1, 0}},  {{0, 0, -1}, {-1, 0, 0}, {0, 1, 0}},
    };
    return faces[face];
}

// Each row is an axis of the view, and its last element moves the origin to zero. Forward is
// negated because the camera looks along -z.
Matrix4x4 BuildWorldToCamera(const ViewAxes& axes, Vector3 origin) {
    const auto& [forward, right, up] = axes;
    Matrix4x4 m;
    m.m00 = right.x, m.m01 = right.y, m.m02 = right.z, m.m03 = -Dot(right, origin);
    m.m10 = up.x, m.m11 = up.y, m.m12 = up.z, m.m13 = -Dot(up, origin);
    m.m20 = -forward.x, m.m21 = -forward.y, m.m22 = -forward.z, m.m23 = Dot(forward, origin);
    return m;
}

// The axes stand in columns here and the shift in the last row, as row vectors need it; forward
// keeps its sign.
Matrix4x4 BuildCullingView(const ViewAxes& axes, Vector3 origin) {
    const auto& [forward, right, up] = axes;
    Matrix4x4 m;
    m.m00 = right.x, m.m01 = up.x, m.m02 = forward.x;
    m.m10 = right.y, m.m11 = up.y, m.m12 = forward.y;
    m.m20 = right.z, m.m21 = up.z, m.m22 = forward.z;
    m.m30 = -Dot(right, origin), m.m31 = -Dot(up, origin), m.m32 = -Dot(forward, origin);
    return m;
}

static float ToVertical(float horizontalFieldOfView, float aspect) {
    return 2 * std::atan(std::tan(horizontalFieldOfView * 0.017453292f / 2) / aspect) * 57.29578f;
}

Projections Build(float fieldOfView, float aspect, float nearDistance, float farDistance) {
    const float vertical = DisplayOptions().horizontalFieldOfView ? ToVertical(fieldOfView, aspect) : fieldOfView;
    Projections result;
    result.engine = Matrix4x4::Perspective(vertical, aspect, nearDistance, farDistance);
    result.gpu = engine::Graphics::ProjectionForDevice(result.engine);

    const float scale = 1 / std::tan(static_cast<float>(vertical / 2 * std::numbers::pi / 180));
    Matrix4x4& culling = result.culling;
    culling.m00 = scale / aspect;
    culling.m11 = scale;
    // With w equal to the distance ahead, depth runs from 0 to 1: at nearDistance the two terms
    // cancel, at farDistance they leave farDistance, divided by itself.
    culling.m22 = farDistance / (farDistance - nearDistance);
    culling.m32 = -nearDistance * culling.m22;
    culling.m23 = 1;
    culling.m33 = 0;
    return result;
}

} // namespace ProjectionBuilder
