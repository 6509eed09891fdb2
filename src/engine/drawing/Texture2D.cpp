#include "engine/drawing/Texture2D.h"

#include "engine/drawing/Picture.h"
#include "engine/Resources.h"
#include "foundation/Log.h"

#include <algorithm>
#include <cstring>
#include <exception>
#include <stdexcept>
#include <string_view>
#include <utility>

namespace engine {

Texture2D::Texture2D(int width, int height, TextureFormat format, bool mipChain)
    : Texture(width, height), format(format), mipChain(mipChain),
      pixels(static_cast<size_t>(width) * height * (format == TextureFormat::RGBAFloat ? 16 : 4)) {}

std::shared_ptr<Texture2D> Texture2D::Load(const std::string& path) {
    for (const std::string_view ending : {".png", ".full.png"}) {
        const std::string file = path + std::string(ending);
        const auto header = Resources::ReadFile(file, Picture::HeaderSize);
        if (!header) continue;
        const Picture size = Picture::DecodeSize(*header);
        auto texture = std::make_shared<Texture2D>(0, 0, TextureFormat::RGBA32, ending == ".png");
        texture->width = size.width;
        texture->height = size.height;
        texture->file = file;
        return texture;
    }
    return nullptr;
}

std::span<const std::byte> Texture2D::Pixels() const {
    if (pixels.empty() && !file.empty()) {
        try {
            Picture picture =
                Picture::Decode(Resources::ReadFile(file).value_or(std::vector<std::byte>{}), FirstRow::Lowest);
            if (picture.width != width || picture.height != height) throw std::runtime_error("its size has changed");
            pixels = std::move(picture.texels);
        } catch (const std::exception& error) {
            LogError("{}: {}", file, error.what());
            pixels.assign(static_cast<size_t>(width) * height * 4, 127);
        }
    }
    return std::as_bytes(std::span(pixels));
}

void Texture2D::ForgetPixels() const {
    if (!file.empty()) pixels = {};
}

void Texture2D::CopyPixels(std::span<const std::byte> bytes) {
    Pixels();
    file.clear();
    const size_t count = std::min(bytes.size(), pixels.size());
    if (count > 0) std::memcpy(pixels.data(), bytes.data(), count);
}

} // namespace engine
