#pragma once

#include "engine/drawing/Graphics.h"

namespace engine {

// Notes the draws instead of making them: for tests of what is drawn, in which order, with which pass.
class RecordingDevice : public GraphicsDevice {
public:
    struct Draw {
        const Material* material = nullptr;
        int pass = 0;
        const Mesh* mesh = nullptr; // none: drawn from buffers
        int indexCount = 0;
        RenderTarget target;
    };
    std::vector<Draw> draws;

    void SetRenderTarget(const RenderTarget& newTarget) override { target = newTarget; }
    void DrawMesh(const Material& material, int pass, const Mesh& mesh, std::span<const IndexRange> parts) override;
    void DrawIndexed(const Material& material, int pass, const GraphicsBuffer& indices, int indexCount) override;
    std::vector<float> ReadPixels(const RenderTexture&) override { return {}; }

private:
    RenderTarget target;
};

} // namespace engine
