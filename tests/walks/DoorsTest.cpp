/*
 * Goes through the maps of the shipped groups from StartGroup on, sets the sliding and turning
 * doors going and fails for each that doesn't reach its far end in time. OpenAllDoors hands back
 * the doors it has opened, and the test strikes them off that set frame by frame, so what is left
 * at the end is what got stuck.
 */
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/Kinds.h"
#include "game/flow/GameFlowController.h"
#include "objects/movers/DoorMover.h"
#include "player/PlayerEntity.h"
#include "support/ShippedGame.h"
#include "world/EntitySearch.h"

#include <gtest/gtest.h>
#include <set>

namespace {

std::set<DoorMover*> OpenAllDoors() {
    std::set<DoorMover*> doors;
    for (int32_t kind : {Kinds::SlidingDoor, Kinds::TurningDoor}) {
        for (Entity* found : EntitiesOfKind(kind)) {
            auto* door = static_cast<DoorMover*>(found);
            // Doors passed over here never enter the set, so nobody waits for one that follows its
            // team or is already under way.
            if ((door->stateFlags & StateFlag::TeamFollower) || door->movePlan.state != MoverState::AtRest) continue;
            if (door->spawnOptions & DoorOption::Crusher) continue; // a load that is to fall on somebody
            door->Open(Player());
            doors.insert(door);
        }
    }
    return doors;
}

} // namespace

// Nobody and nothing stands in a door's way in any level.
TEST(Doors, OpenAllTheWay) {
    if (!ShippedGame::IsBuilt()) GTEST_SKIP() << "`ninja playable` builds the levels";
    constexpr int patience = 30 * 60; // some rise slowly
    ShippedGame game("workshop_0");
    ASSERT_TRUE(game.WaitFor("workshop_0"));
    for (int32_t group = MapGroupTable::StartGroup; group < Flow().Groups().GroupCount(); ++group) {
        for (const MapEntry& map : Flow().Groups().Group(group).maps) {
            if (!map.IsMap()) continue;
            Flow().GoToMap("!" + map.name);
            ASSERT_TRUE(game.WaitFor(map.name)) << map.name << " doesn't load";
            std::set<DoorMover*> shut = OpenAllDoors();
            // All doors of a map share these 1800 frames, and a map without any costs none.
            for (int frame = 0; !shut.empty() && frame < patience; ++frame) {
                game.Frames(1);
                // A door counts once it has been seen at its far end; it may shut again
                // afterwards.
                std::erase_if(shut, [](const DoorMover* door) { return door->movePlan.state == MoverState::FarEnd; });
            }
            for (const DoorMover* door : shut)
                ADD_FAILURE() << map.name << ": the door in slot " << door->slotIndex << " doesn't open";
        }
    }
}
