/*
 * Connects the effect vertices to the graphics engine. The layouts tell a mesh how to read each
 * vertex struct, and SetPoints combines them with the shared list from PointIndices to make a mesh
 * of points. Draw then shows such a mesh with the picture that fits the view's style.
 */
#include "render/effects/EffectDrawing.h"

#include "assets/TextureManager.h"
#include "engine/drawing/Graphics.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Texture2D.h"
#include "render/ShaderProperties.h"
#include "render/world/ViewShaderParams.h"

#include <numeric>

using enum engine::VertexAttribute;
using engine::VertexAttributeFormat;

// The four position components take in the opacity that follows the vector, and the two integers
// are page and variant. Attributes follow the order of the fields, so a change to the struct has
// to be made here too.
constexpr std::array<engine::VertexAttributeDescriptor, 4> ParticleVertex::Layout = {{
    {.attribute = Position, .dimension = 4},
    {.attribute = TexCoord0, .dimension = 2},
    {.attribute = TexCoord1, .format = VertexAttributeFormat::SInt32, .dimension = 2},
    {.attribute = TexCoord2, .dimension = 3},
}};
constexpr std::array<engine::VertexAttributeDescriptor, 4> MarkVertex::Layout = {{
    {.attribute = Position, .dimension = 4},
    {.attribute = Normal, .dimension = 3},
    {.attribute = TexCoord0, .dimension = 2},
    {.attribute = TexCoord1, .format = VertexAttributeFormat::SInt32, .dimension = 1},
}};
// Each end travels with its half width as a fourth component.
constexpr std::array<engine::VertexAttributeDescriptor, 3> RibbonVertex::Layout = {{
    {.attribute = Position, .dimension = 4},
    {.attribute = TexCoord0, .dimension = 4},
    {.attribute = TexCoord1, .dimension = 3},
}};
constexpr std::array<engine::VertexAttributeDescriptor, 1> RainVertex::Layout = {{{.attribute = Position}}};

namespace EffectDrawing {

std::span<const int32_t> PointIndices(size_t count) {
    // The list 0, 1, 2 and so on is shared by callers and only grows; a smaller count gets its
    // front part. Growing can move it, so a span must be used up before a larger one is requested.
    static std::vector<int32_t> indices;
    if (indices.size() < count) {
        indices.resize(count);
        std::iota(indices.begin(), indices.end(), 0);
    }
    return {indices.data(), count};
}

void Draw(engine::Material& material, int pass, std::string_view picture, const ViewShaderParams& view,
          const engine::Mesh& mesh) {
    material.SetTexture(ShaderProperty::MainTexture, Textures().effectTextures.Get(picture)[view.style]);
    engine::Graphics::DrawMesh(material, pass, mesh);
}

} // namespace EffectDrawing
