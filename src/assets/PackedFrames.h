#pragma once

#include "foundation/Vector.h"

#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <vector>

namespace engine {
class GraphicsBuffer;
}

// A vertex as model files hold it, and as it is drawn: a place in the box of its frame, and the number of its normal
// (`VertexNormalTable.h`).
struct PackedVertex {
    uint8_t x, y, z, normal;
};

// In the game's axes: its least corner, and how far a place moves when one of the three bytes counts up.
struct FrameBox {
    Vector4 low, step;

    Vector3 Place(PackedVertex v) const { return {low.x + v.x * step.x, low.y + v.y * step.y, low.z + v.z * step.z}; }
};

// The frames of a model. People often stand as they have stood before: such frames are kept once.
class PackedFrames {
public:
    // Those with `vertexCount` vertices each begin `frameSize` bytes apart. Throws DamagedFile.
    PackedFrames(std::span<const std::byte> frames, int32_t frameCount, size_t frameSize, int32_t vertexCount);

    const std::vector<FrameBox>& Boxes() const { return boxes; }
    // For each frame the number of its picture, and how many those are: new ones count up.
    const std::vector<int32_t>& Pictures() const { return pictures; }
    int32_t PictureCount() const { return pictureCount; }
    std::span<const PackedVertex> Vertices(int32_t frame) const {
        return std::span(vertices).subspan(static_cast<size_t>(pictures[frame]) * vertexCount, vertexCount);
    }
    Vector3 Place(int32_t frame, int32_t vertex) const { return boxes[frame].Place(Vertices(frame)[vertex]); }

private:
    int32_t vertexCount, pictureCount = 0;
    std::vector<FrameBox> boxes;
    std::vector<int32_t> pictures;
    std::vector<PackedVertex> vertices; // of all pictures
};

// Each corner is a vertex of the packed frames, and three of them make a triangle.
struct ModelCorners {
    std::vector<int32_t> vertices;
    std::vector<int32_t> triangles;
    bool hasSmoothNormals = false; // found from the triangles instead of read
};

// Holds the corners of all pictures of the frames, one after another, as soon as somebody draws them.
using FramesSource = std::function<std::shared_ptr<const PackedFrames>()>;
std::shared_ptr<engine::GraphicsBuffer> MakeCornerBuffer(FramesSource source, int32_t pictureCount,
                                                         ModelCorners corners);
