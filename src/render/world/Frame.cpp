/*
 * Holds what the passes of a frame have in common and tells which extras the visual style and the
 * display options allow. A material goes through Begin to get the view's values, and Fill then
 * draws it over the target with one quad that lives as long as the frame.
 */
#include "render/world/Frame.h"

#include "assets/settings/DisplaySettings.h"
#include "engine/drawing/Graphics.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Mesh.h"
#include "render/ShaderProperties.h"
#include "render/world/BuiltInMeshes.h"

Frame::Frame() : wholeTarget(BuildFullScreenQuad()) {}
// Defined here because deleting the quad needs the whole Mesh type, which the header only
// declares.
Frame::~Frame() = default;

bool Frame::HasOcclusion() const {
    return view.style == VisualStyle::Rich && DisplayOptions().cornerShading != 0;
}

bool Frame::HasGlow() const {
    return view.style == VisualStyle::Rich && DisplayOptions().glow;
}

bool Frame::HasFilmTone() const {
    return view.style == VisualStyle::Rich && DisplayOptions().filmTone;
}

bool Frame::HasUsualGamma() {
    return DisplayOptions().gamma == DisplaySettings{}.gamma;
}

engine::Material& Frame::Begin(engine::Material& material) const {
    view.ApplyToMaterial(material);
    material.SetMatrix(ShaderProperty::ModelMatrix, {});
    return material;
}

void Frame::Fill(const engine::Material& material, int pass) const {
    engine::Graphics::DrawMesh(material, pass, *wholeTarget);
}
