#pragma once

#include "mapcompiler/MapSource.h"

#include <filesystem>
#include <string>
#include <vector>

// A line of a level's source, and the lines in braces that belong to it. Words stand apart by blanks; quotes hold a
// word with blanks together, `#` begins a remark.
struct LevelStatement {
    SourcePlace place;
    std::vector<std::string> words;
    bool hasBody = false;
    std::vector<LevelStatement> body;
};

// The name of the file is for messages only.
std::vector<LevelStatement> ReadLevelText(const std::string& file, const std::string& text);

// All that a level is made from: what its file says, and all those that it includes.
std::string ReadWithIncluded(const std::filesystem::path& file);
