/*
 * Checks when thugs take up, change and drop an enemy, how they fight and die, and how hidden ones
 * come out. Most tests use a fixture with a thug and a player, and two derived fixtures start the
 * thug hidden, one of them with a bell to run to. Tests that need several settings build a level
 * of their own for each. The usual course is to cause hostility, a death or a use, play some
 * seconds, and read the enemy, health or position of the thug.
 */
#include "ThugTest.h"

#include "characters/quarrels/CharacterQuarrels.h"
#include "combat/items/ItemTable.h"
#include "combat/weapons/WeaponInHand.h"
#include "entities/KindTable.h"
#include "support/player/PlayersHands.h"
#include "world/CharacterRelations.h"

#include <gtest/gtest.h>
#include <tuple>
#include <utility>

namespace {

TEST_F(ThugTest, HuntsNobodyWhoWatchesAFilm) {
    MakeHostile(thug, player);
    level.Play(2);
    ASSERT_EQ(thug.enemy, &player);
    player.Record().film = &player; // any entity will do
    // The health is noted only after this short while, so hurt already on its way when the film
    // begins is not counted.
    level.RunSeconds(0.2f);
    const float health = player.health;
    level.Play(5);
    EXPECT_FALSE(thug.enemy);
    EXPECT_EQ(player.health, health);
    // Hostility outlasts the film: with nobody provoking him again, he has to find his enemy
    // within 3 seconds.
    player.Record().film = nullptr;
    level.Play(3);
    EXPECT_EQ(thug.enemy, &player);
}

TEST_F(ThugTest, FightsNobodyWhomNothingHurts) {
    player.isImmune = true;
    MakeHostile(thug, player);
    level.Play(2);
    EXPECT_FALSE(thug.enemy);
}

TEST_F(ThugTest, LiesStillDuringAFilmWhenItIsDead) {
    MakeHostile(thug, player);
    level.Play(2);
    Kill(thug);
    // The enemy is put back by hand, so that the film has a dead thug with an enemy to deal with.
    // The 6 seconds before the frame is noted let the fall come to its end.
    thug.enemy = &player;
    level.RunSeconds(6);
    const int32_t frame = thug.frame;
    player.Record().film = &player; // any entity will do
    level.RunSeconds(1);
    EXPECT_EQ(thug.frame, frame);
}

// Who has a club strikes, unless he is timid: then he keeps away.
TEST(Thugs, StrikeWhoThreatensThemByTheirTemperament) {
    // The line lies between 2 and 3: temperaments 0 to 2 keep away and 3 and 5 strike. So much
    // health lets the player outlast ten seconds of blows, and any loss shows.
    for (const auto& [temperament, strikes] : {std::pair{0, false}, {1, false}, {2, false}, {3, true}, {5, true}}) {
        KindLevel level({{.kind = Kinds::Thug,
                          .options = {"club"},
                          .keys = {{"angle", "0"}, {"temperament", std::to_string(temperament)}},
                          .origin = {0, 0, 30}}});
        PlayerEntity& player = level.PlacePlayer({150, 0, 25}, ItemIndex::Pipe);
        player.health = 10000;
        MakeHostile(*level.FindCharacter(Kinds::Thug), player);
        level.Play(10);
        EXPECT_EQ(player.health < 10000, strikes) << temperament;
    }
}

// One whom a level makes weak costs a newcomer little, however fierce he is.
TEST(Thugs, StrikeAsHardAsTheirLevelSays) {
    KindLevel level({{.kind = Kinds::Thug,
                      .options = {"club"},
                      .keys = {{"angle", "0"}, {"temperament", "6"}, {"blow_damage", "3"}},
                      .origin = {0, 0, 30}}});
    PlayerEntity& player = level.PlacePlayer({60, 0, 25}, ItemIndex::Pipe);
    player.health = 10000;
    MakeHostile(*level.FindCharacter(Kinds::Thug), player);
    // Runs frame by frame and stops at the first loss, for at most 600 frames or 10 seconds. More
    // than one blow would spoil the bound below, which allows a loss of less than 4.
    for (int frame = 0; frame < 600 && player.health == 10000; ++frame)
        level.RunSeconds(1.0f / 60);
    EXPECT_LT(player.health, 10000);
    EXPECT_GT(player.health, 10000 - 4); // by the skill it may be a little more than 3, or less
}

// Nobody hides right before the gun that he hides from.
TEST_F(ThugTest, StandsAndFightsAtArmsLength) {
    PutAt({80, 0, 25});
    level.Play(3);
    EXPECT_LT(player.health, 1000);
}

TEST_F(ThugTest, TurnsToWhoComesMuchCloser) {
    Entity& friendOfHis = *level.Spawn({.kind = Kinds::Thug, .keys = {{"side", "1"}}, .origin = {-450, 0, 30}});
    level.Play(0.5f);
    MakeHostile(thug, player);
    // His enemy is a friend of the player's 450 units away behind him, while the player appears 80
    // units in front. Within 0.3 seconds the nearer one must take over.
    thug.enemy = &friendOfHis;
    thug.eulerAngles.y = 0;
    PutAt({80, 0, 25});
    level.Play(0.3f);
    EXPECT_EQ(thug.enemy, &player);
}

TEST_F(ThugTest, SeesANewWeaponComeToHand) {
    const ItemDef& shotgun = *ItemTable::Find(ItemIndex::Shotgun);
    carried.magazine[1] = 5;
    // Set directly, so that he is in a fight without a frame being run. The request for the
    // shotgun has to come from the giving itself.
    thug.enemy = &player;
    shotgun.GiveUnloadedTo(player);
    EXPECT_EQ(carried.requestedWeapon, &shotgun);
}

// Also where its enemy sees it.
TEST_F(ThugTest, JoinsAFightWhenItsDelayIsOver) {
    thug.reaction.delay = 5;
    MakeHostile(thug, player);
    // Four seconds are short of the delay of 5, so he must not have joined yet. After two more the
    // delay is over.
    level.Play(4);
    EXPECT_FALSE(thug.enemy);
    level.Play(2);
    EXPECT_EQ(thug.enemy, &player);
}

TEST_F(ThugTest, IsStruckOnlyByABladeThatMeetsIt) {
    level.PlacePlayer({60, 0, 25}, ItemIndex::Knife);
    PlayerRecord& record = player.Record();
    // Asking again for the weapon he already has puts it in hand before the first stroke.
    record.carried.requestedWeapon = record.carried.weapon;
    HoldRequestedWeapon(player);
    const Vector3 place = thug.position;
    // Only the last stroke goes straight at the thug. The others miss by 30 degrees to one side,
    // by 40 degrees in pitch and by 30 degrees to the other side.
    for (const auto& [pitch, yaw, isStruck] :
         {std::tuple{0.0f, 150.0f, false}, {-40.0f, 180.0f, false}, {0.0f, 210.0f, false}, {0.0f, 180.0f, true}}) {
        // Each stroke must find him whole and in the same place, since an earlier one may have
        // hurt or moved him.
        thug.health = thug.maxHealth;
        thug.position = place;
        Collision().LinkEntity(thug);
        record.lookAngles = {pitch, yaw, 0};
        record.buttons = UserButton::Attack;
        level.RunSeconds(2);
        EXPECT_EQ(thug.health < thug.maxHealth, isStruck) << pitch << ' ' << yaw;
    }
}

TEST_F(ThugTest, HesitatesNoLongerWhenItsComradeFalls) {
    Character& comrade =
        *ToCharacter(level.Spawn({.kind = Kinds::Thug, .keys = {{"side", "2"}}, .origin = {0, 100, 30}}));
    // With a delay of 60 he would not join within these few seconds on his own account, so the
    // death must have ended it.
    comrade.reaction.delay = 60;
    level.Play(1);
    Kill(thug);
    level.Play(3);
    EXPECT_EQ(comrade.enemy, &player);
}

// Also when the weapon is away again.
TEST_F(ThugTest, LetsNoMurderPassThatItSees) {
    level.PutWeaponAway();
    const auto murderAt = [&](Vector3 place) {
        Kill(*level.Spawn({.kind = Kinds::Bystander, .origin = place}));
        level.Play(1);
    };
    // The first murder is out of his sight and must leave him without an enemy. The second happens
    // in front of him and is enough, though the player holds no weapon.
    murderAt({-200, 0, 30}); // behind its back
    EXPECT_FALSE(thug.enemy);
    murderAt({250, 60, 30});
    EXPECT_EQ(thug.enemy, &player);
}

TEST_F(ThugTest, AvengesAComradeWhoFallsBeforeItsEyes) {
    level.PutWeaponAway();
    Entity& comrade = *level.Spawn({.kind = Kinds::Thug, .keys = {{"side", "2"}}, .origin = {250, 60, 30}});
    level.Play(1);
    // He must be at peace before the death, or the enemy found afterwards would prove nothing.
    ASSERT_FALSE(thug.enemy);
    Kill(comrade);
    level.Play(1);
    EXPECT_EQ(thug.enemy, &player);
}

TEST_F(ThugTest, DiesAndLeavesItsWeapon) {
    level.Play(1);
    Kill(thug);
    EXPECT_EQ(thug.deathState, DeathState::Dead);
    // A dead thug has no place among the relations any more, which is what -1 stands for.
    EXPECT_EQ(thug.relationPlace, -1);
    // The name of the pistol in the item table leads to its kind, and an entity of that kind must
    // now be in the level.
    EXPECT_TRUE(level.Find(FindKindByName(ItemTable::Find(ItemIndex::Pistol)->name)->kind));
    level.Play(5);
    EXPECT_TRUE(thug.worldFlags & WorldFlag::Body);
    // The top of the box lies below the origin, so the body no longer stands in the way at the
    // height of a man.
    EXPECT_LT(thug.boundsMax.z, 0);

    // The body goes only after the player has turned away and stands far off, here at x 1100.
    player.eulerAngles.y = 0; // looks away
    player.position.x = 1100;
    level.Play(15);
    EXPECT_FALSE(thug.isActive);
}

TEST_F(ThugTest, FightsOnAfterALoad) {
    level.Play(9);
    ASSERT_EQ(thug.enemy, &player);
    const auto saved = KindLevel::Save();
    KindLevel::Load(saved);
    // Saving again right after the load must give the same entry for the thug, so nothing of him
    // is lost or altered on the way. He is looked up anew, and his enemy must be the player
    // himself and not a copy.
    const auto again = KindLevel::Save();
    Character* restored = level.FindCharacter(Kinds::Thug);
    ASSERT_TRUE(restored);
    const auto slot = static_cast<size_t>(restored->slotIndex);
    EXPECT_EQ(KindLevel::Describe(again[slot]), KindLevel::Describe(saved[slot]));
    EXPECT_EQ(restored->enemy, &player);
}

class HiddenThugTest : public ThugTest {
protected:
    HiddenThugTest() : ThugTest({"hidden", "hostile"}) {}
};

TEST_F(HiddenThugTest, ComesOutWhenTriggered) {
    level.Play(1);
    EXPECT_TRUE(thug.worldFlags & WorldFlag::Hidden);
    // While hidden he is kept out of the relations, as a dead one is.
    EXPECT_EQ(thug.relationPlace, -1);
    thug.BeUsed(&player, &player);
    level.Play(0.2f);
    EXPECT_FALSE(thug.worldFlags & WorldFlag::Hidden);
    EXPECT_EQ(thug.collisionKind, CollisionKind::Box);
    level.Play(3);
    EXPECT_EQ(thug.enemy, &player);
}

// Somebody else has set it off, and the player is behind them with empty hands.
TEST(HiddenThugs, ComeForThePlayerIfTheyAreHostile) {
    // Nobody is named as the one who used him, so the word alone decides. A hostile one takes the
    // player for his enemy, a touchy one leaves him in peace.
    for (const auto& [word, comes] : {std::pair{"hostile", true}, {"touchy", false}}) {
        KindLevel level(
            {{.kind = Kinds::Thug, .options = {"hidden", word}, .keys = {{"side", "2"}}, .origin = {0, 0, 30}}});
        level.PlacePlayer({-300, 0, 25});
        level.RunSeconds(1);
        Character& thug = *level.FindCharacter(Kinds::Thug);
        thug.BeUsed(nullptr, nullptr);
        level.RunSeconds(1);
        EXPECT_EQ(thug.enemy == &level.Player(), comes) << word;
    }
}

TEST_F(HiddenThugTest, WaitsUntilThePlayerAndWhoFollowsHimHaveLeftItsPlace) {
    level.Play(1);
    const Vector3 away = player.position;
    // Only 28 units aside and 44 up, so the two boxes still overlap although the origins are
    // apart.
    const Vector3 leapingBesideIt = thug.position + Vector3{28, 0, 44};
    thug.BeUsed(&player, &player);
    for (const Vector3 place : {leapingBesideIt, thug.position}) {
        player.position = place;
        level.Play(1);
        // He must neither come out into the player nor kill him by doing so.
        EXPECT_GE(player.health, 1);
        EXPECT_TRUE(thug.worldFlags & WorldFlag::Hidden);
    }
    player.position = away;
    // The player is gone, but a companion who follows him now fills the same place and must hold
    // the thug back just as well. Once he leaves too, the use given earlier still takes effect
    // without another one.
    Character& companion = level.AddCharacter(thug.position);
    companion.leader = &player;
    companion.health = 100;
    Relations().Register(companion);
    level.Play(1);
    EXPECT_TRUE(thug.worldFlags & WorldFlag::Hidden);
    companion.position = away;
    level.Play(1);
    EXPECT_FALSE(thug.worldFlags & WorldFlag::Hidden);
}

class AlarmedThugTest : public ThugTest {
protected:
    AlarmedThugTest()
        : ThugTest({"hidden", "hostile", "club"},
                   {.kind = Kinds::WalkPoint, .keys = {{"label", "bell"}}, .origin = {-300, 0, 30}}) {
        // Names the walk point at x -300 as his alarm, before any test lets the level run.
        thug.plan.alarmLabel = "bell";
    }
};

// Also with his enemy in sight.
TEST_F(AlarmedThugTest, RunsToTheBellBeforeItFights) {
    level.Play(1);
    thug.BeUsed(&player, &player);
    level.Play(2);
    // Being beyond x -250 after 2 seconds means that he went for the bell and did not stop to
    // fight.
    EXPECT_LT(thug.position.x, -250);
}

TEST_F(AlarmedThugTest, RunsToTheBellThoughHisEnemyHides) {
    level.Play(1);
    thug.reaction.range = 1;
    thug.BeUsed(&player, &player);
    level.Play(2);
    EXPECT_LT(thug.position.x, -250);
}

TEST_F(ThugTest, PlaysMovesBothWays) {
    // Moves 0 and 75 lie just outside the range and give an empty move, while 74 is still a real
    // one.
    EXPECT_EQ(thug.GetMove(0).frames.size(), 0u);
    EXPECT_EQ(thug.GetMove(75).frames.size(), 0u);
    EXPECT_EQ(thug.GetMove(74).firstFrame, 355);
    thug.SetMove(15); // backwards from 354 to 348
    thug.frame = 354;
    EXPECT_FLOAT_EQ(thug.CurrentFrame().distance, -25.544f);
    // This differs from the distance at frame 354, so FirstFrame is not the frame on which the
    // backward move begins.
    EXPECT_FLOAT_EQ(thug.FirstFrame().distance, -23.02f);
    thug.frame = 10; // of another move
    // A frame that does not belong to the move falls back to the same value as FirstFrame.
    EXPECT_FLOAT_EQ(thug.CurrentFrame().distance, -23.02f);
}

} // namespace
