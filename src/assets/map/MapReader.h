#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <string>

namespace engine {
class Routine;
class Texture2D;
} // namespace engine
class MapData;
class MapFile;

// Reads map files, several side by side, each over many frames.
class MapReader {
public:
    // Reads the text asset `maps/<mapName>` into the empty target. `checksum` is that of the whole file, -1: any. When
    // the routine has ended, MapData::isLoaded tells whether the map can be used; a failure is logged with its name.
    static engine::Routine StartLoading(std::string mapName, int32_t checksum, MapData& target);
    // All but the textures, at once. Throws DamagedFile before anything can follow a wrong index.
    static void Read(std::span<const std::byte> file, MapData& target);

    // What the renderer lights a level's faces with. None for a map without light.
    static std::shared_ptr<engine::Texture2D> LightImage(const MapData& map, const std::string& mapName);

private:
    using Step = void (*)(const MapFile& file, MapData& map);
    static const std::array<Step, 14> steps; // one a frame

    static void ReadPlanes(const MapFile& file, MapData& map);
    static void ReadLeaves(const MapFile& file, MapData& map);
    static void ReadNodes(const MapFile& file, MapData& map);
    static void ReadVisibility(const MapFile& file, MapData& map);
    static void ReadModels(const MapFile& file, MapData& map);
    static void ReadBrushes(const MapFile& file, MapData& map);
    static void ReadAreas(const MapFile& file, MapData& map);
    static void ReadVertices(const MapFile& file, MapData& map);
    static void ReadEdges(const MapFile& file, MapData& map);
    static void ReadTextureInfos(const MapFile& file, MapData& map);
    static void ReadFaces(const MapFile& file, MapData& map);
    // Follows every reference between the records once.
    static void CheckReferences(const MapFile& file, MapData& map);
    static void AppendBoxModel(const MapFile& file, MapData& map);
    static void SetUpFaceExtents(const MapFile& file, MapData& map);
    static void KeepFloorLight(MapData& map);
};
