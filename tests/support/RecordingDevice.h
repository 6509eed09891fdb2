/*
 * Takes the place of a drawing device and turns each draw call into an entry of a list, stamped
 * with the render target that was set last before it.
 */
#pragma once

#include "engine/drawing/Graphics.h"

#include <vector>

// Notes the draws instead of making them: what is drawn, in which order, with which pass.
class RecordingDevice : public engine::GraphicsDevice {
public:
    struct Draw {
        // Points at the caller's own object, as mesh does, so both must still live when a test
        // looks at them.
        const engine::Material* material = nullptr;
        int pass = 0;
        const engine::Mesh* mesh = nullptr; // none: drawn from buffers
        int indexCount = 0;
        engine::RenderTarget target;
    };
    std::vector<Draw> draws;

    void SetRenderTarget(const engine::RenderTarget& newTarget) override { target = newTarget; }
    void DrawMesh(const engine::Material& material, int pass, const engine::Mesh& mesh,
                  std::span<const engine::IndexRange> parts) override {
        // Parts of 36 and 12 indices give one entry with 48.
        int indexCount = 0;
        for (const engine::IndexRange& part : parts)
            indexCount += part.count;
        draws.push_back({&material, pass, &mesh, indexCount, target});
    }
    void DrawIndexed(const engine::Material& material, int pass, const engine::GraphicsBuffer&,
                     int indexCount) override {
        draws.push_back({&material, pass, nullptr, indexCount, target});
    }
    std::vector<float> ReadPixels(const engine::RenderTexture&) override { return {}; }

private:
    engine::RenderTarget target;
};
