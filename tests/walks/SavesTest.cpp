/*
 * Takes one running game through seven maps in turn, and in each saves to a slot, loads it again
 * and looks whether the same map is up and being played.
 */
#include "entities/GameState.h"
#include "game/flow/GameFlowController.h"
#include "support/player/ScriptedPlayer.h"
#include "support/ShippedGame.h"

#include <gtest/gtest.h>

// What stands in the levels of a chapter can be saved and loaded.
TEST(Saves, OfEveryChapterLoad) {
    if (!ShippedGame::IsBuilt()) GTEST_SKIP() << "`ninja playable` builds the levels";
    ShippedGame game("amber_0");
    ASSERT_TRUE(game.WaitFor("amber_0"));
    for (const char* map : {"amber_7", "birch_1", "copper_2", "dune_3", "ember_2", "fjord_1", "granite_1"}) {
        ASSERT_TRUE(Flow().GoToMap(std::string("!") + map)) << map;
        ASSERT_TRUE(game.WaitFor(map)) << map;
        ASSERT_TRUE(ScriptedPlayer(game).SitThroughFilms(90, false)) << map;
        // The same slot serves each map, so bringing back an earlier map's save would fail at the
        // wait below.
        EXPECT_TRUE(Flow().SaveToSlot("chapter")) << map;
        game.Frames(2);
        EXPECT_TRUE(Flow().LoadFromSlot("chapter")) << map;
        game.Frames(60);
        ASSERT_TRUE(game.WaitFor(map)) << map;
        EXPECT_TRUE(::IsPlaying()) << map;
    }
}
