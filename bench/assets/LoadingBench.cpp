/*
 * Times how long it takes to turn the bytes of built models and maps into ModelFile and MapData.
 * ReadAll gathers the wanted files in memory before the measured loops start, so the figures hold
 * parsing and no disk access. One iteration parses the whole list, so a time is that of a unit and
 * not of a file.
 */
#include "assets/map/MapData.h"
#include "assets/map/MapReader.h"
#include "assets/ModelFile.h"
#include "engine/Host.h"
#include "engine/Resources.h"
#include "support/BuiltLevel.h"
#include "support/TestGame.h"

#include <benchmark/benchmark.h>
#include <filesystem>

// What a player waits for when a unit begins: its models must load faster than its maps.

namespace {

const std::string ContentFolder = BuiltLevel::Folder;

// Walks the folder and everything below it, and keeps the .bytes files whose path begins with
// folder and beginning: "models" with "items" takes models/items/a.bytes as well as
// models/items_b.bytes. A folder that doesn't exist gives an empty list.
std::vector<std::vector<std::byte>> ReadAll(const std::string& folder, std::string_view beginning) {
    engine::Resources::SetContentFolder(ContentFolder);
    std::vector<std::vector<std::byte>> files;
    if (!std::filesystem::exists(ContentFolder + "/" + folder)) return files;
    for (const auto& file : std::filesystem::recursive_directory_iterator(ContentFolder + "/" + folder)) {
        // Relative to the content folder, because both the comparison below and ReadFile work with
        // such paths.
        const std::string path = std::filesystem::relative(file.path(), ContentFolder);
        const bool isWanted =
            file.path().extension() == ".bytes" && path.starts_with(folder + "/" + std::string(beginning));
        if (isWanted) files.push_back(*engine::Resources::ReadFile(path));
    }
    return files;
}

// All weapons and items, and two kinds of people.
void ModelsOfUnit(benchmark::State& state) {
    engine::Host host;
    TestGame game;
    std::vector<std::vector<std::byte>> files;
    for (const char* part : {"weapons/weapon", "items", "characters/thug", "characters/guard"})
        for (auto& file : ReadAll("models", part))
            files.push_back(std::move(file));
    if (files.empty()) state.SkipWithError("`ninja playable` builds the models");
    for (auto _ : state)
        for (const auto& file : files)
            benchmark::DoNotOptimize(ModelFile(file, ModelFile::Normals::FromFile));
}

void MapsOfUnit(benchmark::State& state) {
    const auto files = ReadAll("maps", "amber");
    if (files.empty()) state.SkipWithError("`ninja playable` builds the maps");
    for (auto _ : state)
        for (const auto& file : files) {
            // A fresh map for each file, so nothing of the last one is left in it. Making and
            // destroying it is part of the measured time.
            MapData map;
            MapReader::Read(file, map);
            benchmark::DoNotOptimize(map);
        }
}

} // namespace

BENCHMARK(ModelsOfUnit)->Unit(benchmark::kMillisecond);
BENCHMARK(MapsOfUnit)->Unit(benchmark::kMillisecond);
