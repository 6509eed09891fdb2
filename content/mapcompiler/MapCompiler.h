#pragma once

#include "mapcompiler/MapSource.h"

#include <cstddef>
#include <vector>

// Writes the bytes of a map file, without light. Throws SourceError for what can't be built. A closed map is one whose
// entities can't reach the space outside; everything out there is then filled, so that no outer wall is drawn. An
// unseen one is there for traces alone: it has no faces, and nobody follows lines of sight in it, which takes longest.
enum class MapShape { Open, Closed, Unseen };
std::vector<std::byte> CompileMap(const MapSource& source, MapShape shape = MapShape::Open);
