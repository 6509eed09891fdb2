#pragma once

#include <filesystem>

// Recordings and the sound bank, from all recipes in the folder.
void BuildSounds(const std::filesystem::path& sources, const std::filesystem::path& output);
