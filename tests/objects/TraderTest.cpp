/*
 * Checks how a trader greets, sells and says goodbye, by driving him in a small simulated level
 * and reading back his state and the player's belongings. A purchase by confirmations alone takes
 * three of them: the first opens a category, the second asks the price of the chosen offer, the
 * third pays. He doesn't listen while he greets or takes his leave, so the tests let simulated
 * time pass between steps. The fixture starts them after a greeting with 300 in money; tests that
 * vary the chapter or the greeting build their own level.
 */
#include "objects/trader/Trader.h"
#include "combat/items/ItemTable.h"
#include "engine/input/InputSystem.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/HudEvent.h"
#include "entities/ItemIndex.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "entities/StoryFlags.h"
#include "foundation/Log.h"
#include "foundation/Numbers.h"
#include "player/PlayerEntity.h"
#include "render/WorldRenderer.h"
#include "support/KindLevel.h"
#include "world/EntitySearch.h"

#include <fstream>
#include <gtest/gtest.h>
#include <nlohmann/json.hpp>
#include <vector>

namespace {

// The chapter is set before the five seconds run, as his stock depends on it, and the money after
// the reset, so that the sums in the tests count down from exactly 300.
class TraderTest : public testing::Test {
protected:
    TraderTest() : level({PlacedKind{.kind = Trader::Kind}}) {
        Level().chapter = 3;
        player.ResetForNewGame();
        player.BeginLevel();
        carried.money = 300;
        level.RunSeconds(5); // until he has said hello
    }

    // With pauses in which he is ready again.
    template <class... Steps> void Do(Steps... steps) { (..., (steps(), level.RunSeconds(0.1f))); }

    // The references below are bound through the level, so it has to stay the first member:
    // members are initialised in the order of their declaration.
    KindLevel level;
    PlayerEntity& player = level.Player();
    PlayerBelongings& carried = player.Record().carried;
    Trader& trader = static_cast<Trader&>(*level.Find(Trader::Kind));
};

TEST_F(TraderTest, SellsWhatIsChosenAndConfirmed) {
    auto confirm = [&] { trader.Confirm(player); };
    auto next = [&] { trader.MoveSelection(player, 1); };
    Do(confirm, next); // weapons, the second one
    Do(confirm);
    // The second confirmation has asked the price and hands over nothing yet.
    EXPECT_EQ(carried.inventory[ItemIndex::Shotgun], 0);
    Do(confirm);
    EXPECT_EQ(carried.inventory[ItemIndex::Shotgun], 1);
    EXPECT_EQ(carried.money, 150);
    // The 150 left would just pay for a second shotgun, so it is the one he owns that stops the
    // sale, not want of money.
    Do(confirm, confirm);
    EXPECT_EQ(carried.money, 150) << "he has one already";
}

TEST(Traders, OfferItemsByTheirNames) {
    for (int32_t row = 0; row < TraderCategory::Count; ++row)
        for (int32_t place = 0; place < TraderPlaces; ++place) {
            // An empty name marks an empty place and has to give null, while a name that is filled
            // in has to be found. A misspelt one gives null without being empty, and fails here
            // with that name printed.
            const TraderOffer& offer = GetTraderOffer(row, place);
            EXPECT_EQ(offer.Item() == nullptr, offer.item.empty()) << offer.item;
        }
}

// Each chapter that he comes to has a stock of its own.
TEST(Traders, HaveSomethingToSell) {
    for (const int32_t chapter : {1, 2, 3, 4, 6}) {
        KindLevel level({PlacedKind{.kind = Trader::Kind}});
        Level().chapter = chapter;
        PlayerEntity& player = level.PlacePlayer({0, 100, 25});
        player.Record().carried.money = 1000;
        // Outlasts the longest greeting timed in DontListenWhileTheyGreet, which is over by 1.9 +
        // 9 + 0.4 = 11.3 seconds.
        level.RunSeconds(12);
        for (int confirmed = 0; confirmed < 3; ++confirmed) { // what kind of thing, which, and yes
            static_cast<Trader&>(*level.Find(Trader::Kind)).Confirm(player);
            level.RunSeconds(0.2f);
        }
        // Nothing has moved the selection, so in each chapter the first place of the first
        // category has to be filled and cost something. How much doesn't matter here.
        EXPECT_LT(player.Record().carried.money, 1000) << chapter;
    }
}

TEST_F(TraderTest, IsLeftFromAnyPlace) {
    auto confirm = [&] { trader.Confirm(player); };
    Do(confirm, confirm); // the price of a pistol is asked
    EXPECT_TRUE(trader.ChosenOffer());
    Do([&] { trader.Leave(player); });
    EXPECT_EQ(trader.ChosenCategory(), 8) << "his door";
    // With the door chosen there is no offer left to pay for, so buying takes nothing, though the
    // price was asked a moment ago.
    trader.Buy(player);
    EXPECT_EQ(carried.money, 300);
}

TEST_F(TraderTest, SellsNothingToThePoorAndNothingDeclined) {
    auto confirm = [&] { trader.Confirm(player); };
    auto next = [&] { trader.MoveSelection(player, 1); };
    // Declining takes back the question of the price, so the Buy in the next step finds nothing
    // agreed and the 300 stay whole.
    Do(confirm, next, confirm, [&] { trader.Decline(); });
    Do([&] { trader.Buy(player); });
    EXPECT_EQ(carried.money, 300);
    // One less than the price of the shotgun, which is 150, so this tries the limit itself.
    carried.money = 149;
    Do(confirm, confirm);
    EXPECT_EQ(carried.inventory[ItemIndex::Shotgun], 0);
    EXPECT_EQ(carried.money, 149);
}

TEST_F(TraderTest, HasEmptyShelves) {
    Do([&] { trader.MoveSelection(player, 4); }, [&] { trader.Confirm(player); }); // healing, of which there are two
    // A step back from the first place goes round to the last. With two sorts of healing that
    // place is empty, so the two confirmations that follow have nothing to sell.
    Do([&] { trader.MoveSelection(player, -1); });
    EXPECT_FALSE(trader.ChosenOffer()) << "the last place";
    Do([&] { trader.Confirm(player); }, [&] { trader.Confirm(player); });
    EXPECT_EQ(carried.money, 300);
}

TEST_F(TraderTest, TakesHisTimeToGreetAndToSayGoodbye) {
    // Shows the offers, asks whether one is chosen and hides them again, so that the next probe
    // doesn't find them already open.
    const auto opens = [&] {
        trader.ShowOffers(player, true);
        const bool isOpen = trader.ChosenOffer();
        trader.ShowOffers(player, false);
        return isOpen;
    };
    // Starts the greeting again, which the fixture had let pass. The probes at 1.5 and 2.5 seconds
    // leave the greeting, and later the farewell, free to end anywhere between the two.
    trader.BeginVisit();
    level.RunSeconds(1.5f);
    EXPECT_FALSE(opens());
    level.RunSeconds(1);
    EXPECT_TRUE(opens());
    trader.Leave(player);
    level.RunSeconds(1.5f);
    EXPECT_FALSE(trader.Listens());
    level.RunSeconds(1);
    EXPECT_TRUE(trader.Listens());
}

TEST(Traders, DontListenWhileTheyGreet) {
    struct Case {
        int32_t chapter;
        bool hasPistol, hasLedger;
        int32_t flags;
        // Counted from the 1.9 seconds that have already run: he is still greeting then, and done
        // at most 0.4 seconds later.
        float seconds;
    };
    // In chapter 1 without a pistol, the ledger shortens the greeting from 9 to 6, and the flag
    // further to 4. At least one row has to name Case, or the type of the list couldn't be
    // deduced.
    for (const auto& [chapter, hasPistol, hasLedger, flags, seconds] : {Case{1, false, false, 0, 9},
                                                                        {1, false, true, 0, 6},
                                                                        {1, false, true, AmberFlag::SpokeWithTrader, 4},
                                                                        {1, true, true, 0, 6},
                                                                        {1, true, false, 0, 2},
                                                                        {2, true, false, 0, 2},
                                                                        {3, true, false, 0, 2}}) {
        KindLevel level({PlacedKind{.kind = Trader::Kind}});
        Level().chapter = chapter;
        PlayerEntity& player = level.PlacePlayer({0, 100, 25});
        player.Record().carried.inventory[ItemIndex::Pistol] = hasPistol;
        player.Record().carried.inventory[ItemIndex::Ledger] = hasLedger;
        player.storyFlags = flags;
        const auto& trader = static_cast<const Trader&>(*level.Find(Trader::Kind));
        // He still listens here because the greeting hasn't begun. In the first row he is then
        // busy at 1.9 + 9 = 10.9 seconds and listens again at 11.3.
        level.RunSeconds(1.9f);
        EXPECT_TRUE(trader.Listens());
        level.RunSeconds(seconds);
        EXPECT_FALSE(trader.Listens()) << chapter << ' ' << seconds;
        level.RunSeconds(0.4f);
        EXPECT_TRUE(trader.Listens()) << chapter << ' ' << seconds;
    }
}

TEST_F(TraderTest, ShowsThePriceInThreeDigits) {
    Do([&] { trader.Confirm(player); }, [&] { trader.MoveSelection(player, 1); }); // a shotgun
    std::vector<int32_t> frames;
    for (const Entity* part : EntitiesOfKind(ScreenPart::Kind))
        frames.push_back(part->frame);
    // Guards the iterators below, which reach past the ninth part. The price is found by its place
    // in the search, so a part added before it would shift the digits.
    ASSERT_EQ(frames.size(), 17);
    // The frames of the digits lie four apart: 1, 5 and 0 give 1 * 4 = 4, 5 * 4 = 20 and 0 * 4 =
    // 0.
    EXPECT_EQ(std::vector(frames.begin() + 6, frames.begin() + 9), (std::vector<int32_t>{4, 20, 0})) << "150";
}

TEST_F(TraderTest, WelcomesNobodyWhoLeaves) {
    trader.BeginVisit();
    trader.Leave(player);
    int lines = 0;
    // Added after both calls, so it counts the subtitles of the following four seconds. A greeting
    // is over after 2.5, so a welcome still to come would be heard.
    Game().hudEvents.Add([&](const HudEvent& event) { lines += std::holds_alternative<News::Subtitle>(event); });
    level.RunSeconds(4);
    EXPECT_EQ(lines, 0);
}

TEST_F(TraderTest, PutsNoWeaponInAnEmptyHand) {
    auto confirm = [&] { trader.Confirm(player); };
    carried.holsteredWeapon = ItemTable::Find(ItemIndex::Pistol);
    carried.weapon = carried.requestedWeapon = nullptr;
    Do(
        confirm, [&] { trader.MoveSelection(player, 1); }, confirm, confirm);
    // The shotgun takes the pistol's place as the holstered weapon, and since nothing is requested
    // the hand stays empty.
    EXPECT_EQ(carried.holsteredWeapon, ItemTable::Find(ItemIndex::Shotgun));
    EXPECT_EQ(carried.requestedWeapon, nullptr);
}

TEST_F(TraderTest, SaysWhatCanBeReadAndHeard) {
    LogCapture log;
    int lines = 0;
    Game().hudEvents.Add([&](const HudEvent& event) {
        const auto* line = std::get_if<News::Subtitle>(&event);
        if (!line) return;
        ++lines;
        // The path is relative, so the test has to run from the directory that holds "content".
        std::ifstream file("content/sources/texts/en/" + ToLower(line->table) + ".json");
        // Returns from this callback alone, not from the test, and keeps the parser from throwing
        // on a file that didn't open.
        ASSERT_TRUE(file) << line->table;
        EXPECT_TRUE(nlohmann::json::parse(file).contains(line->text)) << line->text;
    });
    auto confirm = [&] { trader.Confirm(player); };
    Do(confirm, confirm, confirm, [&] { trader.Decline(); });
    // Without a single subtitle the checks in the callback wouldn't run and the test would prove
    // nothing about the texts.
    EXPECT_GT(lines, 0);
    EXPECT_FALSE(log.Contains("there is no sound event"));
}

// The boards with categories and offers stand on either side of him.
TEST_F(TraderTest, MouseChoosesByPointing) {
    ViewCamera& view = Renderer().mainView;
    // The camera stands 150 units from him along x and is turned to face him, so that both boards
    // are in view.
    view.SetViewOrigin(trader.position + Vector3{150, 0, 60}, {0, 180, 0});
    auto pointAt = [&](Vector3 place) {
        // The step runs after pointAt has returned, so it takes a copy of the place. Where that is
        // on the screen is worked out when the step runs.
        return [=, &view, this] { engine::InputSystem::PlacePointer(view.PlaceOnScreen(trader.position + place)); };
    };
    // Rows lie 9.5 apart, counted down from 95.5: the second is at 86, the third at 76.5.
    constexpr float third = 95.5f - 2 * 9.5f, second = 95.5f - 9.5f;
    auto confirm = [&] { trader.Confirm(player); };
    // Pointing at an offer spares the confirmation that opens the category, so two are enough: one
    // asks the price, the other pays 25 of the 300.
    Do(pointAt({18, -60, third}), pointAt({18, 60, second}), confirm, confirm);
    EXPECT_EQ(carried.inventory[ItemIndex::Shells], 5) << "the second sort of ammunition, the third category";
    EXPECT_EQ(carried.money, 275);

    // Confirms while the button is down, then releases it and begins a new frame, so that each
    // click starts from a released button.
    auto click = [&] {
        engine::InputControl& button = *engine::InputSystem::Mouse().Find("left");
        engine::InputSystem::Feed(button, 1);
        trader.Confirm(player);
        engine::InputSystem::Feed(button, 0);
        engine::InputSystem::BeginFrame();
    };
    // As plain confirmations, four would be enough to open the category, ask the price and pay.
    Do(pointAt({18, -60, third}), click, click, click, click);
    EXPECT_EQ(carried.money, 275) << "clicks on a category only open it";
    // The pointer belongs to the input system and not to the fixture, so it would otherwise stay
    // on the board for later tests.
    engine::InputSystem::PlacePointer({-1, -1});
}

} // namespace
