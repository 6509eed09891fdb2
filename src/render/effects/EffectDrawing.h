#pragma once

#include "engine/drawing/Mesh.h"
#include "foundation/Vector.h"

#include <cstdint>
#include <span>
#include <string_view>

struct ViewShaderParams;
namespace engine {
class Material;
}

// Vertices of effects, in the game's axes. Each lists what it consists of for the mesh.

struct ParticleVertex {
    static constexpr int32_t WholePicture = -1;
    static const std::array<engine::VertexAttributeDescriptor, 4> Layout;

    Vector3 position;
    float opacity = 1;
    Vector2 halfSize = {};
    int32_t page = WholePicture; // of a flip-book
    int32_t variant = 0;         // bit 0: mirrored, bit 1: upside down, above them: one of 32 turns
    Vector3 light{1, 1, 1};
};

struct MarkVertex {
    static const std::array<engine::VertexAttributeDescriptor, 4> Layout;

    Vector3 position;
    float opacity = 1;
    Vector3 normal;
    Vector2 halfSize = {};
    int32_t variant = 0;
};

// A stretch seen from its side.
struct RibbonVertex {
    static const std::array<engine::VertexAttributeDescriptor, 3> Layout;

    Vector3 start;
    float halfStartWidth = 0;
    Vector3 end;
    float halfEndWidth = 0;
    Vector3 colour{1, 1, 1};
};

struct RainVertex {
    static const std::array<engine::VertexAttributeDescriptor, 1> Layout;

    Vector3 position;
};

namespace EffectDrawing {

std::span<const int32_t> PointIndices(size_t count);

template <class Vertex> void SetPoints(engine::Mesh& mesh, std::span<const Vertex> vertices) {
    mesh.Set(Vertex::Layout, vertices, PointIndices(vertices.size()), engine::MeshTopology::Points);
}

// With an effect picture, as the visual style of the view shows it.
void Draw(engine::Material& material, int pass, std::string_view picture, const ViewShaderParams& view,
          const engine::Mesh& mesh);

} // namespace EffectDrawing
