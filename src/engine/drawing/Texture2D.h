#pragma once

#include "engine/drawing/Texture.h"

#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <vector>

namespace engine {

// The order of the letters is that of the bytes or floats of a texel. One with nothing but alpha is white.
enum class TextureFormat { Alpha8 = 1, RGBA32 = 4, ARGB32 = 5, RGBAFloat = 20 };

// A picture made of texels, its first row at v = 0.
class Texture2D : public Texture {
public:
    Texture2D(int width, int height, TextureFormat format, bool mipChain = false);
    // The picture `path`.png, its lowest row at v = 0. None when there is no such file; throws when it is damaged. Its
    // texels are read when they are first needed.
    static std::shared_ptr<Texture2D> Load(const std::string& path);
    // One whose RGBA texels somebody else makes when they are needed, again and again.
    using Maker = std::function<std::vector<uint8_t>()>;
    static std::shared_ptr<Texture2D> MakeLater(int width, int height, Maker make, bool mipChain = false);

    TextureFormat Format() const { return format; }
    bool HasMipChain() const { return mipChain; }
    std::span<const std::byte> Pixels() const;
    // Once the device has them: those of a file, for example, can be read again.
    void ForgetPixels() const;

    // All texels, row by row; what is missing stays as it was. Apply makes them visible.
    template <class Array> void SetPixelData(const Array& texels) { CopyPixels(std::as_bytes(std::span(texels))); }
    void Apply() { ++device.contentVersion; }

private:
    void CopyPixels(std::span<const std::byte> bytes);

    TextureFormat format;
    bool mipChain;
    Maker make; // none: the texels come from code and stay
    mutable std::vector<uint8_t> pixels;
};

} // namespace engine
