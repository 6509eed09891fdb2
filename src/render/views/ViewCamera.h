#pragma once

#include "render/views/ProjectionBuilder.h"
#include "render/views/ViewFrustum.h"

// The player's view: where it stands, what it sees and the matrices it is drawn with. They always match.
class ViewCamera : public ViewFrustum {
public:
    void SetViewportSize(int width, int height);
    void SetFieldOfView(float degrees);
    void SetFarDistance(float distance);
    // In the game's axes.
    void SetViewOrigin(Vector3 origin, Vector3 angles);

    // Where a point in the game's axes is seen: pixels from the lower left corner.
    Vector2 PlaceOnScreen(Vector3 point) const;

    Vector3 Origin() const { return viewOrigin; } // in the engine's axes, like all below
    Vector3 Forward() const { return forward; }
    const Matrix4x4& GetWorldToCamera() const { return worldToCamera; }
    const Matrix4x4& GetProjection() const { return projection; }
    const Matrix4x4& GetViewProjection() const { return viewProjection; }

private:
    static constexpr float NearDistance = 0.1f;

    void RebuildProjection();

    Vector2 viewport{1280, 720};
    float fieldOfView = 90;
    float farDistance = 10000;
    Vector3 viewAngles, viewOrigin, forward;
    Matrix4x4 worldToCamera, projection, viewProjection;
};
