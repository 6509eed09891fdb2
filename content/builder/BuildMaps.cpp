#include "builder/BuildMaps.h"

#include "assets/map/MapData.h"
#include "assets/map/MapReader.h"
#include "builder/SaveFile.h"
#include "entities/Entity.h"
#include "foundation/Md4Digest.h"
#include "mapcompiler/LevelReader.h"
#include "mapcompiler/LightBaker.h"
#include "mapcompiler/MapCompiler.h"
#include "mapcompiler/NavGraphBuilder.h"
#include "mapcompiler/SourceError.h"
#include "mapcompiler/StagedGame.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"
#include "world/navigation/GraphFile.h"

#include <fstream>
#include <map>
#include <span>
#include <stdexcept>
#include <vector>

#include <fmt/format.h>

namespace fs = std::filesystem;

namespace {

// Counts up when light is found in another way, so that all maps get it anew.
constexpr int BakeVersion = 9;

std::string ReadFile(const fs::path& path) {
    std::ifstream in(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(in), {}};
}

void WriteText(const fs::path& path, const std::string& text) {
    SaveFile(std::as_bytes(std::span(text)), path);
}

// Light takes nearly all the time; a map keeps it as long as this text stays the same.
std::string BakeKey(const MapSource& source, const std::vector<std::byte>& unlit) {
    std::map<std::string, Vector3> colours;
    for (const SourceEntity& entity : source.entities) {
        for (const SourceBrush& brush : entity.brushes) {
            for (const SourceSide& side : brush.sides)
                colours[side.look.texture] = side.look.colour;
        }
    }
    std::string key = fmt::format("{} {}\n", BakeVersion, Md4Digest::BlockChecksum(unlit));
    for (const auto& [texture, colour] : colours)
        key += fmt::format("{} {} {} {}\n", texture, colour.x, colour.y, colour.z);
    return key;
}

// One line for each, so that a level is mended in one go.
void AddMistake(std::string& mistakes, const std::exception& mistake) {
    if (!mistakes.empty()) mistakes += '\n';
    mistakes += mistake.what();
}

// Where players arrive. Throws, with all of them named, when entities are stuck in a wall.
std::vector<Vector3> CheckPlaces(const MapSource& source, MapData& map) {
    CollisionWorld world;
    world.AttachMap(&map);
    std::vector<Vector3> starts;
    std::string mistakes;
    for (const SourceEntity& entity : source.entities) {
        if (&entity == &source.entities.front() || !entity.brushes.empty()) continue;
        auto note = [&](const char* what) {
            AddMistake(mistakes, SourceError(entity.place.file, entity.place.line, what));
        };
        if (world.ContentsFromNode(entity.origin, 0) & ContentFlag::Solid) {
            note("this entity lies inside a wall");
            continue;
        }
        const std::string& className = *entity.Find("classname");
        bool isStart = className.starts_with("player_start");
        if (!isStart && !className.starts_with("character_")) continue;
        if (isStart) starts.push_back(entity.origin);
        TraceResult fit = world.TraceThroughTree(entity.origin, entity.origin, {-16, -16, -24}, {16, 16, 48}, 0,
                                                 ContentMask::DeadPlayer);
        if (fit.startSolid) note("there is no room for a body here");
    }
    if (!mistakes.empty()) throw std::runtime_error(mistakes);
    return starts;
}

// Ways lead round the furniture, and past everything that walks about or opens.
void Furnish(const MapData& map) {
    World().SpawnMapEntities(map.entityText);
    for (int32_t slot = 2; slot < World().GetEntityCount(); ++slot) {
        Entity* entity = World().GetEntity(slot);
        if (entity && (entity->IsActor() || entity->collisionKind == CollisionKind::Brush))
            Collision().UnlinkEntity(*entity);
    }
}

void WriteWays(const MapSource& source, const std::vector<std::byte>& map, const fs::path& target) {
    MapData unlit;
    MapReader::Read(map, unlit);
    const std::vector<Vector3> starts = CheckPlaces(source, unlit);
    StagedGame game;
    game.PutOnto(unlit);
    Furnish(unlit);
    SaveFile(WriteNavGraph(BuildNavGraph(starts)), target);
}

void BuildMap(const fs::path& level, const fs::path& target) {
    MapSource source = ReadLevel(level);
    std::vector<std::byte> map = CompileMap(source, MapShape::Closed);
    WriteWays(source, map, target.parent_path() / "graph" / (target.filename().string() + ".bytes"));
    fs::path keyFile = target.string() + ".key";
    std::string key = BakeKey(source, map);
    if (ReadFile(keyFile) == key) return;
    fs::remove(keyFile);

    BakeLight(source, map);
    SaveFile(map, target.string() + ".bytes");
    MapData lit;
    MapReader::Read(map, lit);
    MapReader::ExportLightmapAtlas(lit, target.string() + "_light");
    WriteText(keyFile, key);
}

} // namespace

void BuildMaps(const fs::path& sources, const fs::path& output, const std::set<std::string>& only) {
    fs::create_directories(output / "graph");
    std::map<std::string, fs::path> levels; // in the same order everywhere
    for (const auto& entry : fs::directory_iterator(sources)) {
        if (entry.path().extension() == ".level") levels[entry.path().stem().string()] = entry.path();
    }
    std::string checksums, mistakes;
    for (const auto& [name, level] : levels) {
        fs::path target = output / name;
        try {
            if (only.empty() || only.contains(name)) BuildMap(level, target);
        } catch (const std::runtime_error& mistake) {
            AddMistake(mistakes, mistake);
        }
        std::string map = ReadFile(target.string() + ".bytes");
        auto checksum = static_cast<int32_t>(Md4Digest::BlockChecksum(std::as_bytes(std::span(map))));
        checksums += fmt::format("{} {}\n", name, checksum);
    }
    WriteText(output / "checksums.txt", checksums);
    if (!mistakes.empty()) throw std::runtime_error(mistakes);
}
