/*
 * Leads a scripted player map by map from amber_2 to epilogue_0, and in a second test saves and
 * loads a level of several chapters. On the journey IsEarned judges the level he is in, OpenExitTo
 * uses what leads to the next map where that is needed, and TravelTo has to bring him there.
 */
#include "entities/Entity.h"
#include "entities/GameState.h"
#include "entities/MapDescriptor.h"
#include "game/flow/GameFlowController.h"
#include "player/PlayerEntity.h"
#include "support/ScriptedPlayer.h"
#include "support/ShippedGame.h"
#include "world/EntityWorld.h"

#include <algorithm>
#include <string_view>

#include <gtest/gtest.h>

namespace {

// Most ways on open only after a deed, which this traveller doesn't know how to do.
bool IsEarned() {
    // From these two he must find the way on without OpenExitTo.
    constexpr std::string_view open[] = {"amber_2", "birch_1"};
    return std::ranges::find(open, Level().mapName) == std::end(open);
}

void OpenExitTo(const std::string& map) {
    for (int32_t slot = 2; slot < World().GetEntityCount(); ++slot) {
        Entity* entity = World().GetEntity(slot);
        // Part of the name is enough, so a target with more written around the map still matches.
        // The first match is used and ends the search; without one nothing happens, and TravelTo
        // is left to fail.
        if (entity && entity->targetMapName.find(map) != std::string::npos)
            return entity->DispatchUse(nullptr, LocalPlayer());
    }
}

} // namespace

// From the lane to the last scene, through every unit.
TEST(Journey, LeadsToTheEnd) {
    if (!ShippedGame::IsBuilt()) GTEST_SKIP() << "`ninja playable` builds the levels";
    ShippedGame game("amber_2");
    ASSERT_TRUE(game.WaitFor("amber_2"));
    ScriptedPlayer traveller(game);
    traveller.fights = false;
    traveller.isInvulnerable = true;
    for (const char* map :
         {"amber_3",  "amber_7",  "amber_8",  "birch_0", "birch_1",   "birch_2",   "birch_3",   "copper_0",
          "copper_1", "copper_2", "copper_3", "dune_0",  "dune_1",    "dune_2",    "dune_3",    "dune_4",
          "dune_6",   "ember_0",  "ember_1",  "ember_2", "ember_3",   "ember_4",   "fjord_0",   "fjord_1",
          "fjord_2",  "fjord_3",  "fjord_4",  "fjord_5", "granite_0", "granite_1", "granite_2", "epilogue_0"}) {
        if (IsEarned()) OpenExitTo(map);
        // Each leg starts where the last one ended, so the first failure stops the journey.
        ASSERT_TRUE(traveller.TravelTo(map, 120)) << "from " << Level().mapName << " to " << map;
    }
}

// What stands in the levels of a chapter can be saved and loaded.
TEST(Saves, OfEveryChapterLoad) {
    if (!ShippedGame::IsBuilt()) GTEST_SKIP() << "`ninja playable` builds the levels";
    ShippedGame game("amber_0");
    ASSERT_TRUE(game.WaitFor("amber_0"));
    for (const char* map : {"amber_7", "birch_1", "copper_2", "dune_3", "ember_2", "fjord_1", "granite_1"}) {
        ASSERT_TRUE(Flow().GoToMap(std::string("!") + map)) << map;
        ASSERT_TRUE(game.WaitFor(map)) << map;
        ASSERT_TRUE(ScriptedPlayer(game).SitThroughFilms(90, false)) << map;
        EXPECT_TRUE(Flow().SaveToSlot("chapter")) << map;
        game.Frames(2);
        EXPECT_TRUE(Flow().LoadFromSlot("chapter")) << map;
        // The map has the same name before and after the load, so its name alone can't show that
        // the load is over; these frames give it time.
        game.Frames(60);
        ASSERT_TRUE(game.WaitFor(map)) << map;
        EXPECT_TRUE(::IsPlaying()) << map;
    }
}
