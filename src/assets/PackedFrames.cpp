#include "assets/PackedFrames.h"

#include "assets/ModelFormat.h"
#include "assets/VertexNormalTable.h"
#include "engine/drawing/GraphicsBuffer.h"
#include "foundation/ByteReader.h"
#include "foundation/SpaceConversions.h"

#include <cstring>
#include <utility>

PackedFrames::PackedFrames(std::span<const std::byte> frames, int32_t frameCount, size_t frameSize, int32_t vertexCount)
    : frameCount(frameCount), vertexCount(vertexCount), vertices(static_cast<size_t>(frameCount) * vertexCount) {
    const size_t normalCount = VertexNormals().size();
    ByteReader reader(frames);
    Vertex* target = vertices.data();
    for (int32_t frame = 0; frame < frameCount; ++frame) {
        reader.Seek(frame * frameSize);
        float words[6];
        for (float& word : words)
            word = reader.Read<float>();
        scales.push_back({{words[0], words[1], words[2]}, {words[3], words[4], words[5]}});
        reader.Skip(ModelFormat::FrameNameSize);
        const auto packed = reader.Take(static_cast<size_t>(vertexCount) * sizeof(Vertex));
        if (!packed.empty()) std::memcpy(target, packed.data(), packed.size());
        for (const Vertex* end = target + vertexCount; target < end; ++target)
            if (target->normal >= normalCount) throw DamagedFile("a vertex has no such normal");
    }
}

Vector3 PackedFrames::Place(int32_t frame, int32_t vertex) const {
    return scales[frame].Place(vertices[static_cast<size_t>(frame) * vertexCount + vertex]);
}

void PackedFrames::Unpack(int32_t frame, std::vector<ModelVertex>& unpacked) const {
    const std::vector<Vector3>& normals = VertexNormals();
    unpacked.clear();
    for (const Vertex v : std::span(vertices).subspan(static_cast<size_t>(frame) * vertexCount, vertexCount))
        unpacked.push_back({ToEngineAxes(scales[frame].Place(v)), ToEngineAxes(normals[v.normal])});
}

// Only across the triangles of one strip or fan, so that boxes keep their edges.
static void SmoothNormals(std::span<ModelVertex> vertices, std::span<const int32_t> triangles) {
    for (ModelVertex& vertex : vertices)
        vertex.normal = {};
    for (size_t i = 0; i < triangles.size(); i += 3) {
        ModelVertex &a = vertices[triangles[i]], &b = vertices[triangles[i + 1]], &c = vertices[triangles[i + 2]];
        const Vector3 normal = Cross(b.position - c.position, b.position - a.position); // larger ones weigh more
        for (ModelVertex* corner : {&a, &b, &c})
            corner->normal += normal;
    }
    for (ModelVertex& vertex : vertices)
        vertex.normal = Normalized(vertex.normal);
}

std::shared_ptr<engine::GraphicsBuffer> MakeVertexBuffer(FramesSource source, int32_t frameCount, MeshCorners corners) {
    const size_t count = corners.vertices.size() * frameCount;
    const auto write = [source = std::move(source), corners = std::move(corners)](std::span<ModelVertex> target) {
        const std::shared_ptr<const PackedFrames> frames = source();
        if (!frames) return;
        std::vector<ModelVertex> unpacked;
        for (int32_t frame = 0; frame < frames->Count(); ++frame) {
            frames->Unpack(frame, unpacked);
            const size_t size = corners.vertices.size();
            const std::span<ModelVertex> vertices = target.subspan(frame * size, size);
            for (size_t i = 0; i < size; ++i)
                vertices[i] = unpacked[corners.vertices[i]];
            if (corners.hasSmoothNormals) SmoothNormals(vertices, corners.triangles);
        }
    };
    return engine::GraphicsBuffer::OnDemand<ModelVertex>(count, write);
}
