/*
 * Keeps the size in the texture and in its descriptor equal, and drops the device's object when
 * that size changes.
 */
#include "engine/drawing/RenderTexture.h"

namespace engine {

RenderTexture::RenderTexture(const RenderTextureDescriptor& descriptor)
    : Texture(descriptor.width, descriptor.height), descriptor(descriptor) {
    SetWrapMode(TextureWrapMode::Clamp);
}

void RenderTexture::Release() {
    device.object.reset();
}

void RenderTexture::SetSize(int newWidth, int newHeight) {
    // An unchanged size keeps the object, and with it what was drawn.
    if (newWidth == width && newHeight == height) return;
    Release();
    descriptor.width = width = newWidth;
    descriptor.height = height = newHeight;
}

} // namespace engine
