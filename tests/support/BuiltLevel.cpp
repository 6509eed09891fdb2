#include "support/BuiltLevel.h"

#include "assets/map/MapReader.h"
#include "engine/Resources.h"
#include "world/EntityWorld.h"

#include <algorithm>
#include <filesystem>

std::vector<std::string> BuiltLevel::Names() {
    std::vector<std::string> names;
    for (const auto& entry : std::filesystem::directory_iterator("content/sources/maps"))
        if (entry.path().extension() == ".level") names.push_back(entry.path().stem().string());
    std::ranges::sort(names);
    return names;
}

BuiltLevel::BuiltLevel(const std::string& name) {
    engine::Resources::SetContentFolder(Folder);
    MapReader::Read(engine::Resources::ReadFile("maps/" + name + ".bytes").value(), map);
    PutOnto(map);
    World().SpawnMapEntities(map.entityText);
}

BuiltLevel::~BuiltLevel() {
    TakeOff();
    engine::Resources::SetContentFolder("");
}
