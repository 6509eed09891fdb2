#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <vector>

namespace engine {

// A picture in memory: red, green, blue and alpha in a byte each, the top row first.
struct Picture {
    int width = 0, height = 0;
    std::vector<uint8_t> texels;

    // From the bytes of a PNG file, or of an uncompressed TGA file with 24 bits a texel. Throws std::runtime_error.
    static Picture Decode(std::span<const std::byte> file);
    // As PNG; false with the reason in the log when it can't.
    bool Save(const std::string& path, bool withAlpha = false) const;
};

} // namespace engine
