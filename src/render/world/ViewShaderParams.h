#pragma once

#include "foundation/Matrix4x4.h"

#include <memory>

namespace engine {
class Material;
class Texture;
} // namespace engine
class ViewCamera;

// What all materials of a frame share.
struct ViewShaderParams {
    Vector4 viewPosition;   // in the engine's axes
    Vector4 skyTurn;        // the axis that the sky turns about, in the game's axes, and its degrees a second
    Vector4 screenSize;     // width and height of the frame and one over each
    Vector4 air;            // its colour, and how much of it lies in a unit of the way: none under a roof
    Vector4 sun;            // towards it, in the engine's axes
    Vector4 sunPath;        // the colour of its path on water
    float stepFraction = 1; // how far between the last two states the frame stands
    Matrix4x4 viewProjection;
    Matrix4x4 billboardRotation;        // turns a flat thing toward the eye
    Matrix4x4 uprightBillboardRotation; // the same about the vertical only
    std::shared_ptr<engine::Texture> skyPanorama;

    void CaptureView(const ViewCamera& view);
    void ApplyToMaterial(engine::Material& material) const;
};
