#include "engine/Host.h"
#include "entities/EntityWorld.h"
#include "foundation/Log.h"
#include "game/Scenes.h"
#include "game/Services.h"
#include "mapcompiler/LevelReader.h"
#include "objects/movers/DoorMover.h"
#include "player/PlayerEntity.h"

#include <algorithm>
#include <filesystem>
#include <gtest/gtest.h>
#include <set>

namespace {

bool HasDoors(const std::filesystem::path& level) {
    return std::ranges::any_of(ReadLevel(level).entities, [](const SourceEntity& entity) {
        return entity.Find("classname")->find("_door_") != std::string::npos;
    });
}

std::set<DoorMover*> OpenAllDoors() {
    std::set<DoorMover*> doors;
    for (int32_t kind : {34, 35}) {
        for (Entity* found = World().FindNextByKind(2, kind); found;
             found = World().FindNextByKind(found->GetSlotIndex() + 1, kind)) {
            auto* door = static_cast<DoorMover*>(found);
            if ((door->stateFlags & StateFlag::TeamFollower) || door->GetState() != DoorState::Closed) continue;
            door->Open(Player());
            doors.insert(door);
        }
    }
    return doors;
}

} // namespace

// Nobody and nothing stands in a door's way in any level.
TEST(Doors, OpenAllTheWay) {
    const std::string content = "build/release/content";
    if (!std::filesystem::exists(content + "/built.stamp")) GTEST_SKIP() << "`ninja playable` builds the levels";
    const std::string dataFolder = testing::TempDir() + "doors";
    for (const auto& entry : std::filesystem::directory_iterator("content/sources/maps")) {
        if (entry.path().extension() != ".level" || !HasDoors(entry.path())) continue;
        const std::string map = entry.path().stem().string();
        const engine::LaunchOptions options{.headless = true, .map = map, .content = content, .data = dataFolder};
        LogCapture log;
        engine::Host host(options);
        RegisterScenes();
        LoadFirstScene(options);
        for (int frame = 0; GetRunFigures().map != map; ++frame) {
            ASSERT_LT(frame, 600) << map << " doesn't load";
            host.Frame(1.0 / 60);
        }
        std::set<DoorMover*> shut = OpenAllDoors();
        for (int frame = 0; !shut.empty() && frame < 300; ++frame) {
            host.Frame(1.0 / 60);
            std::erase_if(shut, [](const DoorMover* door) { return door->GetState() == DoorState::Open; });
        }
        for (const DoorMover* door : shut)
            ADD_FAILURE() << map << ": the door in slot " << door->GetSlotIndex() << " doesn't open";
    }
}
