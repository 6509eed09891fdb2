#pragma once

#include <filesystem>

// The models, and the picture of materials that they share.
void BuildModels(const std::filesystem::path& sources, const std::filesystem::path& output);
