/*
 * Loads a finished level with its entities, or reads the source that it is built from. The content
 * folder is set for the whole engine and cleared by the destructor, so two of these must not
 * overlap.
 */
#include "support/BuiltLevel.h"

#include "assets/map/MapReader.h"
#include "engine/Resources.h"
#include "levelreader/LevelReader.h"
#include "world/EntityWorld.h"

#include <algorithm>
#include <filesystem>

static constexpr const char* Sources = "content/sources/maps/";

std::vector<std::string> BuiltLevel::Names() {
    std::vector<std::string> names;
    std::error_code noFolder; // asked for its tests, a program runs anywhere
    for (const auto& entry : std::filesystem::directory_iterator(Sources, noFolder))
        if (entry.path().extension() == ".level") names.push_back(entry.path().stem().string());
    // A folder is listed in no particular order, and sorting makes it the same everywhere.
    std::ranges::sort(names);
    return names;
}

MapSource BuiltLevel::ReadSource(const std::string& name) {
    return ReadLevel(std::string(Sources) + name + ".level");
}

BuiltLevel::BuiltLevel(const std::string& name) {
    engine::Resources::SetContentFolder(Folder);
    // The folder has to be set before this. `value()` throws if the level hasn't been built.
    MapReader::Read(engine::Resources::ReadFile("maps/" + name + ".bytes").value(), map);
    PutOnto(map);
    World().SpawnMapEntities(map.entityText);
}

BuiltLevel::~BuiltLevel() {
    TakeOff();
    engine::Resources::SetContentFolder("");
}
