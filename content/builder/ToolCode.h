#pragma once

#include <filesystem>
#include <set>
#include <string>

// Of all that these source files say but their remarks.
std::string DigestOfCode(const std::set<std::filesystem::path>& files);

// Of the code that makes something, told by the file in `builder` that begins it: of the tools that it includes, and of
// what they include of the rooms `foundation`, `engine` and `assets`. What a tool asks the game itself, such as the
// frames of a weapon, is part of what it makes things from. Other code of the game that it runs is named beside it.
std::string DigestOfTool(const std::filesystem::path& file, std::set<std::filesystem::path> gameCode = {});
