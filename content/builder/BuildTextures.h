#pragma once

#include <filesystem>

class ContentPart;

// Paints the surfaces that the recipes describe, and the sky, in both visual styles.
void BuildTextures(const std::filesystem::path& sources, ContentPart& part);
