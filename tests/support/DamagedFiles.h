#pragma once

#include <cstddef>
#include <random>
#include <vector>

// Files that somebody cut or changed, given to the game's own readers. Each answers whether the file was still taken.

using FileBytes = std::vector<std::byte>;

// Cuts the end off or changes a few bytes, half of them within the first `headerSize`, which do the most harm.
FileBytes Damage(FileBytes file, size_t headerSize, std::mt19937& random);

// With something of everything that a map can hold.
FileBytes SmallMap();
// That map, used as the game uses maps.
bool TakesDamagedMap(std::mt19937& random);
// A small model of either format. Needs a running host.
bool TakesDamagedModel(std::mt19937& random);
