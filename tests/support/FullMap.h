#pragma once

#include <cstddef>
#include <vector>

// A large room with as many entities as asked: some of everything that levels hold many of, and a place to begin.
std::vector<std::byte> FullMap(int entityCount);
