/*
 * Creates the textures a frame passes through, sizes them and binds them in the groups that the
 * passes draw into. The constructor only fixes formats; Recreate gives the sizes and has to run
 * before anything is bound. Light views are kept apart, one set per size, and SetLightViewSize
 * chooses the set that the other light methods then use.
 */
#include "render/targets/RenderTargets.h"

#include "engine/drawing/Graphics.h"
#include "engine/drawing/RenderTexture.h"

#include <algorithm>

using engine::Graphics;
using engine::RenderTextureFormat;

// Normals need the half-float default as well, because their components can be negative.
static RenderTextureFormat FormatOf(ScreenTarget target) {
    switch (target) {
    case ScreenTarget::Distance: return RenderTextureFormat::RFloat;
    case ScreenTarget::Colour:
    case ScreenTarget::Occlusion:
    case ScreenTarget::OcclusionScratch: return RenderTextureFormat::ARGB32;
    default: return RenderTextureFormat::ARGBHalf; // with room above 1
    }
}

static int ShrinkOf(ScreenTarget target) {
    switch (target) {
    case ScreenTarget::Occlusion:
    case ScreenTarget::OcclusionScratch: return 2;
    case ScreenTarget::GlowQuarter: return 4;
    case ScreenTarget::GlowEighth:
    case ScreenTarget::GlowEighthScratch: return 8;
    default: return 1;
    }
}

RenderTargets::RenderTargets()
    : depth(std::make_shared<engine::RenderTexture>(
          engine::RenderTextureDescriptor{.colourFormat = RenderTextureFormat::Depth})) {
    for (size_t i = 0; i < screen.size(); ++i)
        screen[i] = std::make_shared<engine::RenderTexture>(
            engine::RenderTextureDescriptor{.colourFormat = FormatOf(static_cast<ScreenTarget>(i))});
}
RenderTargets::~RenderTargets() = default;

void RenderTargets::Recreate(int newWidth, int newHeight, bool glows) {
    // hasGlow starts as true to match the half-float pictures of the constructor. The new textures
    // have no size yet, so this must stay ahead of the loop below. Whoever still holds a pointer
    // from GetTexture keeps the old texture and has to ask again.
    if (glows != hasGlow) {
        const auto format = glows ? RenderTextureFormat::ARGBHalf : RenderTextureFormat::ARGB32;
        for (const ScreenTarget target : {ScreenTarget::Picture, ScreenTarget::PictureCopy})
            screen[static_cast<size_t>(target)] =
                std::make_shared<engine::RenderTexture>(engine::RenderTextureDescriptor{.colourFormat = format});
        hasGlow = glows;
    }
    width = newWidth;
    height = newHeight;
    depth->SetSize(width, height);
    for (size_t i = 0; i < screen.size(); ++i) {
        const int shrink = ShrinkOf(static_cast<ScreenTarget>(i));
        // Whole division can reach zero, which is no valid size: a frame 6 wide gives 6 / 8 = 0
        // for GlowEighth and is raised to 1.
        screen[i]->SetSize(std::max(width / shrink, 1), std::max(height / shrink, 1));
    }
}

// The numbers 0 to 3 are Colour, Light, Normal and Distance, so these must remain the first four
// of ScreenTarget, in the order in which the opaque shaders write them.
void RenderTargets::BindScene(bool withPlaces) const {
    engine::RenderTarget scene{.colours = {screen[0].get(), screen[1].get()}, .depth = depth.get()};
    if (withPlaces) scene.colours = {screen[0].get(), screen[1].get(), screen[2].get(), screen[3].get()};
    Graphics::SetRenderTarget(scene);
}

// Without the copy, the second colour slot is null. The depth is the one the scene was drawn with,
// so what is drawn onto the picture can still be hidden by opaque things.
void RenderTargets::BindPicture(bool withCopy) const {
    const engine::RenderTexture* copy = withCopy ? GetTexture(ScreenTarget::PictureCopy).get() : nullptr;
    Graphics::SetRenderTarget({.colours = {GetTexture(ScreenTarget::Picture).get(), copy}, .depth = depth.get()});
}

void RenderTargets::BindLight() const {
    Graphics::SetRenderTarget({.colours = {GetTexture(ScreenTarget::Light).get()}, .depth = depth.get()});
}

void RenderTargets::BindTarget(ScreenTarget target) const {
    Graphics::SetRenderTarget(GetTexture(target).get());
}

void RenderTargets::SetLightViewSize(int size) {
    const auto make = [size](RenderTextureFormat format, engine::TextureDimension dimension = {}) {
        return std::make_shared<engine::RenderTexture>(engine::RenderTextureDescriptor{
            .width = size, .height = size, .colourFormat = format, .dimension = dimension});
    };
    constexpr auto nearness = RenderTextureFormat::RGFloat;
    LightTargets& targets = lights[size];
    // An entry just added by the lookup has null pointers, which tells that its textures are still
    // to be made. Later calls with the same size find them again.
    if (!targets.view)
        targets = {make(nearness), make(nearness), make(nearness, engine::TextureDimension::Cube),
                   make(RenderTextureFormat::Depth)};
    light = targets;
}

// Needs an earlier SetLightViewSize, as the pointers in light are null until then.
void RenderTargets::BindLightView() const {
    Graphics::SetRenderTarget({.colours = {light.view.get()}, .depth = light.depth.get()});
}

engine::RenderTarget RenderTargets::LightCubeFace(int face) const {
    return {.colours = {light.cube.get()}, .cubeFace = face};
}
