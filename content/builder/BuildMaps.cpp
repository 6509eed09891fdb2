#include "builder/BuildMaps.h"

#include "mapcompiler/LevelReader.h"
#include "mapcompiler/LightBaker.h"
#include "mapcompiler/MapCompiler.h"
#include "world/map/MapData.h"
#include "world/map/MapReader.h"

#include <fstream>
#include <stdexcept>
#include <vector>

namespace {

void WriteFile(const std::filesystem::path& path, const std::vector<std::byte>& bytes) {
    std::ofstream out(path, std::ios::binary);
    out.write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
    if (!out.flush()) throw std::runtime_error(path.string() + " can't be written");
}

} // namespace

void BuildMaps(const std::filesystem::path& sources, const std::filesystem::path& output) {
    std::filesystem::create_directories(output);
    for (const auto& entry : std::filesystem::directory_iterator(sources)) {
        if (entry.path().extension() != ".level") continue;
        std::string name = entry.path().stem().string();
        MapSource source = ReadLevel(entry.path());
        std::vector<std::byte> map = CompileMap(source, MapShape::Closed);
        BakeLight(source, map);
        WriteFile(output / (name + ".bytes"), map);

        MapData loaded;
        MapReader::Read(map, loaded);
        MapReader::ExportLightmapAtlas(loaded, (output / (name + "_light")).string());
    }
}
