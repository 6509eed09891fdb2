#include "engine/drawing/Texture2D.h"

#include <algorithm>

namespace engine {

Texture2D::Texture2D(int width, int height, TextureFormat format, bool mipChain)
    : Texture(width, height), format(format), mipChain(mipChain),
      pixels(static_cast<size_t>(width) * height * (format == TextureFormat::RGBAFloat ? 16 : 4)) {}

void Texture2D::CopyPixels(std::span<const std::byte> bytes) {
    std::ranges::copy(bytes.first(std::min(bytes.size(), pixels.size())), pixels.begin());
}

} // namespace engine
