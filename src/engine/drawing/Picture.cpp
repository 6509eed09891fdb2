/*
 * Reads PNG and plain TGA files into four bytes a texel and writes pictures as PNG. Decode chooses
 * the decoder by the PNG signature, and both decoders put the rows in the order the caller wants.
 * DecodeSize takes only width and height from the header and leaves the texels empty. Reading
 * throws on failure, while Save logs the reason and returns false.
 */
#include "engine/drawing/Picture.h"

#include "foundation/Log.h"

#include <png.h>
#include <stdexcept>

namespace engine {

namespace {

constexpr uint32_t LargestSide = 8192;

Picture DecodePng(std::span<const std::byte> file, FirstRow firstRow) {
    // Deflate packs at most about 1032 bytes into one, and a byte holds eight texels of one bit.
    constexpr size_t mostTexelsPerByte = 8 * 1032; // that the format can pack
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    Picture picture;
    if (png_image_begin_read_from_memory(&image, file.data(), file.size())) {
        // Checked before any memory is taken for texels: a file of 100 bytes may claim 825,600 of
        // them at most. The product is made in size_t, as 32 bits could overflow.
        if (size_t{image.width} * image.height > file.size() * mostTexelsPerByte || image.width > LargestSide ||
            image.height > LargestSide) {
            png_image_free(&image);
            throw std::runtime_error("the picture is too large");
        }
        image.format = PNG_FORMAT_RGBA;
        picture.width = static_cast<int>(image.width);
        picture.height = static_cast<int>(image.height);
        picture.texels.resize(PNG_IMAGE_SIZE(image));
        // A negative row size makes libpng fill the buffer from the lowest row up.
        const int rowSize = picture.width * 4;
        if (png_image_finish_read(&image, nullptr, picture.texels.data(),
                                  firstRow == FirstRow::Top ? rowSize : -rowSize, nullptr))
            return picture;
    }
    // Reached when either libpng call fails.
    std::string reason = image.message;
    png_image_free(&image);
    throw std::runtime_error(reason);
}

// Blue, green and red, the lowest row first.
Picture DecodeTga(std::span<const std::byte> file, FirstRow firstRow) {
    constexpr size_t headerSize = 18, sizeOffset = 12, kindOffset = 2, depthOffset = 16;
    const auto byteAt = [&](size_t i) { return static_cast<uint8_t>(file[i]); };
    if (file.size() < headerSize || byteAt(kindOffset) != 2 || byteAt(depthOffset) != 24)
        throw std::runtime_error("neither a PNG picture nor a plain TGA one");
    // Both sizes are stored with the low byte first: 128 and 2 make 640.
    Picture picture{
        byteAt(sizeOffset) + byteAt(sizeOffset + 1) * 256, byteAt(sizeOffset + 2) + byteAt(sizeOffset + 3) * 256, {}};
    const size_t rowSize = static_cast<size_t>(picture.width) * 3;
    if (file.size() < headerSize + rowSize * picture.height) throw std::runtime_error("the picture is cut off");
    picture.texels.reserve(rowSize / 3 * 4 * picture.height);
    for (int i = 0; i < picture.height; ++i) {
        // The file begins with its lowest row, so for the top one first the rows are taken
        // backwards: of four, row 3 comes first.
        const int y = firstRow == FirstRow::Lowest ? i : picture.height - 1 - i;
        for (size_t at = headerSize + rowSize * y; at < headerSize + rowSize * (y + 1); at += 3)
            picture.texels.insert(picture.texels.end(), {byteAt(at + 2), byteAt(at + 1), byteAt(at), 255});
    }
    return picture;
}

bool IsPng(std::span<const std::byte> file) {
    // The size is tested first because png_sig_cmp reads eight bytes.
    return file.size() >= 8 && png_sig_cmp(reinterpret_cast<png_const_bytep>(file.data()), 0, 8) == 0;
}

} // namespace

Picture Picture::DecodeSize(std::span<const std::byte> file) {
    if (file.size() < HeaderSize || !IsPng(file)) throw std::runtime_error("not a PNG picture");
    const auto number = [&](size_t at) {
        const uint32_t value = png_get_uint_32(reinterpret_cast<png_const_bytep>(&file[at]));
        if (value < 1 || value > LargestSide) throw std::runtime_error("no picture of the game has this size");
        return static_cast<int>(value);
    };
    // Eight bytes of signature and eight of chunk length and type come before the width at 16 and
    // the height at 20, which ends at `HeaderSize`.
    return {number(16), number(20), {}};
}

Picture Picture::Decode(std::span<const std::byte> file, FirstRow firstRow) {
    Picture picture = IsPng(file) ? DecodePng(file, firstRow) : DecodeTga(file, firstRow);
    // A TGA file with a width or height of 0 gets through its decoder and is refused here.
    if (picture.texels.empty()) throw std::runtime_error("the picture is empty");
    return picture;
}

void Picture::Put(int x, int y, Colour colour) {
    uint8_t* texel = At(x, y);
    // Adding 0.5 rounds to the nearest byte: 0.5 becomes 128, and 1 stays at 255.
    for (const float channel : {colour.r, colour.g, colour.b, colour.a})
        *texel++ = static_cast<uint8_t>(Clamp01(channel) * 255 + 0.5f);
}

bool Picture::Save(const std::string& path, bool withAlpha) const {
    std::vector<uint8_t> colours;
    // PNG_FORMAT_RGB expects three bytes a texel, so alpha is left out in a copy.
    if (!withAlpha) {
        colours.reserve(texels.size() / 4 * 3);
        for (size_t i = 0; i + 3 < texels.size(); i += 4)
            colours.insert(colours.end(), &texels[i], &texels[i] + 3);
    }
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = static_cast<png_uint_32>(width);
    image.height = static_cast<png_uint_32>(height);
    image.format = withAlpha ? PNG_FORMAT_RGBA : PNG_FORMAT_RGB;
    const uint8_t* source = withAlpha ? texels.data() : colours.data();
    // A row stride of 0 stands for rows without gaps. The first row in memory becomes the top one,
    // so a picture read with FirstRow::Lowest is saved upside down.
    if (png_image_write_to_file(&image, path.c_str(), 0, source, 0, nullptr)) return true;
    LogWarning("{}: {}", path, image.message);
    return false;
}

} // namespace engine
