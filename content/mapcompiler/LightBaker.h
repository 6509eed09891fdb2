#pragma once

#include "mapcompiler/MapSource.h"

#include <cstddef>
#include <vector>

// Fills a compiled map with the light samples of all its faces: direct light with soft shadows, and what surfaces and
// sky throw back once.
void BakeLight(const MapSource& source, std::vector<std::byte>& map);
