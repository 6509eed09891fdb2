#pragma once

#include "mapcompiler/MapSource.h"

#include <string_view>

// Somebody who skips a film that leads on leaves by the map's first exit. Throws SourceError when that is another one,
// or when it can happen with an earlier film.
void CheckLastFilm(std::string_view mapName, const MapSource& source);
