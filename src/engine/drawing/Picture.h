#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace engine {

// A picture in memory: red, green, blue and alpha in a byte each, the top row first.
struct Picture {
    int width = 0, height = 0;
    std::vector<uint8_t> texels;

    // Both put the reason into the log when they fail.
    static std::optional<Picture> Load(const std::string& path);
    bool Save(const std::string& path, bool withAlpha = false) const;
};

} // namespace engine
