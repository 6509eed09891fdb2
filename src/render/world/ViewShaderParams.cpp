/*
 * Gathers what shaders need to know of the view and sets it on a material. CaptureView must run
 * before ApplyToMaterial; it leaves style, step fraction, sky and screen size to the owner. Light
 * styles and gamma are not kept here but read anew for each material.
 */
#include "render/world/ViewShaderParams.h"

#include "assets/settings/DisplaySettings.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Texture.h"
#include "engine/drawing/Texture2D.h"
#include "render/ShaderProperties.h"
#include "render/views/ViewCamera.h"
#include "world/lights/Lighting.h"

void ViewShaderParams::CaptureView(const ViewCamera& view) {
    const Vector3 eye = view.Origin();
    viewPosition = {eye.x, eye.y, eye.z, 0};
    viewProjection = view.GetViewProjection();
    // With 90 degrees of view both ways, m00 and m11 are 1 and the slopes (2, -2, -1, 1): the
    // upper left corner looks along (-1, 1), the lower right one along (1, -1).
    const float across = 1 / view.GetProjection().m00, high = 1 / view.GetProjection().m11; // at the picture's edges
    slopes = {2 * across, -2 * high, -across, high};
    // the camera's axes are the rows of its matrix
    const Matrix4x4& w = view.GetWorldToCamera();
    const Vector4 right{w.m00, w.m01, w.m02, 0}, up{w.m10, w.m11, w.m12, 0}, back{w.m20, w.m21, w.m22, 0};
    billboardRotation = Matrix4x4::FromColumns(right, up, back, {0, 0, 0, 1});
    // The middle column is the engine's vertical instead of the camera's up, so a flat thing stays
    // upright when the eye looks down.
    uprightBillboardRotation = Matrix4x4::FromColumns(right, {0, 1, 0, 0}, back, {0, 0, 0, 1});
}

void ViewShaderParams::ApplyToMaterial(engine::Material& material) const {
    material.SetVector(ShaderProperty::ViewPosition, viewPosition);
    material.SetVector(ShaderProperty::SkyTurn, sky.turn);
    material.SetVector(ShaderProperty::AirColour, sky.air);
    material.SetVector(ShaderProperty::Sun, sky.sun);
    material.SetVector(ShaderProperty::SunPath, sky.sunPath);
    material.SetVector(ShaderProperty::TargetSize, screenSize);
    material.SetVector(ShaderProperty::ViewSlopes, slopes);
    material.SetMatrix(ShaderProperty::ViewProjection, viewProjection);
    material.SetFloatArray(ShaderProperty::LightStyleValues, Lights().GetStyleValues());
    material.SetTexture(ShaderProperty::SkyPanorama, sky.panorama[style]);
    material.SetFloat(ShaderProperty::Gamma, DisplayOptions().gamma);
    material.SetMatrix(ShaderProperty::BillboardMatrix, billboardRotation);
    material.SetMatrix(ShaderProperty::UprightBillboardMatrix, uprightBillboardRotation);
}
