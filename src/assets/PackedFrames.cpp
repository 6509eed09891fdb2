#include "assets/PackedFrames.h"

#include "assets/ModelFormat.h"
#include "assets/VertexNormalTable.h"
#include "engine/drawing/GraphicsBuffer.h"
#include "foundation/ByteReader.h"
#include "foundation/GameMath.h"
#include "foundation/SpaceConversions.h"

#include <algorithm>
#include <cmath>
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

CornerBox PackedFrames::Box() const {
    constexpr float far = 1e9f, steps = 65535, most = 255;
    Vector3 low{far, far, far}, high = -low;
    for (const Scale& scale : scales)
        for (const Vector3 corner : {scale.translate, scale.translate + scale.scale * most})
            GameMath::AddPointToBounds(ToEngineAxes(corner), low, high);
    const Vector3 step = (high - low) / steps;
    return {{low.x, low.y, low.z, 0}, {step.x, step.y, step.z, 0}};
}

DrawnCorner CornerBox::Pack(const ModelVertex& vertex) const {
    const auto stepsTo = [](float place, float from, float size) {
        return static_cast<uint16_t>(size > 0 ? (place - from) / size + 0.5f : 0);
    };
    const auto toByte = [](float share) { return static_cast<int8_t>(std::lround(share * 127)); };
    const auto [p, n] = vertex;
    const float sum = std::abs(n.x) + std::abs(n.y) + std::abs(n.z);
    float u = sum > 0 ? n.x / sum : 0, v = sum > 0 ? n.y / sum : 0;
    if (n.z < 0) {
        const float folded = std::copysign(1 - std::abs(v), u);
        v = std::copysign(1 - std::abs(u), v);
        u = folded;
    }
    return {{stepsTo(p.x, low.x, step.x), stepsTo(p.y, low.y, step.y), stepsTo(p.z, low.z, step.z)},
            {toByte(u), toByte(v)}};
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

std::shared_ptr<engine::GraphicsBuffer> MakeCornerBuffer(FramesSource source, int32_t frameCount,
                                                         ModelCorners corners) {
    constexpr size_t boxSize = sizeof(CornerBox) / sizeof(DrawnCorner);
    const size_t count = corners.vertices.size() * frameCount;
    const auto write = [source = std::move(source), corners = std::move(corners)](std::span<DrawnCorner> room) {
        const std::shared_ptr<const PackedFrames> frames = source();
        if (!frames) return;
        const CornerBox box = frames->Box();
        std::memcpy(room.data(), &box, sizeof box);
        auto target = room.begin() + boxSize;
        std::vector<ModelVertex> unpacked, frame(corners.vertices.size());
        for (int32_t i = 0; i < frames->Count(); ++i) {
            frames->Unpack(i, unpacked);
            std::ranges::transform(corners.vertices, frame.begin(), [&](int32_t vertex) { return unpacked[vertex]; });
            if (corners.hasSmoothNormals) SmoothNormals(frame, corners.triangles);
            target = std::ranges::transform(frame, target, [&](const auto& vertex) { return box.Pack(vertex); }).out;
        }
    };
    return engine::GraphicsBuffer::OnDemand<DrawnCorner>(boxSize + count, write);
}
