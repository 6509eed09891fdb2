#pragma once

#include "soundwriter/SoundRecipe.h"

#include <cstdint>
#include <filesystem>
#include <string>
#include <vector>

// A sound event that is nothing but words.
struct SpokenLine {
    int32_t event;
    SpokenText said;
};

// What characters and traders say, by the texts of the subtitles in a folder.
std::vector<SpokenLine> ListSpokenLines(const std::filesystem::path& texts);

// Gives the long recordings the words of their subtitles, each at its time. Those without a recipe get one.
void AddRecordings(std::vector<SoundRecipe>& recipes, const std::filesystem::path& texts);
