#pragma once

#include <filesystem>

// Compiles and lights every `*.level` in the folder itself.
void BuildMaps(const std::filesystem::path& sources, const std::filesystem::path& output);
