#pragma once

#include "foundation/Matrix4x4.h"

#include <array>
#include <memory>
#include <span>
#include <vector>

namespace engine {

class GraphicsBuffer;
class Material;
class Mesh;
class RenderTexture;
class Texture;

// What draws go into: up to four colour targets and a depth buffer. All empty: the frame itself.
struct RenderTarget {
    std::array<const RenderTexture*, 4> colours{};
    const RenderTexture* depth = nullptr;
    int cubeFace = -1; // of the first colour target: +x, -x, +y, -y, +z, -z

    friend bool operator==(const RenderTarget&, const RenderTarget&) = default;
};

struct IndexRange {
    int first = 0, count = 0;
};

// The side that carries draws out.
class GraphicsDevice {
public:
    virtual ~GraphicsDevice() = default;

    // Clears nothing and makes the whole target the place to draw.
    virtual void SetRenderTarget(const RenderTarget& target) = 0;
    virtual void DrawMesh(const Material& material, int pass, const Mesh& mesh, std::span<const IndexRange> parts) = 0;
    virtual void DrawIndexed(const Material& material, int pass, const GraphicsBuffer& indices, int indexCount) = 0;
    // Takes over now what it would otherwise ask for when it is first drawn with.
    virtual void Fetch(const Texture&) {}
    virtual void Fetch(const GraphicsBuffer&) {}
    // Without a graphics card; many pixels take long.
    virtual bool IsSoftware() const { return false; }
    // Four floats for each texel, the top row first; nothing when the device has no picture.
    virtual std::vector<float> ReadPixels(const RenderTexture& texture) = 0;
};

// Immediate drawing: each call takes things as they stand at that moment. Without a device nothing happens.
class Graphics {
public:
    static void SetDevice(GraphicsDevice* newDevice) { device = newDevice; }
    static GraphicsDevice* Device() { return device; }

    static void SetRenderTarget(const RenderTarget& target);
    // One colour target without depth; none: the frame.
    static void SetRenderTarget(const RenderTexture* texture) { SetRenderTarget(RenderTarget{.colours = {texture}}); }

    // With a pass of the material's shader: the whole mesh, or parts of it.
    static void DrawMesh(const Material& material, int pass, const Mesh& mesh);
    static void DrawMesh(const Material& material, int pass, const Mesh& mesh, std::span<const IndexRange> parts);
    // What the shader makes of the indices and the material's buffers.
    static void DrawIndexed(const Material& material, int pass, const GraphicsBuffer& indices, int indexCount);

    // A projection as the device wants it: depth 1 at the near plane and 0 at the far one, which keeps floats exact at
    // a distance.
    static Matrix4x4 ProjectionForDevice(const Matrix4x4& projection);

private:
    static inline GraphicsDevice* device = nullptr;
};

} // namespace engine
