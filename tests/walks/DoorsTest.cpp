#include "engine/Host.h"
#include "entities/EntityWorld.h"
#include "foundation/Log.h"
#include "game/flow/GameFlowController.h"
#include "game/Scenes.h"
#include "game/Services.h"
#include "objects/movers/DoorMover.h"
#include "player/PlayerEntity.h"

#include <filesystem>
#include <gtest/gtest.h>
#include <set>

namespace {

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
    const engine::LaunchOptions options{
        .headless = true, .map = "workshop_0", .content = content, .data = testing::TempDir() + "doors"};
    LogCapture log;
    engine::Host host(options);
    RegisterScenes();
    LoadFirstScene(options);
    auto waitFor = [&](std::string_view map) {
        for (int frame = 0; GetRunFigures().map != map && frame < 600; ++frame)
            host.Frame(1.0 / 60);
        return GetRunFigures().map == map;
    };
    ASSERT_TRUE(waitFor(options.map));
    for (int32_t unit = MapUnitTable::StartUnit; unit < Flow().Units().UnitCount(); ++unit) {
        for (const MapEntry& map : Flow().Units().Unit(unit).maps) {
            if (!map.IsMap()) continue;
            Flow().GoToMap("!" + map.name);
            ASSERT_TRUE(waitFor(map.name)) << map.name << " doesn't load";
            std::set<DoorMover*> shut = OpenAllDoors();
            for (int frame = 0; !shut.empty() && frame < 300; ++frame) {
                host.Frame(1.0 / 60);
                std::erase_if(shut, [](const DoorMover* door) { return door->GetState() == DoorState::Open; });
            }
            for (const DoorMover* door : shut)
                ADD_FAILURE() << map.name << ": the door in slot " << door->GetSlotIndex() << " doesn't open";
        }
    }
}
