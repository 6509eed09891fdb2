#pragma once

#include "engine/drawing/Texture.h"

#include <cstddef>
#include <span>
#include <string>
#include <vector>

namespace engine {

// The order of the letters is that of the bytes or floats of a texel.
enum class TextureFormat { RGBA32 = 4, ARGB32 = 5, RGBAFloat = 20 };

// A picture made of texels, its first row at v = 0. It keeps them, so they can be read back and changed at any time.
class Texture2D : public Texture {
public:
    Texture2D(int width, int height, TextureFormat format, bool mipChain = false);
    // From the picture `path`.png, or `path`.tga for one that must not be seen reduced, its lowest row at v = 0. None
    // when there is no such file; throws when it is damaged.
    static std::shared_ptr<Texture2D> Load(const std::string& path);

    TextureFormat Format() const { return format; }
    bool HasMipChain() const { return mipChain; }
    std::span<const std::byte> Pixels() const { return pixels; }

    // All texels, row by row; what is missing stays as it was. Apply makes them visible.
    template <class Array> void SetPixelData(const Array& texels) { CopyPixels(std::as_bytes(std::span(texels))); }
    void Apply() { ++device.contentVersion; }

private:
    void CopyPixels(std::span<const std::byte> bytes);

    TextureFormat format;
    bool mipChain;
    std::vector<std::byte> pixels;
};

} // namespace engine
