#pragma once

#include "engine/Behaviour.h"
#include "foundation/Matrix4x4.h"

namespace engine {

class RenderTexture;

enum class CameraClearFlags { Skybox, SolidColor, Depth, Nothing };

// A view into the scene. What belongs to the world is drawn by the behaviours that hear of its rendering; the camera
// keeps the matrices and clears its target.
class Camera : public Behaviour {
public:
    // The camera being rendered, none outside the two camera messages.
    static Camera* Current() { return current; }

    float depth = 0; // lower ones are rendered first
    CameraClearFlags clearFlags = CameraClearFlags::SolidColor;
    Color backgroundColor{0, 0, 0, 0};
    float fieldOfView = 60; // vertical, in degrees
    Matrix4x4 worldToCameraMatrix, projectionMatrix;
    RenderTexture* targetTexture = nullptr; // none: the window

    static float HorizontalToVerticalFieldOfView(float degrees, float aspect);

private:
    friend class Host;
    static inline Camera* current = nullptr;
};

} // namespace engine
