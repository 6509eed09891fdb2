#pragma once

#include "engine/drawing/Material.h"
#include "engine/drawing/RenderTexture.h"
#include "foundation/Service.h"

#include <array>
#include <cstdint>
#include <memory>

namespace engine {
class Mesh;
struct RenderTarget;
} // namespace engine

// A row of taps on each side of a texel, in texels. Each lies between two texels and stands for both.
struct BlurKernel {
    int taps = 0; // the middle one included
    std::array<float, 8> offsets{}, weights{};

    // Nearly a bell curve: the binomial numbers of the order, which is even.
    BlurKernel(int order, int taps);

    static const BlurKernel Slight, Narrow, Wide;
};

// Softens pictures, among them the frozen one behind menus.
class BlurEffect {
public:
    BlurEffect();
    ~BlurEffect();

    using Target = std::shared_ptr<engine::RenderTexture>;

    // Blurs a picture by way of another one of its size, in place or into the result.
    void Blur(const Target& picture, const Target& scratch, int rounds, const BlurKernel& kernel,
              const engine::RenderTarget* result = nullptr);
    // Into the target that is bound.
    void Copy(std::shared_ptr<engine::Texture> source);

    // What the frozen frame is drawn into.
    const engine::RenderTexture& BeginPausedFrame(int width, int height);
    // One more step, each stronger than the last.
    void BlurOnUpdate(int32_t step);
    void PresentPausedFrame();

private:
    engine::Material material;
    std::unique_ptr<engine::Mesh> quad;
    Target pausedFrame, pausedScratch;
};

inline BlurEffect& Blur() {
    return The<BlurEffect>();
}
