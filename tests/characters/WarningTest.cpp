/*
 * Plays short scenes between a thug and the player and reads from enemy, health and voice when a
 * warning turns into a fight and when the fight ends again. A test first arranges distance,
 * weapon, sides or border, then lets time run with level.Play and compares. Two derived fixtures
 * add a territory border or a breakable wall to the thug's level. Several tests assert the fight
 * before they check the peace, which would say nothing otherwise.
 */
#include "ThugTest.h"

#include "characters/quarrels/CharacterQuarrels.h"
#include "combat/items/ItemTable.h"
#include "combat/shots/ShotSystem.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "player/PlayerCommands.h"
#include "story/StoryTalk.h"
#include "support/WalkedLevel.h"
#include "world/CharacterRelations.h"
#include "world/Senses.h"

#include <algorithm>
#include <gtest/gtest.h>
#include <vector>

// Whoever comes armed, or where he has no business, is told first.

namespace {

TEST_F(ThugTest, WarnsWhoComesArmedAndAttacksThen) {
    // Three seconds in he is still only warned; twelve seconds in the thug has begun to fight.
    level.Play(3);
    EXPECT_FALSE(thug.enemy);
    level.Play(9);
    EXPECT_EQ(thug.enemy, &player);
    EXPECT_LT(player.health, 1000);
    // High enough to outlast the fight, for a dead player would lose his enemy without having put
    // anything away.
    player.health = 100000;
    level.PutWeaponAway();
    level.Play(20);
    EXPECT_FALSE(thug.enemy) << "he has put it away";
    level.DrawWeapon();
    level.Play(20);
    EXPECT_EQ(thug.enemy, &player) << "he has drawn it again";
}

TEST_F(ThugTest, WarnsNobodyWhoseFriendsItsComradesFight) {
    Character& friendOfPlayer =
        *ToCharacter(level.Spawn({.kind = Kinds::Bruiser, .keys = {{"side", "1"}}, .origin = {-250, 200, 30}}));
    Character& comrade =
        *ToCharacter(level.Spawn({.kind = Kinds::Thug, .keys = {{"side", "2"}}, .origin = {-150, 200, 30}}));
    friendOfPlayer.health = comrade.health = 10000;
    thug.side = comrade.side;
    PutAt({300, 0, 25});
    // Only these two are set against each other. That the thug turns on the player within two
    // seconds must follow from the sides.
    MakeHostile(comrade, friendOfPlayer);
    level.Play(2);
    EXPECT_TRUE(Relations().HasFlag(thug, player, RelationFlag::MadeHostile));
}

TEST_F(ThugTest, SparesEmptyHandsSoonAfterAShotIntoTheAir) {
    PutAt({150, 0, 25});
    // At 150 units he is too close for a warning, so two seconds are enough for the attack to
    // begin.
    level.Play(2);
    ASSERT_EQ(thug.enemy, &player);
    Shots().FireBullet(player, player.position, {0, 0, 1}, {.damage = 20});
    level.PutWeaponAway();
    level.Play(3);
    EXPECT_FALSE(thug.enemy);
}

TEST_F(ThugTest, SpeaksForAllWhoSeeAWeapon) {
    std::vector<const Character*> people{&thug};
    for (const float aside : {-60.0f, 60.0f})
        for (const char* side : {"0", "2"})
            people.push_back(ToCharacter(
                level.Spawn({.kind = Kinds::Thug, .keys = {{"side", side}}, .origin = {aside, 2 * aside, 30}})));
    int words = 0;
    // Someone counts in a step if his spokeUntil lies beyond the time at which the step began. The
    // sum stays at 1 only if one of the five does so in a single step.
    for (int tenth = 0; tenth < 20; ++tenth) {
        const float before = Level().levelTime;
        level.Play(0.1f);
        words += std::ranges::count_if(people, [&](const Character* each) { return each->voice.spokeUntil > before; });
    }
    EXPECT_EQ(words, 1);
}

// Nearer than 200 units. From farther he is told first, and has four seconds.
TEST(Guards, AttackAtOnceWhoeverHoldsAWeaponCloseToThem) {
    for (const float distance : {190.0f, 210.0f}) {
        KindLevel level({{.kind = Kinds::Thug, .keys = {{"side", "2"}}, .origin = {0, 0, 30}}});
        PlayerEntity& player = level.PlacePlayer({distance, 0, 25}, ItemIndex::Pistol);
        player.health = 1000; // the dead are nobody's enemy
        const Character& guard = *level.FindCharacter(Kinds::Thug);
        level.Play(0.5f);
        EXPECT_EQ(guard.enemy == &player, distance < 200);
        // That makes 3.8 seconds, just short of the four that the farther player has; the next
        // second takes it to 4.8, and both are attacked.
        level.Play(3.3f);
        EXPECT_EQ(guard.enemy == &player, distance < 200);
        level.Play(1);
        EXPECT_EQ(guard.enemy, &player);
    }
}

// Though there is a wall behind them, and the player shoots. But who can fight does when a gun points at him from close
// by.
TEST(Townspeople, CowerWhereTheyAre) {
    struct Case {
        const char* kind;
        // The player stands on the positive x side of the person, so an aim of 180 points at him
        // and 90 points past him.
        float distance, aim;
        bool fights = false;
    };
    for (const Case& each : {Case{"thug", 100, 90},
                             {"thug", 250, 180},
                             {"bruiser", 250, 180},
                             {"bystander", 100, 180},
                             {"thug", 100, 180, true},
                             {"bruiser", 100, 180, true}}) {
        SCOPED_TRACE(testing::Message() << each.kind << ' ' << each.distance << ' ' << each.aim);
        MapSource source = BoxLevel::Room();
        source.AddBox({-300, 100, 0}, {-280, 512, 200}, "wall");
        source.AddEntity(each.kind, {-100, 0, 30}).keys.push_back({"temperament", "1"});
        WalkedLevel level(source, Vector3{-100, 0, 30}, {-100 + each.distance, 0, 25}, ItemIndex::Pistol);
        PlayerEntity& player = level.Player();
        player.health = 1000;
        player.Record().lookAngles.y = player.eulerAngles.y = each.aim;
        const Character* person = nullptr;
        Relations().ForEachParticipant([&](const Character& character) { person = &character; });
        for (int shot = 0; shot < 7; ++shot) {
            MakeNoise(player, NoiseOf::Shot);
            level.Play(3);
        }
        EXPECT_EQ(player.health < 1000, each.fights);
        const float way = Distance(person->position, {-100, 0, 24});
        EXPECT_TRUE(each.fights || way < 80) << way; // a step or two back
    }
}

TEST_F(ThugTest, EndsInsultsAfterItsLastWarning) {
    player.dialogue.warnings = 3; // on another map
    player.BeginLevel();
    carried.weapon = nullptr;
    PutAt({100, 0, 25});
    level.Play(1);
    for (int insult = 0; insult < 8; ++insult) {
        // Looked at before the insult is spoken: false for 0, 1 and 2, true from 3 on, when three
        // insults have been made.
        EXPECT_EQ(thug.enemy == &player, insult > 2) << insult;
        Game().lookedAtCharacter = &thug;
        Commands().Talk(player, Tone::Rude);
        level.Play(3);
    }
    EXPECT_EQ(thug.enemy, &player);
}

// Also in the middle of a blow.
TEST(Thugs, DontStrikeWhoeverPutsHisWeaponAway) {
    KindLevel level(
        {{.kind = Kinds::Thug, .options = {"club"}, .keys = {{"side", "2"}, {"angle", "0"}}, .origin = {0, 0, 30}}});
    PlayerEntity& player = level.PlacePlayer({50, 0, 25}, ItemIndex::Pipe);
    const Character& thug = *level.FindCharacter(Kinds::Thug);
    while (!thug.enemy)
        level.Play(0.1f);
    // Each round waits 0.2 seconds longer, so that the weapon goes away at another stage of the
    // blow.
    for (float moment = 1; moment < 2; moment += 0.2f) {
        level.Play(moment);
        level.PutWeaponAway();
        // Set after the weapon is gone, so that blows from before don't count and one that still
        // lands shows.
        player.health = 100;
        level.Play(2);
        EXPECT_FALSE(thug.enemy);
        EXPECT_EQ(player.health, 100) << moment;
        level.DrawWeapon();
    }
}

TEST_F(ThugTest, LetsThePeacefulPass) {
    level.PutWeaponAway();
    level.Play(12);
    EXPECT_FALSE(thug.enemy);
    EXPECT_EQ(player.health, 1000);
}

class ThugsGroundTest : public ThugTest {
protected:
    ThugsGroundTest()
        : ThugTest({}, {.kind = Kinds::TerritoryBorder,
                        .keys = {{"angle", "180"}},
                        .size = {16, 64, 64},
                        .origin = {400, 0, 0}}) {}

    void PlayMoving(Vector3 velocity, float seconds) {
        // The velocity is set again before each step, as play may change it. Parts of a tenth are
        // cut off: 0.5 seconds give five steps.
        for (int i = 0; i < static_cast<int>(seconds * 10); ++i) {
            player.velocity = velocity;
            level.Play(0.1f);
        }
    }
};

// The border is defended as far as 512 units behind it. Nearer than that, empty hands are only told to go.
TEST_F(ThugsGroundTest, FightsEmptyHandsOnlyFarBehindTheBorder) {
    level.PutWeaponAway();
    player.territory.border = level.Find(Kinds::TerritoryBorder);
    // Yaw 180 turns him towards negative x, where the player is put; the desired yaw is set too,
    // lest he turn back.
    thug.eulerAngles.y = thug.gait.desiredYaw = 180;
    // The border is at x = 400, so this is 400 + 95 = 495 units behind it, still within 512.
    PutAt({-95, 0, 25});
    PlayMoving({}, 15);
    PlayMoving({-100, 0, 0}, 15);
    EXPECT_FALSE(thug.enemy);
    // Now 400 + 115 = 515 units, past the 512.
    PutAt({-115, 0, 25});
    PlayMoving({}, 0.5f);
    EXPECT_EQ(thug.enemy, &player);
}

TEST_F(ThugsGroundTest, LeavesItAtAFewWords) {
    level.PutWeaponAway();
    player.territory.border = level.Find(Kinds::TerritoryBorder);
    int words = 0;
    for (int i = 0; i < 600; ++i) {
        const float lastWords = thug.voice.spokeUntil;
        level.Play(0.1f);
        // Counts a line once, when it moves spokeUntil forward, over 600 steps or one minute.
        words += thug.voice.spokeUntil > lastWords;
    }
    EXPECT_GE(words, 2);
    EXPECT_LE(words, 3);
}

// Near as he is, on its own ground, and with a friend who has joined in.
TEST_F(ThugsGroundTest, StopsWhenTheWeaponIsPutAway) {
    Character& companion =
        *ToCharacter(level.Spawn({.kind = Kinds::Bruiser, .keys = {{"side", "1"}}, .origin = {250, 100, 30}}));
    StoryTalk(companion, player).Join();
    companion.health = thug.health = 10000;
    player.position = {150, 0, 25};
    player.territory.border = companion.territory.border = level.Find(Kinds::TerritoryBorder);
    level.Play(4);
    ASSERT_TRUE(thug.enemy);
    ASSERT_EQ(companion.enemy, &thug);
    level.PutWeaponAway();
    level.Play(2);
    // Restored only after two seconds, so that a shot already under way doesn't count; from here
    // on he must lose nothing.
    player.health = 1000;
    level.Play(10);
    EXPECT_FALSE(thug.enemy);
    EXPECT_FALSE(companion.enemy);
    EXPECT_EQ(player.health, 1000);
}

TEST_F(ThugsGroundTest, StopsTogetherWithItsComrade) {
    Character& comrade =
        *ToCharacter(level.Spawn({.kind = Kinds::Thug, .keys = {{"angle", "0"}}, .origin = {0, 100, 30}}));
    comrade.side = thug.side;
    comrade.reaction.delay = thug.reaction.delay = 2;
    player.position = {150, 0, 25};
    level.Play(4);
    ASSERT_TRUE(thug.enemy && comrade.enemy);
    level.PutWeaponAway();
    level.Play(12);
    EXPECT_FALSE(thug.enemy);
    EXPECT_FALSE(comrade.enemy);
}

TEST_F(ThugsGroundTest, JoinsNoFightThatIsOverByThen) {
    Character& comrade =
        *ToCharacter(level.Spawn({.kind = Kinds::Thug, .keys = {{"angle", "0"}}, .origin = {-120, 100, 30}}));
    comrade.side = thug.side;
    comrade.reaction.delay = 3;
    player.position = {150, 0, 25};
    // One second is enough for the thug but not for the comrade's delay of 3, so his reaction is
    // pending when the weapon goes away. The eight seconds after that carry him well past it.
    level.Play(1);
    ASSERT_TRUE(thug.enemy);
    ASSERT_TRUE(comrade.reaction.isPending);
    level.PutWeaponAway();
    level.Play(8);
    EXPECT_FALSE(thug.enemy);
    EXPECT_FALSE(comrade.enemy);
}

class ThugBehindWallTest : public ThugTest {
protected:
    ThugBehindWallTest()
        : ThugTest({}, {.kind = Kinds::BreakableWall, .size = {16, 512, 128}, .origin = {150, 0, 0}}) {}
};

TEST_F(ThugBehindWallTest, AttacksNobodyWhomItHasNotWarned) {
    // The wall at x = 150 stands between the thug at 0 and the player at 300. The pair is
    // evaluated all the same, and twelve seconds later that must not have led to a fight.
    EvaluatePair(thug, player, 300);
    level.Play(12);
    EXPECT_FALSE(thug.enemy);
}

} // namespace
