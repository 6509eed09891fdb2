#pragma once

#include <cstdint>
#include <filesystem>
#include <string>
#include <vector>

// A sound event that is nothing but words, and who says them.
struct SpokenLine {
    int32_t event;
    std::string text;
    float pitch, force; // see Speaker
    float longest;      // seconds
};

// What characters and traders say, by the texts of the subtitles in a folder.
std::vector<SpokenLine> ListSpokenLines(const std::filesystem::path& texts);
