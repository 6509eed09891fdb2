#pragma once

#include <filesystem>

// Recordings and the sound bank, from all recipes in the folder and the texts of what characters say.
void BuildSounds(const std::filesystem::path& sources, const std::filesystem::path& texts,
                 const std::filesystem::path& output);
