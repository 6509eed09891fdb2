#pragma once

#include <filesystem>

class ContentPart;

// Recordings and the sound bank, from all recipes in the folder and the texts of what characters say.
void BuildSounds(const std::filesystem::path& sources, const std::filesystem::path& texts, ContentPart& part);
