#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace engine {

// Samples of one or two channels, those of one moment side by side.
struct RecordingFile {
    int channels = 0, rate = 0;
    std::vector<int16_t> samples;

    // From the content folder. Throws std::runtime_error when the file is missing or damaged.
    static RecordingFile Read(const std::string& recording);
};

} // namespace engine
