#pragma once

#include <filesystem>

// Paints the surfaces that the recipes describe, and the sky, in both visual styles.
void BuildTextures(const std::filesystem::path& sources, const std::filesystem::path& output);
