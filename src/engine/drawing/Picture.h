#pragma once

#include "foundation/Vector.h"

#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <vector>

namespace engine {

enum class FirstRow { Top, Lowest };

// A picture in memory: red, green, blue and alpha in a byte each, the top row first unless it was read otherwise.
struct Picture {
    int width = 0, height = 0;
    std::vector<uint8_t> texels;

    // To be painted: black, and clear everywhere.
    static Picture Empty(int width, int height) {
        return {width, height, std::vector<uint8_t>(static_cast<size_t>(width) * height * 4)};
    }
    // The four bytes of a texel.
    uint8_t* At(int x, int y) { return &texels[(static_cast<size_t>(y) * width + x) * 4]; }
    const uint8_t* At(int x, int y) const { return &texels[(static_cast<size_t>(y) * width + x) * 4]; }
    void Put(int x, int y, Colour colour);

    // From the bytes of a PNG file, or of an uncompressed TGA file with 24 bits a texel. Throws std::runtime_error.
    static Picture Decode(std::span<const std::byte> file, FirstRow firstRow = FirstRow::Top);
    // Its size alone, from at least the first `HeaderSize` bytes of a PNG file. Throws std::runtime_error.
    static constexpr size_t HeaderSize = 24;
    static Picture DecodeSize(std::span<const std::byte> file);
    // As PNG; false with the reason in the log when it can't.
    bool Save(const std::string& path, bool withAlpha = false) const;
};

} // namespace engine
