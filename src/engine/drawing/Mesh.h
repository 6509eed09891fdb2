#pragma once

#include "engine/drawing/DeviceSide.h"

#include <array>
#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

namespace engine {

enum class VertexAttribute { Position, Normal, TexCoord0, TexCoord1, TexCoord2, TexCoord3, TexCoord4, TexCoord5 };
enum class VertexAttributeFormat { Float32, SInt32, UInt32 };
enum class MeshTopology { Triangles, Points };

// One value of each vertex. In their stream the attributes lie side by side in the order of the layout.
struct VertexAttributeDescriptor {
    VertexAttribute attribute = VertexAttribute::Position;
    VertexAttributeFormat format = VertexAttributeFormat::Float32;
    int dimension = 3; // 1 to 4 values of four bytes
    int stream = 0;
};

// Vertices and the indices that make triangles or points of them.
class Mesh {
public:
    static constexpr int StreamCount = 3;

    Mesh() = default;
    Mesh(const Mesh&) = delete;
    Mesh& operator=(const Mesh&) = delete;

    // Makes room for `count` vertices; what was there before is lost.
    void SetVertexBufferParams(int count, std::span<const VertexAttributeDescriptor> newLayout);
    template <class Array> void SetVertexBufferData(const Array& vertices, int firstVertex = 0, int stream = 0) {
        CopyVertices(std::as_bytes(std::span(vertices)), firstVertex, stream);
    }
    void SetIndices(std::span<const int32_t> newIndices, MeshTopology newTopology = MeshTopology::Triangles);
    // Leaves the layout and nothing to draw.
    void Clear();

    int VertexCount() const { return vertexCount; }
    std::span<const VertexAttributeDescriptor> Layout() const { return layout; }
    std::span<const std::byte> Vertices(int stream = 0) const { return streams.at(stream); }
    int Stride(int stream = 0) const;
    std::span<const int32_t> Indices() const { return indices; }
    MeshTopology Topology() const { return topology; }

    mutable DeviceSide device;

private:
    void CopyVertices(std::span<const std::byte> bytes, int firstVertex, int stream);

    int vertexCount = 0;
    std::vector<VertexAttributeDescriptor> layout;
    std::array<std::vector<std::byte>, StreamCount> streams;
    std::vector<int32_t> indices;
    MeshTopology topology = MeshTopology::Triangles;
};

} // namespace engine
