/*
 * Keeps the texels of a picture, or a function that makes them on demand. Load reads just the
 * header of a file, for the size, and leaves the rest to such a function; Pixels runs it when
 * there are no texels, and ForgetPixels drops them again. Texels written by code end this cycle,
 * because nothing could make them anew.
 */
#include "engine/drawing/Texture2D.h"

#include "engine/drawing/Picture.h"
#include "engine/Resources.h"
#include "foundation/Log.h"

#include <algorithm>
#include <cstring>
#include <exception>
#include <stdexcept>
#include <utility>

namespace engine {

// Bytes in a texel: a 2 by 2 picture takes 4 as Alpha8, 16 as RGBA32 and 64 as RGBAFloat.
static size_t TexelSize(TextureFormat format) {
    return format == TextureFormat::Alpha8 ? 1 : format == TextureFormat::RGBAFloat ? 16 : 4;
}

Texture2D::Texture2D(int width, int height, TextureFormat format, bool mipChain)
    : Texture(width, height), format(format), mipChain(mipChain),
      pixels(static_cast<size_t>(width) * height * TexelSize(format)) {}

// Whatever goes wrong, the result has the size that was promised when the header was read: a
// failure is logged and gives half-transparent grey.
static std::vector<uint8_t> ReadTexels(const std::string& file, int width, int height) {
    try {
        Picture picture =
            Picture::Decode(Resources::ReadFile(file).value_or(std::vector<std::byte>{}), FirstRow::Lowest);
        if (picture.width != width || picture.height != height) throw std::runtime_error("its size has changed");
        return std::move(picture.texels);
    } catch (const std::exception& error) {
        LogError("{}: {}", file, error.what());
        return std::vector<uint8_t>(static_cast<size_t>(width) * height * 4, 127);
    }
}

std::shared_ptr<Texture2D> Texture2D::Load(const std::string& path) {
    const std::string file = path + ".png";
    const auto header = Resources::ReadFile(file, Picture::HeaderSize);
    if (!header) return nullptr;
    const Picture size = Picture::DecodeSize(*header);
    // Copies the name and size, because it runs long after Load has returned.
    const auto read = [file, size] { return ReadTexels(file, size.width, size.height); };
    return MakeLater(size.width, size.height, read, true);
}

std::shared_ptr<Texture2D> Texture2D::MakeLater(int width, int height, Maker make, bool mipChain) {
    // Made with no size, so that the constructor reserves no texels. Their absence is what lets
    // Pixels call the maker.
    auto texture = std::make_shared<Texture2D>(0, 0, TextureFormat::RGBA32, mipChain);
    texture->width = width;
    texture->height = height;
    texture->make = std::move(make);
    return texture;
}

std::span<const std::byte> Texture2D::Pixels() const {
    // Changes a const object without a lock, so two threads must not ask the same picture at once.
    if (pixels.empty() && make) pixels = make();
    return std::as_bytes(std::span(pixels));
}

void Texture2D::ForgetPixels() const {
    if (make) pixels = std::vector<uint8_t>(); // `{}` would keep the room
}

void Texture2D::CopyPixels(std::span<const std::byte> bytes) {
    // Makes the old texels first, for those that `bytes` doesn't reach: 8 bytes for a 2 by 2
    // RGBA32 picture replace two texels and leave two.
    Pixels();
    // From here on ForgetPixels keeps the texels; otherwise the maker would later bring back the
    // old ones.
    make = nullptr;
    const size_t count = std::min(bytes.size(), pixels.size());
    if (count > 0) std::memcpy(pixels.data(), bytes.data(), count);
}

} // namespace engine
