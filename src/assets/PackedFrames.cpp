#include "assets/PackedFrames.h"

#include "assets/ModelFormat.h"
#include "assets/VertexNormalTable.h"
#include "engine/drawing/GraphicsBuffer.h"
#include "foundation/ByteReader.h"

#include <algorithm>
#include <cstring>
#include <utility>

PackedFrames::PackedFrames(std::span<const std::byte> frames, int32_t frameCount, size_t frameSize, int32_t vertexCount)
    : vertexCount(vertexCount), vertices(static_cast<size_t>(frameCount) * vertexCount) {
    const size_t normalCount = VertexNormals().size();
    ByteReader reader(frames);
    PackedVertex* target = vertices.data();
    for (int32_t frame = 0; frame < frameCount; ++frame) {
        reader.Seek(frame * frameSize);
        float words[6];
        for (float& word : words)
            word = reader.Read<float>();
        boxes.push_back({{words[3], words[4], words[5], 0}, {words[0], words[1], words[2], 0}});
        reader.Skip(ModelFormat::FrameNameSize);
        const auto packed = reader.Take(static_cast<size_t>(vertexCount) * sizeof(PackedVertex));
        if (!packed.empty()) std::memcpy(target, packed.data(), packed.size());
        for (const PackedVertex* end = target + vertexCount; target < end; ++target)
            if (target->normal >= normalCount) throw DamagedFile("a vertex has no such normal");
    }
}

static uint8_t NearestNormal(Vector3 direction) {
    const std::vector<Vector3>& normals = VertexNormals();
    const auto nearest = std::ranges::max_element(normals, {}, [&](Vector3 normal) { return Dot(normal, direction); });
    return static_cast<uint8_t>(nearest - normals.begin());
}

// Only across the triangles of one strip or fan, so that boxes keep their edges.
static void SmoothNormals(std::span<PackedVertex> corners, const FrameBox& box, std::span<const int32_t> triangles) {
    std::vector<Vector3> normals(corners.size());
    for (size_t i = 0; i < triangles.size(); i += 3) {
        const auto place = [&](size_t corner) { return box.Place(corners[triangles[i + corner]]); };
        const Vector3 normal = Cross(place(1) - place(0), place(1) - place(2)); // larger ones weigh more
        for (size_t corner = 0; corner < 3; ++corner)
            normals[triangles[i + corner]] += normal;
    }
    for (size_t i = 0; i < corners.size(); ++i)
        corners[i].normal = NearestNormal(normals[i]);
}

std::shared_ptr<engine::GraphicsBuffer> MakeCornerBuffer(FramesSource source, int32_t frameCount,
                                                         ModelCorners corners) {
    const size_t cornerCount = corners.vertices.size();
    const auto write = [=, source = std::move(source), corners = std::move(corners)](std::span<PackedVertex> room) {
        const std::shared_ptr<const PackedFrames> frames = source();
        for (int32_t i = 0; frames && i < frameCount; ++i) {
            const auto vertices = frames->Vertices(i);
            const auto frame = room.subspan(i * cornerCount, cornerCount);
            std::ranges::transform(corners.vertices, frame.begin(), [&](int32_t vertex) { return vertices[vertex]; });
            if (corners.hasSmoothNormals) SmoothNormals(frame, frames->Boxes()[i], corners.triangles);
        }
    };
    return engine::GraphicsBuffer::OnDemand<PackedVertex>(cornerCount * frameCount, write);
}
