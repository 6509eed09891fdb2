#pragma once

#include "engine/drawing/Graphics.h"

#include <set>

namespace engine {

class Texture2D;

// Stands in for the device, draws nothing, and learns from the draws what pictures and buffers they need.
class Preparation : public GraphicsDevice {
public:
    Preparation() : device(*Graphics::Device()) { Graphics::SetDevice(this); }
    ~Preparation() override { Graphics::SetDevice(&device); }

    // Has threads read and unpack what the device doesn't have yet, and hands it over piece by piece.
    void Finish();

    void SetRenderTarget(const RenderTarget&) override {}
    void DrawMesh(const Material& material, int pass, const Mesh& mesh, std::span<const IndexRange> parts) override;
    void DrawIndexed(const Material& material, int pass, const GraphicsBuffer& indices, int indexCount) override;
    bool IsSoftware() const override { return device.IsSoftware(); }
    std::vector<float> ReadPixels(const RenderTexture&) override { return {}; }

private:
    void AddNeedsOf(const Material& material);

    GraphicsDevice& device;
    std::set<const Texture2D*> pictures;
    std::set<const GraphicsBuffer*> buffers;
};

} // namespace engine
