#pragma once

#include "foundation/Vector.h"

#include <cstddef>
#include <filesystem>
#include <string>
#include <vector>

struct MapSource;

// What a level and the parts of it that take long are made from. While that stays the same they aren't made again.

// Digests of the code that makes them.
struct LevelTools {
    // From the project's folder.
    explicit LevelTools(const std::filesystem::path& project);

    std::string all, compiler, ways, light;
};

// What its source says, and the story of it.
std::string InputsOfLevel(const std::filesystem::path& level);

// Surfaces and their colours, the world's keys, lamps, and where doors and the like stand. Light takes nearly all the
// time.
std::string InputsOfLight(const MapSource& source, const std::vector<std::byte>& unlit);

// The map, what has been put up in it, and where ways begin.
std::string InputsOfWays(const std::vector<std::byte>& map, const std::vector<Vector3>& starts);
