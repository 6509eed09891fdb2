#pragma once

#include <filesystem>

class ContentPart;

// The models, and the picture of materials that they share.
void BuildModels(const std::filesystem::path& sources, ContentPart& part);
