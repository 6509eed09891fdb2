#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace engine {

// Samples of one or two channels, those of one moment side by side.
struct RecordingFile {
    int channels = 0, rate = 0;
    std::vector<int16_t> samples;
    static constexpr int PeaksInSecond = 100;
    std::vector<float> peaks; // 1 is full scale

    // From the content folder. Throws std::runtime_error when the file is missing or damaged.
    static RecordingFile Read(const std::string& recording);
    // Whether reading it takes longer than a frame may.
    static bool IsLong(const std::string& recording);
};

} // namespace engine
