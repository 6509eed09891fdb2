/*
 * Unpacks the frames of a model, keeping equal ones once as a picture, and fills the buffer of
 * corners from them when it is asked for. The constructor gives each frame a box and a picture
 * number. MakeCornerBuffer gets only a source of frames; its writer calls that later, copies the
 * vertices corner by corner for each picture and, if wanted, replaces their normals with smoothed
 * ones.
 */
#include "assets/PackedFrames.h"

#include "assets/ModelFormat.h"
#include "assets/VertexNormalTable.h"
#include "engine/drawing/GraphicsBuffer.h"
#include "foundation/ByteReader.h"

#include <algorithm>
#include <cstring>
#include <string_view>
#include <unordered_map>
#include <utility>

PackedFrames::PackedFrames(std::span<const std::byte> frames, int32_t frameCount, size_t frameSize, int32_t vertexCount)
    : vertexCount(vertexCount) {
    const size_t normalCount = VertexNormals().size(), pictureSize = vertexCount * sizeof(PackedVertex);
    vertices.reserve(static_cast<size_t>(frameCount) * vertexCount);
    // The keys are views into the bytes passed in, so no box is copied.
    std::unordered_map<std::string_view, int32_t> frameWithBox; // those that are alike have the same
    ByteReader reader(frames);
    for (int32_t frame = 0; frame < frameCount; ++frame) {
        float words[6];
        reader.Seek(frame * frameSize);
        const auto box = reader.Take(sizeof words);
        std::memcpy(words, box.data(), sizeof words);
        // The file has the scale first and the place second, the other way round from FrameBox.
        boxes.push_back({{words[3], words[4], words[5], 0}, {words[0], words[1], words[2], 0}});
        reader.Skip(ModelFormat::FrameNameSize);
        const auto packed = reader.Take(pictureSize);
        const std::string_view boxText(reinterpret_cast<const char*>(box.data()), box.size());
        // Only the first frame with a box is remembered. If A, B, B share one box, the second B is
        // compared with A alone and stored again.
        const auto [known, isNew] = frameWithBox.try_emplace(boxText, frame);
        if (!isNew && std::ranges::equal(std::as_bytes(Vertices(known->second)), packed)) {
            pictures.push_back(pictures[known->second]);
            continue;
        }
        // Has to come before `Vertices(frame)` below, which looks this number up.
        pictures.push_back(pictureCount++);
        vertices.resize(vertices.size() + vertexCount);
        if (!packed.empty()) std::memcpy(&vertices[vertices.size() - vertexCount], packed.data(), pictureSize);
        for (const PackedVertex& vertex : Vertices(frame))
            if (vertex.normal >= normalCount) throw DamagedFile("a vertex has no such normal");
    }
}

static uint8_t NearestNormal(Vector3 direction) {
    const std::vector<Vector3>& normals = VertexNormals();
    // The length of the direction doesn't change which one wins. For a zero direction all products
    // are equal and the first normal is taken.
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

std::shared_ptr<engine::GraphicsBuffer> MakeCornerBuffer(FramesSource source, int32_t pictureCount,
                                                         ModelCorners corners) {
    const size_t cornerCount = corners.vertices.size();
    const auto write = [=, source = std::move(source), corners = std::move(corners)](std::span<PackedVertex> room) {
        const std::shared_ptr<const PackedFrames> frames = source();
        // The room was measured for `pictureCount` pictures, so frames that differ in this are not
        // written.
        if (!frames || frames->PictureCount() != pictureCount) return;
        int32_t written = 0;
        for (size_t i = 0; i < frames->Pictures().size(); ++i) {
            // `written` is also the number of the next new picture. For pictures 0, 0, 1, 0, 2 the
            // frames 0, 2 and 4 are written.
            if (frames->Pictures()[i] != written) continue; // one that was there before
            const auto vertices = frames->Vertices(static_cast<int32_t>(i));
            const auto picture = room.subspan(written++ * cornerCount, cornerCount);
            std::ranges::transform(corners.vertices, picture.begin(), [&](int32_t vertex) { return vertices[vertex]; });
            if (corners.hasSmoothNormals) SmoothNormals(picture, frames->Boxes()[i], corners.triangles);
        }
    };
    return engine::GraphicsBuffer::OnDemand<PackedVertex>(cornerCount * pictureCount, write);
}
