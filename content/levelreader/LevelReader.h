#pragma once

#include "mapcompiler/MapSource.h"

#include <filesystem>

// Reads a level's source; content/sources/maps/README.md tells what can stand in it.
MapSource ReadLevel(const std::filesystem::path& file);
