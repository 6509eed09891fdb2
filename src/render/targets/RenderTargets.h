#pragma once

#include <array>
#include <map>
#include <memory>

namespace engine {
class RenderTexture;
struct RenderTarget;
} // namespace engine

// What a frame is drawn into before it is a picture. Opaque things fill the first four; lights add to Light; the
// resolve makes Picture of them, which everything translucent is drawn onto.
enum class ScreenTarget {
    Colour,      // and how strongly it glows
    Light,       // 1: full
    Normal,      // toward the viewer's side
    Distance,    // straight ahead from the eye
    Picture,     // the resolved frame; what exceeds 1 glows
    PictureCopy, // without what is translucent, which refracts it
    Occlusion,   // the share of light that corners keep, at half the frame's size
    OcclusionScratch,
    GlowQuarter, // of the frame's size
    GlowEighth,
    GlowEighthScratch,
    Count,
};

// Owns the targets. They take memory when they are first drawn into.
class RenderTargets {
public:
    RenderTargets();
    ~RenderTargets();

    // For a new size of the frame, and whether it has room for what exceeds full light; nothing when it is so already.
    void Recreate(int width, int height, bool glows);
    int Width() const { return width; }
    int Height() const { return height; }

    const std::shared_ptr<engine::RenderTexture>& GetTexture(ScreenTarget target) const {
        return screen[static_cast<size_t>(target)];
    }

    // The four targets of opaque things, with depth; or only the first two, when nothing reads normals and places.
    void BindScene(bool withPlaces) const;
    // The resolved picture with depth, alone or together with its copy.
    void BindPicture(bool withCopy) const;
    void BindLight() const;
    // Without depth.
    void BindTarget(ScreenTarget target) const;

    // What a light sees: in one direction, and six such views in the faces of a cube. Each size has targets
    // of its own, since the lights of one frame need several.
    void SetLightViewSize(int size);
    void BindLightView() const;
    engine::RenderTarget LightCubeFace(int face) const;
    const std::shared_ptr<engine::RenderTexture>& LightView() const { return light.view; }
    const std::shared_ptr<engine::RenderTexture>& LightScratch() const { return light.scratch; }
    const std::shared_ptr<engine::RenderTexture>& LightCube() const { return light.cube; }

private:
    struct LightTargets {
        std::shared_ptr<engine::RenderTexture> view, scratch, cube, depth;
    };

    std::array<std::shared_ptr<engine::RenderTexture>, static_cast<size_t>(ScreenTarget::Count)> screen;
    std::shared_ptr<engine::RenderTexture> depth;
    std::map<int, LightTargets> lights; // by size
    LightTargets light;                 // those in use
    int width = 0, height = 0;
    bool hasGlow = true;
};
