/*
 * Keeps the player's view and derives its matrices and frustum planes from it. Every setter stores
 * its value and rebuilds all of them at once, so no order of calls is needed and none can be
 * stale.
 */
#include "render/views/ViewCamera.h"

#include "foundation/SpaceConversions.h"

void ViewCamera::SetViewportSize(int width, int height) {
    viewport = {static_cast<float>(width), static_cast<float>(height)};
    RebuildProjection();
}

void ViewCamera::SetFieldOfView(float degrees) {
    fieldOfView = degrees;
    RebuildProjection();
}

void ViewCamera::SetFarDistance(float distance) {
    farDistance = distance;
    RebuildProjection();
}

void ViewCamera::SetViewOrigin(Vector3 origin, Vector3 angles) {
    viewAngles = angles;
    viewOrigin = ToEngineAxes(origin);
    RebuildProjection();
}

void ViewCamera::RebuildProjection() {
    const auto axes = ProjectionBuilder::AngleVectors(viewAngles);
    forward = axes.forward;
    worldToCamera = ProjectionBuilder::BuildWorldToCamera(axes, viewOrigin);
    // The height of the viewport must not be zero, as the aspect divides by it.
    const auto projections = ProjectionBuilder::Build(fieldOfView, viewport.x / viewport.y, NearDistance, farDistance);
    projection = projections.engine;
    viewProjection = projections.gpu * worldToCamera;
    BuildFrustumPlanes(ProjectionBuilder::BuildCullingView(axes, viewOrigin) * projections.culling);
}

// Meant for points ahead of the eye, where w is positive. The middle of the view has x / w = 0 and
// lands at half the width, 640 of 1280.
Vector2 ViewCamera::PlaceOnScreen(Vector3 point) const {
    const Vector3 place = ToEngineAxes(point);
    const Vector4 clip = projection * (worldToCamera * Vector4{place.x, place.y, place.z, 1});
    return {(clip.x / clip.w + 1) / 2 * viewport.x, (clip.y / clip.w + 1) / 2 * viewport.y};
}
