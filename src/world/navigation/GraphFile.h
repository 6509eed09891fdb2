#pragma once

#include "world/navigation/NavNodeSet.h"

#include <cstddef>
#include <span>

// The bytes of a navigation graph. Both know neighbours and next hops, but no distances.
std::vector<std::byte> WriteNavGraph(std::span<const NavNode> nodes);
// Throws DamagedFile for bytes that can't be a graph.
std::vector<NavNode> ReadNavGraph(std::span<const std::byte> file);
