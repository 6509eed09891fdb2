#pragma once

#include <filesystem>
#include <string>
#include <vector>

// An order of a written play.
struct PlayLine {
    std::string file;
    int number = 0;
    std::string text;
};

// With those of the plays that it plays, where he comes with what he has. Throws when one of them isn't whole.
std::vector<PlayLine> ReadPlay(const std::string& path, bool isPart = false);
// `FILE`, `FILE until ORDER` or `FILE after ORDER`.
std::vector<PlayLine> ReadPart(const std::filesystem::path& folder, const std::string& text);
