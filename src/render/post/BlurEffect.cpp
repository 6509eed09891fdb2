/*
 * Blurs pictures by drawing a full-screen quad with weighted taps, first along x into a scratch
 * target, then along y into the picture or a result. The kernels are worked out once from binomial
 * numbers. For the frozen frame the order is: BeginPausedFrame sizes both textures, the caller
 * draws into the one returned, BlurOnUpdate softens it in place, and PresentPausedFrame puts it on
 * the screen.
 */
#include "render/post/BlurEffect.h"

#include "engine/drawing/Graphics.h"
#include "engine/drawing/Mesh.h"
#include "render/ShaderProperties.h"
#include "render/shaders/WorldShaders.h"
#include "render/world/BuiltInMeshes.h"

#include <vector>

using engine::Graphics;
using engine::RenderTexture;

// The last tap reads row entry 2 * (taps - 1), so that must not exceed order / 2, and taps must
// not exceed the 8 places of the arrays. Here these are 2 of 2, 6 of 7 and 10 of 10; Narrow leaves
// out its outermost number, a 1.
const BlurKernel BlurKernel::Slight(4, 2);
const BlurKernel BlurKernel::Narrow(14, 4);
const BlurKernel BlurKernel::Wide(20, 6);

// Row `order` of Pascal's triangle from its middle on.
static std::vector<float> HalfBinomialRow(int order) {
    std::vector<float> row;
    double value = 1;
    for (int k = 0; k <= order; ++k) {
        if (k >= order / 2) row.push_back(static_cast<float>(value));
        // Steps from one binomial number to the next: for order 4 the values are 1, 4, 6, 4, 1,
        // and the row keeps 6, 4, 1.
        value = value * (order - k) / (k + 1);
    }
    return row;
}

BlurKernel::BlurKernel(int order, int taps) : taps(taps) {
    const std::vector<float> row = HalfBinomialRow(order);
    float total = weights[0] = row[0];
    for (int i = 1; i < taps; ++i) {
        const int near = 2 * i - 1;
        weights[i] = row[near] + row[near + 1];
        // With linear filtering one tap reads two texels in the right shares. For Slight the
        // numbers 4 and 1 give weight 5 at offset 1 + 1/5 = 1.2.
        offsets[i] = static_cast<float>(near) + row[near + 1] / weights[i];
        total += 2 * weights[i];
    }
    // Side taps count twice, once for each side, so the picture keeps its brightness: Slight has 6
    // + 2 * 5 = 16. Unused places stay 0.
    for (float& weight : weights)
        weight /= total;
}

BlurEffect::BlurEffect()
    : material(WorldShaders::blur), quad(BuildFullScreenQuad()),
      pausedFrame(std::make_shared<RenderTexture>(engine::RenderTextureDescriptor{})),
      pausedScratch(std::make_shared<RenderTexture>(engine::RenderTextureDescriptor{})) {}
BlurEffect::~BlurEffect() = default;

void BlurEffect::Blur(const Target& picture, const Target& scratch, int rounds, const BlurKernel& kernel,
                      const engine::RenderTarget* result) {
    const auto draw = [&](const Target& source, const engine::RenderTarget& target, Vector4 direction) {
        Graphics::SetRenderTarget(target);
        material.SetTexture(ShaderProperty::SourceTexture, source);
        material.SetVector(ShaderProperty::Direction, direction);
        Graphics::DrawMesh(material, WorldShaders::BlurPass::OneDirection, *quad);
    };
    material.SetFloatArray(ShaderProperty::Offsets, kernel.offsets);
    material.SetFloatArray(ShaderProperty::Weights, kernel.weights);
    material.SetInteger(ShaderProperty::TapCount, kernel.taps);
    for (int i = 0; i < rounds; ++i) {
        const bool isLast = i + 1 == rounds;
        // One texel of the picture as a step in texture coordinates, which turns the kernel's
        // offsets from texels into these.
        draw(picture, {{scratch.get()}}, {1 / static_cast<float>(picture->Width()), 0, 0, 0});
        // With a result, the picture keeps what the round before the last left in it. With no
        // rounds nothing is drawn, not even into the result.
        draw(scratch, isLast && result ? *result : engine::RenderTarget{{picture.get()}},
             {0, 1 / static_cast<float>(picture->Height()), 0, 0});
    }
}

void BlurEffect::Copy(std::shared_ptr<engine::Texture> source) {
    material.SetTexture(ShaderProperty::SourceTexture, std::move(source));
    Graphics::DrawMesh(material, WorldShaders::BlurPass::Copy, *quad);
}

const RenderTexture& BlurEffect::BeginPausedFrame(int width, int height) {
    pausedFrame->SetSize(width, height);
    pausedScratch->SetSize(width, height);
    return *pausedFrame;
}

void BlurEffect::BlurOnUpdate(int32_t step) {
    // The step is the number of rounds, and they add to a frame already blurred: steps 1, 2 and 3
    // make 6 rounds.
    Blur(pausedFrame, pausedScratch, step, BlurKernel::Narrow);
}

void BlurEffect::PresentPausedFrame() {
    Graphics::SetRenderTarget(nullptr);
    Copy(pausedFrame);
}
