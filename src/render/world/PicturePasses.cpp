/*
 * Turns what the geometry passes have left in the targets into the final picture. DrawOcclusion
 * reads normals and distances and fills the occlusion target, which Resolve joins with colour and
 * light. DrawGlow then takes the brightest parts of the picture, shrinks and blurs them and adds
 * them back. DrawToScreen comes last and applies the settings and the player's tints. The steps
 * hand their results on through the frame's targets, so their order matters.
 */
#include "render/world/PicturePasses.h"

#include "assets/settings/DisplaySettings.h"
#include "engine/drawing/Graphics.h"
#include "engine/drawing/RenderTexture.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/PlayerRecord.h"
#include "render/post/BlurEffect.h"
#include "render/ShaderProperties.h"
#include "render/world/Frame.h"
#include "render/world/MaterialSet.h"

#include <algorithm>

using engine::Graphics;
using engine::Material;
using namespace WorldShaders;

namespace {

Vector4 TexelSize(const engine::Texture& texture) {
    return {1 / static_cast<float>(texture.Width()), 1 / static_cast<float>(texture.Height()), 0, 0};
}

// By rows: what of red, green and blue makes the new red, green and blue.
Matrix4x4 FilterFromRows(Vector3 red, Vector3 green, Vector3 blue) {
    // The matrix is built from columns, so the rows are turned over here: the 0.769 of sepia,
    // green's part in the new red, lands at the top of the second column.
    return Matrix4x4::FromColumns({red.x, green.x, blue.x, 0}, {red.y, green.y, blue.y, 0}, {red.z, green.z, blue.z, 0},
                                  {});
}

Matrix4x4 ColourFilter(int32_t choice) {
    // The weights add up to 1, so white stays white.
    constexpr Vector3 grey{0.299f, 0.587f, 0.114f};
    switch (choice) {
    case 1:
        return FilterFromRows({0.393f, 0.769f, 0.189f}, {0.349f, 0.686f, 0.168f}, {0.272f, 0.534f, 0.131f}); // sepia
    case 2: return FilterFromRows(grey, grey, grey);
    case 3: return FilterFromRows({0.8f, 0, 0}, {0, 1.2f, 0}, {0, 0, 0.8f}); // greenish
    // A choice outside 1 to 3 leaves the colours as they are.
    default: return FilterFromRows({1, 0, 0}, {0, 1, 0}, {0, 0, 1});
    }
}

} // namespace

void PicturePasses::DrawOcclusion(const Frame& frame) {
    const bool isCoarse = DisplayOptions().cornerShading == 1;
    Material& material = frame.Begin(frame.materials->occlusion);
    material.SetTexture(ShaderProperty::NormalTexture, frame.targets.GetTexture(ScreenTarget::Normal));
    material.SetTexture(ShaderProperty::DistanceTexture, frame.targets.GetTexture(ScreenTarget::Distance));
    frame.targets.BindTarget(ScreenTarget::Occlusion);
    frame.Fill(material, isCoarse ? OcclusionPass::Coarse : OcclusionPass::Fine);
    // fewer samples need more smoothing
    Blur().Blur(frame.targets.GetTexture(ScreenTarget::Occlusion),
                frame.targets.GetTexture(ScreenTarget::OcclusionScratch), isCoarse ? 4 : 2, BlurKernel::Narrow);
}

// Binds no target, so the caller must have bound the one that is to receive the picture.
void PicturePasses::Resolve(const Frame& frame) {
    Material& material = frame.Begin(frame.materials->resolve);
    material.SetTexture(ShaderProperty::MainTexture, frame.targets.GetTexture(ScreenTarget::Colour));
    material.SetTexture(ShaderProperty::LightTexture, frame.targets.GetTexture(ScreenTarget::Light));
    material.SetTexture(ShaderProperty::OcclusionTexture, frame.targets.GetTexture(ScreenTarget::Occlusion));
    // Occluded and FilmTone are offsets that add up to the number of the pass for both. UsualGamma
    // has no such mixtures and serves only when neither applies.
    int pass = ResolvePass::Usual;
    if (frame.HasOcclusion()) pass += ResolvePass::Occluded;
    if (frame.HasFilmTone()) pass += ResolvePass::FilmTone;
    if (pass == ResolvePass::Usual && Frame::HasUsualGamma()) pass = ResolvePass::UsualGamma;
    frame.Fill(material, pass);
}

void PicturePasses::DrawGlow(const Frame& frame) {
    Material& material = frame.materials->glow;
    // The texel size is that of the source, since the shader steps through the texture it reads
    // and not through the target.
    const auto shrink = [&](ScreenTarget from, ScreenTarget to, int pass) {
        material.SetTexture(ShaderProperty::SourceTexture, frame.targets.GetTexture(from));
        material.SetVector(ShaderProperty::Direction, TexelSize(*frame.targets.GetTexture(from)));
        frame.targets.BindTarget(to);
        frame.Fill(material, pass);
    };
    shrink(ScreenTarget::Picture, ScreenTarget::GlowQuarter, GlowPass::ShrinkBrightest);
    shrink(ScreenTarget::GlowQuarter, ScreenTarget::GlowEighth, GlowPass::Shrink);
    Blur().Blur(frame.targets.GetTexture(ScreenTarget::GlowEighth),
                frame.targets.GetTexture(ScreenTarget::GlowEighthScratch), 1, BlurKernel::Wide);
    // By now the picture has been read, so it can be the target; this pass adds the glow to it.
    shrink(ScreenTarget::GlowEighth, ScreenTarget::Picture, GlowPass::Add);
}

void PicturePasses::DrawToScreen(const Frame& frame, const PlayerCharacter& player) {
    const DisplaySettings& options = DisplayOptions();
    Material& material = frame.materials->composite;
    material.SetTexture(ShaderProperty::SourceTexture, frame.targets.GetTexture(ScreenTarget::Picture));
    // Contrast from -1 to 1 becomes a factor from 0.5 to 1.5, brightness an offset from -0.25 to
    // 0.25. A contrast of 0.5 gives 1.25.
    material.SetVector(ShaderProperty::ContrastAndBrightness, {1 + std::clamp(options.contrast, -1.0f, 1.0f) / 2,
                                                               std::clamp(options.brightness, -1.0f, 1.0f) / 4, 0, 0});
    const Colour &tint = player.Record().viewState.blend, &hurt = player.Record().viewState.hurtBlend;
    material.SetVector(ShaderProperty::ScreenBlend, tint);
    material.SetVector(ShaderProperty::HurtBlend, hurt);
    material.SetMatrix(ShaderProperty::ColourFilter, ColourFilter(options.colourFilter));
    int pass = Graphics::Device()->IsSoftware() ? CompositePass::Quick : CompositePass::AsItIs;
    // Either setting being other than 0 replaces the choice above, even the quick pass of a
    // machine without a graphics card.
    if (options.brightness != 0 || options.contrast != 0) pass = CompositePass::Adjusted;
    // The tints go over the picture in a second fill, which is left out while both are fully
    // transparent.
    const auto show = [&] {
        frame.Fill(material, pass);
        if (tint.a > 0 || hurt.a > 0) frame.Fill(material, CompositePass::Tint);
    };
    // No target means the screen itself.
    Graphics::SetRenderTarget(nullptr);
    show();
    if (Game().pausePicture != PausePicture::Asked) return;
    // The menus get their picture by the same two fills, so it has the same filter and tints.
    // Marking it as taken keeps the next frame from making it again.
    Graphics::SetRenderTarget(&Blur().BeginPausedFrame(frame.targets.Width(), frame.targets.Height()));
    show();
    Game().pausePicture = PausePicture::Taken;
}
