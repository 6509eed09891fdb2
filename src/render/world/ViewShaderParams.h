#pragma once

#include "assets/TexturePair.h"
#include "foundation/Matrix4x4.h"

namespace engine {
class Material;
}
class ViewCamera;

// What one sees of a level's sky on all that lies under it.
struct SkyLook {
    TexturePair panorama; // all of it in one picture, for what mirrors it
    Vector4 turn;         // the axis that it turns about, in the game's axes, and its degrees a second
    Vector4 air;          // its colour, and how much of it lies in a unit of the way: none under a roof
    Vector4 sun;          // towards it, in the engine's axes
    Vector4 sunPath;      // the colour of its path on water
};

// What all materials of a frame share.
struct ViewShaderParams {
    int style = 0;          // VisualStyle
    float stepFraction = 1; // how far between the last two states the frame stands
    SkyLook sky;
    Vector4 viewPosition; // in the engine's axes
    Vector4 screenSize;   // width and height of the frame and one over each
    Vector4 slopes;       // how far right and up one looks for each unit ahead: over the picture; from its upper left
    Matrix4x4 viewProjection;
    Matrix4x4 billboardRotation;        // turns a flat thing toward the eye
    Matrix4x4 uprightBillboardRotation; // the same about the vertical only

    void CaptureView(const ViewCamera& view);
    void ApplyToMaterial(engine::Material& material) const;
};
