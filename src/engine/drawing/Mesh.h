#pragma once

#include "engine/drawing/DeviceSide.h"

#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

namespace engine {

enum class VertexAttribute { Position, Normal, TexCoord0, TexCoord1, TexCoord2, TexCoord3 };
enum class VertexAttributeFormat { Float32, SInt32, UInt32 };
enum class MeshTopology { Triangles, Points };

// One value of each vertex. The attributes lie side by side in the order of the layout.
struct VertexAttributeDescriptor {
    VertexAttribute attribute = VertexAttribute::Position;
    VertexAttributeFormat format = VertexAttributeFormat::Float32;
    int dimension = 3; // 1 to 4 values of four bytes
};

// Vertices and the indices that make triangles or points of them.
class Mesh {
public:
    Mesh() = default;
    Mesh(const Mesh&) = delete;
    Mesh& operator=(const Mesh&) = delete;

    // In place of all that it held.
    template <class Array>
    void Set(std::span<const VertexAttributeDescriptor> newLayout, const Array& newVertices,
             std::span<const int32_t> newIndices, MeshTopology newTopology = MeshTopology::Triangles) {
        stride = sizeof(*std::data(newVertices));
        const auto bytes = std::as_bytes(std::span(newVertices));
        vertices.assign(bytes.begin(), bytes.end());
        layout.assign(newLayout.begin(), newLayout.end());
        indices.assign(newIndices.begin(), newIndices.end());
        topology = newTopology;
        ++device.contentVersion;
    }

    bool IsEmpty() const { return indices.empty(); }
    std::span<const VertexAttributeDescriptor> Layout() const { return layout; }
    std::span<const std::byte> Vertices() const { return vertices; }
    int Stride() const { return stride; }
    std::span<const int32_t> Indices() const { return indices; }
    MeshTopology Topology() const { return topology; }
    // Once the device has them.
    void ForgetVertices() const {
        if (isHandedOverOnce) vertices = std::vector<std::byte>();
    }

    bool isHandedOverOnce = false; // it never changes, and doesn't outlive the device
    mutable DeviceSide device;

private:
    std::vector<VertexAttributeDescriptor> layout;
    mutable std::vector<std::byte> vertices;
    int stride = 0; // from one vertex to the next
    std::vector<int32_t> indices;
    MeshTopology topology = MeshTopology::Triangles;
};

} // namespace engine
