#pragma once

#include "engine/drawing/Texture.h"

namespace engine {

enum class RenderTextureFormat { ARGB32, ARGBHalf, RGFloat, RFloat, Depth }; // depth comes with a stencil
enum class TextureDimension { Tex2D, Cube };

struct RenderTextureDescriptor {
    int width = 1, height = 1;
    RenderTextureFormat colourFormat = RenderTextureFormat::ARGB32;
    TextureDimension dimension = TextureDimension::Tex2D;
};

// What is drawn into. Its top row lies at v = 0. It takes memory only when it is first drawn into or sampled.
class RenderTexture : public Texture {
public:
    explicit RenderTexture(const RenderTextureDescriptor& descriptor);

    const RenderTextureDescriptor& Descriptor() const { return descriptor; }
    // Gives its memory back; a new size holds from the next creation on.
    void Release();
    void SetSize(int newWidth, int newHeight);

private:
    RenderTextureDescriptor descriptor;
};

} // namespace engine
