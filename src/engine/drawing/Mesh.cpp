/*
 * Keeps vertices as raw bytes in several streams, with the indices beside them.
 * SetVertexBufferParams has to come before CopyVertices, which never enlarges a stream. Each
 * change raises the content version, which tells the device to renew its copy.
 */
#include "engine/drawing/Mesh.h"

#include <algorithm>

namespace engine {

void Mesh::SetVertexBufferParams(int count, std::span<const VertexAttributeDescriptor> newLayout) {
    vertexCount = count;
    layout.assign(newLayout.begin(), newLayout.end());
    for (int stream = 0; stream < StreamCount; ++stream)
        streams[stream].resize(static_cast<size_t>(count) * Stride(stream));
    ++device.contentVersion;
}

int Mesh::Stride(int stream) const {
    int values = 0;
    for (const VertexAttributeDescriptor& attribute : layout)
        if (attribute.stream == stream) values += attribute.dimension;
    // Every value has four bytes: a position and a normal of three each make 24.
    return values * 4;
}

void Mesh::CopyVertices(std::span<const std::byte> bytes, int firstVertex, int stream) {
    std::vector<std::byte>& target = streams.at(stream);
    // What doesn't fit is cut off: in a stream of 120 bytes with stride 12, vertex 8 starts at 96
    // and leaves room for 24.
    size_t start = std::min(static_cast<size_t>(firstVertex) * Stride(stream), target.size());
    std::ranges::copy(bytes.first(std::min(bytes.size(), target.size() - start)), target.begin() + start);
    ++device.contentVersion;
}

void Mesh::SetIndices(std::span<const int32_t> newIndices, MeshTopology newTopology) {
    indices.assign(newIndices.begin(), newIndices.end());
    topology = newTopology;
    ++device.contentVersion;
}

void Mesh::Clear() {
    vertexCount = 0;
    for (auto& stream : streams)
        stream.clear();
    indices.clear();
    ++device.contentVersion;
}

} // namespace engine
