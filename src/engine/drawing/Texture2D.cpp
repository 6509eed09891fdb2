#include "engine/drawing/Texture2D.h"

#include "engine/drawing/Picture.h"
#include "engine/Resources.h"

#include <algorithm>
#include <cstring>

namespace engine {

Texture2D::Texture2D(int width, int height, TextureFormat format, bool mipChain)
    : Texture(width, height), format(format), mipChain(mipChain),
      pixels(static_cast<size_t>(width) * height * (format == TextureFormat::RGBAFloat ? 16 : 4)) {}

std::shared_ptr<Texture2D> Texture2D::Load(const std::string& path) {
    auto file = Resources::ReadFile(path + ".png");
    const bool mayShrink = file.has_value();
    if (!file) file = Resources::ReadFile(path + ".tga");
    if (!file) return nullptr;
    const Picture picture = Picture::Decode(*file);
    auto texture = std::make_shared<Texture2D>(picture.width, picture.height, TextureFormat::RGBA32, mayShrink);
    const size_t rowSize = static_cast<size_t>(picture.width) * 4;
    for (int y = 0; y < picture.height; ++y)
        std::memcpy(&texture->pixels[rowSize * (picture.height - 1 - y)], &picture.texels[rowSize * y], rowSize);
    return texture;
}

void Texture2D::CopyPixels(std::span<const std::byte> bytes) {
    std::ranges::copy(bytes.first(std::min(bytes.size(), pixels.size())), pixels.begin());
}

} // namespace engine
