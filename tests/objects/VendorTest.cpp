/*
 * Plays a sale through the trader's confirm, select, decline and buy calls, and reads the outcome
 * from the buyer's money and inventory. The steps go through Do, which lets the level run a tenth
 * of a second after each, so both their order and the pauses count.
 */
#include "game/MapDescriptor.h"
#include "game/Services.h"
#include "objects/story/ScriptedCharacterEntity.h"
#include "player/PlayerClient.h"
#include "player/PlayerEntity.h"
#include "support/KindLevel.h"

#include <gtest/gtest.h>

namespace {

class VendorTest : public testing::Test {
protected:
    VendorTest() : level({PlacedKind{.kind = 68}}) {
        Level().chapter = 3;
        player.ResetForNewGame();
        player.BeginLevel();
        carried.money = 300;
        level.RunSeconds(5); // until he has said hello
    }

    // With pauses in which he is ready again.
    template <class... Steps> void Do(Steps... steps) { (..., (steps(), level.RunSeconds(0.1f))); }

    KindLevel level;
    PlayerEntity& player = level.Player();
    PlayerPersistent& carried = player.Client().persistent;
    ScriptedCharacterEntity& trader = static_cast<ScriptedCharacterEntity&>(*level.Find(68));
};

TEST_F(VendorTest, SellsWhatIsChosenAndConfirmed) {
    auto confirm = [&] { trader.Confirm(player); };
    auto next = [&] { trader.MoveSelection(player, 1); };
    Do(confirm, next); // weapons, the second one
    // This opens the offer for the chosen weapon, and nothing changes hands until the next
    // confirmation.
    Do(confirm);
    EXPECT_EQ(carried.inventory[45], 0);
    Do(confirm);
    EXPECT_EQ(carried.inventory[45], 1);
    // The price is 150, half of the 300 he came with.
    EXPECT_EQ(carried.money, 150);
    Do(confirm, confirm);
    EXPECT_EQ(carried.money, 150) << "he has one already";
}

TEST_F(VendorTest, SellsNothingToThePoorAndNothingDeclined) {
    auto confirm = [&] { trader.Confirm(player); };
    auto next = [&] { trader.MoveSelection(player, 1); };
    Do(confirm, next, confirm, [&] { trader.Decline(); });
    Do([&] { trader.Buy(player); });
    EXPECT_EQ(carried.money, 300);
    // One short of the price, so the comparison is tried right at its edge.
    carried.money = 149;
    Do(confirm, confirm);
    EXPECT_EQ(carried.inventory[45], 0);
    EXPECT_EQ(carried.money, 149);
}

} // namespace
