#pragma once

#include "mapcompiler/MapSource.h"

#include <cstddef>
#include <string>
#include <vector>

// Fills a compiled map with the light samples of all its faces: direct light with soft shadows, and what surfaces and
// sky throw back once. Answers a line of warning for each lamp that can't go out everywhere.
std::vector<std::string> BakeLight(const MapSource& source, std::vector<std::byte>& map);

// Light that was found before, for a map which differs from that one only in what its entities do.
void TakeLight(const std::vector<std::byte>& lit, std::vector<std::byte>& map);
