#pragma once

#include <cstddef>
#include <span>
#include <vector>

namespace engine {

// Files that would take up much room are packed, as gzip does it.
std::vector<std::byte> Pack(std::span<const std::byte> bytes);
// Gives back a file that isn't packed as it is. Throws std::runtime_error for a damaged one.
std::vector<std::byte> Unpack(std::vector<std::byte> file);

} // namespace engine
