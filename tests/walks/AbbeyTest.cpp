/*
 * Plays through the abbey's maps in the running game by lists of steps. A Visitor starts a map,
 * removes the people and small creatures, and does each step in turn until one fails; the tests
 * then look at the inventory or at the map that follows. The steps build on one another, since
 * each walk begins where the last one ended and may need a door or bars that an earlier use has
 * moved. The test of the novice does without a Visitor, because it needs the people.
 */
#include "entities/CharacterNames.h"
#include "entities/Entity.h"
#include "entities/PlayerClient.h"
#include "entities/StoryHooks.h"
#include "objects/creatures/SmallCreature.h"
#include "player/PlayerEntity.h"
#include "story/StoryTalk.h"
#include "support/ActiveEntities.h"
#include "support/ScriptedPlayer.h"
#include "support/ShippedGame.h"
#include "world/EntityPairTable.h"
#include "world/EntityWorld.h"

#include <gtest/gtest.h>

// What the maps of the abbey ask for, done by the keys that people use while nobody disturbs.

namespace {

// Fall only lets time pass, and its place isn't read, which is why the lists leave it empty.
enum class Move { Walk, Use, Fall };

// For a use the height matters, since the whole place is handed on. For a walk only x and y are,
// so a height there merely tells the reader on which storey he is.
struct Step {
    Move deed;
    Vector3 place;
};

// Comes when nobody is at home.
class Visitor {
public:
    explicit Visitor(const char* map) : game(map), player(game) {
        // Only notes a failure and goes on, because gtest's ASSERT can't be used in a constructor.
        EXPECT_TRUE(game.WaitFor(map));
        player.Wait(0.5f);
        for (Entity* entity : ActiveEntities())
            if (entity->IsActor() || dynamic_cast<const SmallCreature*>(entity)) World().Free(*entity);
    }

    // The first step that can't be done, or -1.
    int Do(std::initializer_list<Step> steps) {
        // Counts from zero, so an answer of 3 means that the fourth step failed.
        int number = 0;
        for (const Step& step : steps) {
            if (!Do(step)) {
                // The place tells where he got stuck, and the number that the caller compares with
                // -1 tells on which step. Both are reported, since ADD_FAILURE doesn't end the
                // test.
                const Vector3 here = ScriptedPlayer::Body().position;
                ADD_FAILURE() << "came as far as " << here.x << ' ' << here.y << ' ' << here.z;
                return number;
            }
            ++number;
        }
        return -1;
    }

    // Must stay before the player, who is built from it: members are made in this order and
    // destroyed in the reverse one.
    ShippedGame game;
    ScriptedPlayer player;

private:
    // Only a walk can fail. The answer of Use is dropped, so a switch that wasn't reached shows
    // only when a later walk is blocked; when a list fails, look at the uses before the reported
    // step as well.
    bool Do(const Step& step) {
        // The patience holds for each walk, not for the whole list.
        constexpr float patience = 25, machinesNeed = 2.5f;
        if (step.deed == Move::Walk) return player.WalkStraight(Vector2(step.place), patience);
        if (step.deed == Move::Use) player.Use(step.place);
        // Reached by both Use and Fall, so that doors, lifts and the fall itself have time to end
        // before the next step.
        player.Wait(machinesNeed);
        return true;
    }
};

class Abbey : public testing::Test {
protected:
    void SetUp() override {
        // Skipping in SetUp keeps gtest from running the body of the test, which would need the
        // built levels.
        if (!ShippedGame::IsBuilt()) GTEST_SKIP() << "`ninja playable` builds the levels";
    }
};

} // namespace

// In through the gang's yard, up to the bell, after it into the well, through the cistern, and out by the door that was
// shut.
TEST_F(Abbey, BellOpensTheWell) {
    using enum Move;
    Visitor visitor("birch_1");
    // Walks go straight and look for no way, so each corner needs a step of its own, and the way
    // back from a switch is written out again in reverse. The empty Fall gives him time to drop
    // down the well, which is why the uses after it lie at -80 and -150, while the last one before
    // it was at 434.
    EXPECT_EQ(-1, visitor.Do({{Walk, {90, 0, 0}},
                              {Walk, {90, -390, 0}},
                              {Walk, {864, -390, 0}},
                              {Walk, {864, -578, 0}},
                              {Walk, {1075, -578, 0}},
                              {Walk, {1075, -790, 0}},
                              {Walk, {800, -780, 0}},
                              {Walk, {790, -736, 0}},
                              {Use, {730, -736, 48}},
                              {Walk, {630, -736, 0}},
                              {Walk, {620, -900, 0}},
                              {Walk, {430, -860, 0}},
                              {Walk, {312, -920, 0}},
                              {Use, {312, -956, 50}},
                              {Walk, {430, -860, 0}},
                              {Walk, {600, -860, 0}},
                              {Walk, {600, -560, 0}},
                              {Walk, {650, -544, 0}},
                              {Walk, {288, -544, 0}},
                              {Walk, {300, -900, 0}},
                              {Use, {262, -948, 304}},
                              {Walk, {288, -928, 0}},
                              {Walk, {680, -928, 0}},
                              {Walk, {680, -556, 0}},
                              {Walk, {557, -560, 0}},
                              {Use, {557, -500, 434}},
                              {Walk, {488, -560, 0}},
                              {Walk, {488, -700, 0}},
                              {Fall, {}},
                              {Walk, {290, -822, 0}},
                              {Walk, {160, -840, 0}},
                              {Use, {104, -840, -80}},
                              {Walk, {50, -840, 0}},
                              {Walk, {50, -400, 0}},
                              {Walk, {50, -262, 0}},
                              {Walk, {490, -266, 0}},
                              {Walk, {490, -20, 0}},
                              {Walk, {680, -20, 0}},
                              {Use, {714, -20, -150}},
                              {Walk, {490, -20, 0}},
                              {Walk, {490, -266, 0}},
                              {Walk, {50, -262, 0}},
                              {Walk, {50, -400, 0}},
                              {Walk, {50, -840, 0}},
                              {Walk, {160, -850, 0}},
                              {Walk, {160, -540, 0}},
                              {Use, {160, -470, 48}},
                              {Walk, {160, -390, 0}}}));
}

// The map table opens the way to the loft. The switches there and on the gallery move the last shelf; behind it lie the
// key and the stair, whose bars rise for three books.
TEST_F(Abbey, LibraryCanBeRead) {
    using enum Move;
    Visitor visitor("birch_2");
    // The list is split here because the pause that follows is longer than the 2.5 seconds that a
    // step can wait.
    EXPECT_EQ(-1, visitor.Do({{Walk, {110, 0, 0}}, {Walk, {110, -216, 0}}, {Walk, {470, -216, 0}}}));
    visitor.player.Wait(30); // two monks talk
    // Begins by walking back the way he came. The uses must keep their order, since each one may
    // open the way for the walks after it. He then leaves by the upper storey and comes back
    // through the hall to get behind the shelf.
    EXPECT_EQ(
        -1,
        visitor.Do({{Walk, {110, -216, 0}},  {Walk, {110, 0, 0}},    {Walk, {550, 0, 0}},    {Walk, {577, -190, 0}},
                    {Walk, {890, -200, 0}},  {Walk, {897, -330, 0}}, {Walk, {830, -330, 0}}, {Use, {830, -392, 50}},
                    {Walk, {880, -348, 0}},  {Use, {912, -350, 92}}, {Walk, {897, -330, 0}}, {Walk, {878, -200, 0}},
                    {Walk, {577, -190, 0}},  {Walk, {550, 0, 0}},    {Walk, {110, 0, 0}},    {Walk, {110, -216, 0}},
                    {Walk, {480, -216, 0}},  {Walk, {480, -330, 0}}, {Walk, {700, -330, 0}}, {Use, {700, -374, 268}},
                    {Walk, {1050, -330, 0}}, {Walk, {1050, 330, 0}}, {Walk, {900, 340, 0}},  {Use, {900, 392, 226}},
                    {Walk, {1050, 330, 0}},  {Walk, {1050, 216, 0}}, {Walk, {1176, 216, 0}}, {Walk, {1392, 216, 0}},
                    {Walk, {1392, 432, 0}},  {Walk, {1176, 432, 0}}, {Walk, {1176, 216, 0}}, {Walk, {900, 216, 0}},
                    {Walk, {880, 130, 0}},   {Walk, {620, 130, 0}},  {Walk, {596, 60, 0}},   {Use, {564, 60, 526}},
                    {Walk, {600, 24, 0}},    {Use, {600, -20, 518}}, {Walk, {620, 130, 0}},  {Walk, {880, 130, 0}},
                    {Walk, {900, 216, 0}},   {Walk, {1176, 216, 0}}, {Walk, {1176, 432, 0}}, {Walk, {1392, 432, 0}},
                    {Walk, {1392, 216, 0}},  {Walk, {1176, 216, 0}}, {Walk, {1050, 216, 0}}, {Walk, {1050, -290, 0}},
                    {Walk, {940, -330, 0}},  {Walk, {480, -330, 0}}, {Walk, {480, -216, 0}}, {Walk, {110, -216, 0}},
                    {Walk, {110, 0, 0}},     {Walk, {550, 0, 0}},    {Walk, {577, -190, 0}}, {Walk, {878, -200, 0}},
                    {Walk, {990, -228, 0}},  {Walk, {1060, 0, 0}},   {Walk, {1230, 0, 0}},   {Walk, {1275, -9, 0}}}));
    // The same place in the inventory that VaultLeadsToCopper fills by hand; change both together.
    constexpr int vaultKey = 34;
    // Asks for exactly one key. Without it the test is failed, but the walk still goes on and
    // shows what else doesn't work.
    EXPECT_EQ(1, ScriptedPlayer::Body().Client().persistent.inventory[vaultKey]);
    // Somebody sets the library on fire, and its door shuts the stair until the rain water runs.
    EXPECT_EQ(-1,
              visitor.Do({{Walk, {1262, 40, 0}}, {Walk, {1060, 0, 0}},  {Walk, {830, 20, 0}},  {Walk, {486, 20, 0}},
                          {Walk, {486, 225, 0}}, {Walk, {464, 350, 0}}, {Walk, {464, 470, 0}}, {Walk, {570, 470, 0}},
                          {Walk, {585, 560, 0}}, {Use, {622, 600, 50}}, {Walk, {570, 470, 0}}, {Walk, {464, 470, 0}},
                          {Walk, {464, 350, 0}}, {Walk, {486, 225, 0}}, {Walk, {486, 20, 0}},  {Walk, {830, 20, 0}},
                          {Walk, {1060, 0, 0}},  {Walk, {1262, 40, 0}}, {Walk, {1400, 0, 0}},  {Walk, {1950, 0, 0}}}));
    // The last walk may end early because the exit takes him, and that counts as done. Only the
    // name of the new map proves that he went through.
    EXPECT_TRUE(visitor.game.WaitFor("birch_3"));
}

// The key from the library opens the vault, and the wagon takes along whoever has seen the bells.
TEST_F(Abbey, VaultLeadsToCopper) {
    using enum Move;
    // Starts this map afresh instead of coming from the library, so nothing that was collected
    // there is carried over.
    Visitor visitor("birch_3");
    constexpr int vaultKey = 34;
    // Stands in for the library's key, so that this test doesn't depend on the one before.
    ScriptedPlayer::Body().Client().persistent.inventory[vaultKey] = 1;
    // A list of its own, because a film has to be seen before he can walk on.
    EXPECT_EQ(-1, visitor.Do({{Walk, {-900, 0, 0}}}));
    // Returns as soon as he is in play again, and fails if that takes more than thirty seconds.
    EXPECT_TRUE(visitor.player.SitThroughFilms(30, false));
    // The three Falls wait 7.5 seconds in all for the water. The switch at 1812, -232 is used
    // twice: once to get up to the storey at 128, and once more after he has come down.
    EXPECT_EQ(-1, visitor.Do({{Walk, {450, 0, 0}},
                              {Walk, {650, 0, 0}},
                              {Use, {687, 0, 39}}, // the water runs off
                              {Fall, {}},
                              {Fall, {}},
                              {Fall, {}},
                              {Walk, {500, 0, 0}},
                              {Walk, {500, -266, 0}},
                              {Walk, {566, -266, 0}},
                              {Walk, {566, -76, 0}},
                              {Walk, {760, -76, 0}},
                              {Walk, {1000, -160, 0}},
                              {Walk, {1122, -160, 0}},
                              {Walk, {1122, 310, 0}},
                              {Walk, {1190, 310, 0}},
                              {Walk, {1190, 0, 0}},
                              {Walk, {1800, 0, 0}},
                              {Walk, {1812, -170, 0}},
                              {Use, {1812, -232, 48}}, // up to the wheel of the bars
                              {Walk, {1812, -520, 128}},
                              {Walk, {1590, -520, 128}},
                              {Walk, {1590, -180, 128}},
                              {Walk, {1300, -180, 128}},
                              {Use, {1264, -180, 178}},
                              {Walk, {1590, -180, 128}},
                              {Walk, {1590, -520, 128}},
                              {Walk, {1812, -520, 128}},
                              {Walk, {1812, -300, 0}},
                              {Use, {1812, -232, 48}},
                              {Walk, {1800, 0, 0}},
                              {Use, {1876, 0, 48}},
                              {Walk, {2060, -79, 0}},
                              {Use, {2088, -79, 60}}})); // the saw, which takes a minute
    // With the 2.5 seconds after the last use, that makes 68.5, somewhat more than the minute that
    // the saw takes.
    visitor.player.Wait(66);
    EXPECT_EQ(-1, visitor.Do({{Walk, {2075, -20, 0}}}));
    // The answer isn't checked, since the map that comes next decides.
    visitor.player.SitThroughFilms(30, false);
    EXPECT_TRUE(visitor.game.WaitFor("copper_0"));
}

// The novice takes the player's money to the bellringers: he goes there, they come, and one of them thanks him.
TEST_F(Abbey, NovicePaysHisDebt) {
    ShippedGame game("birch_1");
    // Ends the test at once, since without the map there is nobody to find.
    ASSERT_TRUE(game.WaitFor("birch_1"));
    ScriptedPlayer player(game);
    player.Wait(1);
    Entity& payer = ScriptedPlayer::Body();
    Entity* novice = Story().FindCharacter(Person::Aldous);
    Entity* bellringer = Story().FindCharacter(Person::Maud);
    // Both are dereferenced below, so the test has to end here if one is missing.
    ASSERT_TRUE(novice && bellringer);
    // A known sum, so that the zero further down shows that all of it was taken.
    payer.Client().persistent.money = 10;
    Pairs().CreateRecord(*novice, payer);
    // Put straight to the story and not through the keys, so neither the walk to the novice nor
    // the choice of a word can spoil the test.
    Story().PlayerTalk(Question::Debt, payer, *novice, 1);
    // No frame has passed since the talk, so the money must be gone within the call itself.
    EXPECT_EQ(payer.Client().persistent.money, 0);
    // Has to last for his way there, for their coming and for the thanks.
    player.Wait(20);
    // Looks at her last line only, so it would also fail if she thanked him and then said
    // something else within that time.
    EXPECT_EQ(bellringer->lastLine.category, 24);
    EXPECT_EQ(bellringer->lastLine.index, 6);
    EXPECT_LT(Distance(novice->position, bellringer->position), 256);
    const Vector3 place = novice->position;
    // Two looks, two seconds apart: less than 8 units between them means that he has stopped and
    // isn't just passing by.
    player.Wait(2);
    EXPECT_LT(Distance(novice->position, place), 8) << "he stands there";
}
