#pragma once

#include <cstdint>
#include <string>

namespace engine {
class Routine;
}
class MapData;

// Loads map files, several side by side, each over many frames.
class MapReader {
public:
    // Reads `maps/<mapName>.map` into the empty target. `checksum` is that of the whole file, -1: any. When the routine
    // has ended, MapData::isLoaded tells whether the map can be used; a failure is logged with the file's name.
    static engine::Routine StartLoading(std::string mapName, int32_t checksum, MapData& target);

    // Writes the light samples of a loaded map as four images, one for each light style slot of its faces.
    static void ExportLightmapAtlas(const MapData& map, const std::string& basePath);
};
