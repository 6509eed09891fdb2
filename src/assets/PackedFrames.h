#pragma once

#include "foundation/Vector.h"

#include <array>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <vector>

namespace engine {
class GraphicsBuffer;
}

struct ModelVertex {
    Vector3 position, normal; // in the engine's axes
};

// A corner as it is drawn: in 65,536 steps through the box of all frames, its normal on an octahedron whose lower half
// is folded out around the upper one.
struct DrawnCorner {
    std::array<uint16_t, 3> place;
    std::array<int8_t, 2> normal;
};
struct CornerBox {
    Vector4 low, step; // in the engine's axes

    DrawnCorner Pack(const ModelVertex& vertex) const;
};

// The frames of a model as its file holds them: four bytes for each vertex.
class PackedFrames {
public:
    // The frames with `vertexCount` vertices each begin `frameSize` bytes apart. Throws DamagedFile.
    PackedFrames(std::span<const std::byte> frames, int32_t frameCount, size_t frameSize, int32_t vertexCount);

    int32_t Count() const { return frameCount; }
    Vector3 Place(int32_t frame, int32_t vertex) const; // in the game's axes
    void Unpack(int32_t frame, std::vector<ModelVertex>& vertices) const;
    CornerBox Box() const;

private:
    struct Vertex {
        uint8_t x, y, z, normal;
    };
    struct Scale {
        Vector3 scale, translate;
        Vector3 Place(Vertex v) const {
            return {v.x * scale.x + translate.x, v.y * scale.y + translate.y, v.z * scale.z + translate.z};
        }
    };

    int32_t frameCount, vertexCount;
    std::vector<Scale> scales;    // by frame
    std::vector<Vertex> vertices; // of all frames
};

// Each corner is a vertex of the packed frames, and three of them make a triangle.
struct ModelCorners {
    std::vector<int32_t> vertices;
    std::vector<int32_t> triangles;
    bool hasSmoothNormals = false; // found from the triangles instead of read
};

// Holds a `CornerBox` and the corners of all frames, frame after frame, as soon as somebody draws them.
using FramesSource = std::function<std::shared_ptr<const PackedFrames>()>;
std::shared_ptr<engine::GraphicsBuffer> MakeCornerBuffer(FramesSource source, int32_t frameCount, ModelCorners corners);
