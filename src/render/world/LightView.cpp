/*
 * Builds the matrix with which a light draws its shadows, and the planes that sort out entities
 * beyond its view.
 */
#include "render/world/LightView.h"

#include "entities/Entity.h"

LightView::LightView(const LightSource& light, const ProjectionBuilder::ViewAxes& axes, float fieldOfView) {
    constexpr float nearDistance = 0.1f;
    const Vector3 eye{light.eye.x, light.eye.y, light.eye.z};
    const auto projections = ProjectionBuilder::Build(fieldOfView, 1, nearDistance, light.range);
    // This product has the projection on the left, the culling one below on the right, so the two
    // aren't interchangeable.
    viewProjection = projections.gpu * ProjectionBuilder::BuildWorldToCamera(axes, eye);
    frustum.BuildFrustumPlanes(ProjectionBuilder::BuildCullingView(axes, eye) * projections.culling);
}

bool LightView::Sees(const Entity& entity) const {
    return frustum.BoxInFrustum(entity.drawn.boundsMin, entity.drawn.boundsMax);
}
