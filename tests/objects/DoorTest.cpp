/*
 * Opens sliding and turning doors by use, touch and shots and follows them through their states,
 * from AtRest by GoingOut to FarEnd and by ComingBack to rest again. A test calls BeUsed,
 * TouchTriggers or ApplyDamage, runs the level for a time that suits the door's way, speed and
 * wait, and then reads StateOf or the position. Some tests let two steps pass first, in which
 * doors make their touch fields. ResumeAtLevelStart plays the player's return to a level, and
 * after SaveAndLoad entities are looked up again.
 */
#include "combat/damage/DamageSystem.h"
#include "entities/Character.h"
#include "entities/Kinds.h"
#include "objects/movers/DoorKinds.h"
#include "objects/triggers/PortalSwitch.h"
#include "player/PlayerEntity.h"
#include "support/KindLevel.h"
#include "support/MovePlans.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"

#include <gtest/gtest.h>

#include <string>

namespace {

// A door of 64 by 8 by 96 units in a room; it slides into the wall, waits and comes back.
TEST(Doors, OpenForWhoeverUsesThemAndShutAgain) {
    KindLevel level(
        {{.kind = Kinds::SlidingDoor, .keys = {{"angle", "0"}, {"wait", "1"}, {"speed", "56"}}, .size = {64, 8, 96}}});
    Entity* door = level.Find(Kinds::SlidingDoor);
    const Vector3 closed = door->position;
    Entity& visitor = level.AddBox({0, 300, 25});
    visitor.health = 100;

    door->BeUsed(&visitor, &visitor);
    EXPECT_EQ(StateOf(door), MoverState::GoingOut);
    // 58 units at 56 a second take a little over a second, so after half a second it is under way
    // and after one and a half it stands open.
    level.RunSeconds(0.5f);
    EXPECT_GT(door->position.x, closed.x + 10);
    level.RunSeconds(1);
    EXPECT_EQ(StateOf(door), MoverState::FarEnd);
    EXPECT_EQ(door->position, closed + Vector3(58, 0, 0)) << "its width of 66 with the margin, less 8";
    door->BeUsed(&visitor, &visitor); // it waits for him anew
    // Open since about 1.04 seconds, it would leave after a wait of 1 at about 2.04. The second
    // use at 1.5 moves that to 2.5, and this check is at 2.4.
    level.RunSeconds(0.9f);
    EXPECT_EQ(StateOf(door), MoverState::FarEnd);
    level.RunSeconds(3);
    EXPECT_EQ(StateOf(door), MoverState::AtRest);
    EXPECT_EQ(door->position, closed);
}

// And stay so as long as he is there.
TEST(Doors, OpenForWhoeverComesNear) {
    for (const char* option : {"none", "toggles"}) {
        KindLevel level({{.kind = Kinds::SlidingDoor,
                          .options = {"by_touch", option},
                          .keys = {{"angle", "0"}},
                          .size = {64, 8, 96}}});
        level.RunSteps(2); // by then it has made its field
        Entity* door = level.Find(Kinds::SlidingDoor);
        ASSERT_TRUE(level.Find(Kinds::DoorTriggerField));
        Entity& visitor = level.AddBox({0, 40, 25});
        visitor.health = 100;
        for (int second = 0; second < 4; ++second) {
            // The box does not move by itself, so its touch is repeated by hand; a door that
            // toggles must not take the second one as a wish to shut it.
            World().TouchTriggers(visitor);
            level.RunSeconds(1);
            EXPECT_EQ(StateOf(door), MoverState::FarEnd) << option << second;
        }
    }
}

TEST(Doors, StayOpenForWhoComesBackUnlessTheyCloseByThemselves) {
    for (const char* wait : {"-1", "3"}) {
        KindLevel level({{.kind = Kinds::SlidingDoor, .keys = {{"angle", "0"}, {"wait", wait}}, .size = {64, 8, 96}}});
        Entity* door = level.Find(Kinds::SlidingDoor);
        door->BeUsed(nullptr, nullptr);
        level.RunSeconds(1.5f);
        ASSERT_EQ(StateOf(door), MoverState::FarEnd);
        // No step follows, so the door with a wait of 3 has to be shut by this call alone, while a
        // wait of -1 leaves it open.
        door->ResumeAtLevelStart();
        EXPECT_EQ(StateOf(door), wait == std::string("3") ? MoverState::AtRest : MoverState::FarEnd);
    }
}

TEST(Doors, ThatToggleStayUntilTheyAreUsedAgain) {
    KindLevel level(
        {{.kind = Kinds::SlidingDoor, .options = {"toggles"}, .keys = {{"angle", "0"}}, .size = {64, 8, 96}}});
    Entity* door = level.Find(Kinds::SlidingDoor);
    for (const MoverState state : {MoverState::FarEnd, MoverState::AtRest, MoverState::FarEnd}) {
        door->BeUsed(nullptr, nullptr);
        level.RunSeconds(5);
        EXPECT_EQ(StateOf(door), state);
    }
}

TEST(Doors, NeedTheUseButtonOrAKey) {
    KindLevel level({{.kind = Kinds::SlidingDoor, .keys = {{"angle", "0"}}, .size = {64, 8, 96}}});
    Entity* door = level.Find(Kinds::SlidingDoor);
    Character& player = level.Player();
    player.isPlayer = true;
    door->BeUsed(&player, &player);
    EXPECT_EQ(StateOf(door), MoverState::AtRest) << "he only ran into it";
    // The flag goes on the door, not on the player, and tells a press of the button from a mere
    // bump.
    door->interaction.flags |= InteractFlag::Used;
    door->BeUsed(&player, &player);
    EXPECT_EQ(StateOf(door), MoverState::GoingOut);

    Entity* locked = level.Spawn({.kind = Kinds::SlidingDoor, .keys = {{"key", "3"}}, .size = {}});
    Entity& guard = level.AddBox({0, 300, 25});
    locked->BeUsed(&guard, &guard);
    EXPECT_EQ(StateOf(locked), MoverState::AtRest) << "characters have no keys";
}

TEST(Doors, TurnToTheirAngleAndBack) {
    KindLevel level({{.kind = Kinds::TurningDoor, .keys = {{"wait", "1"}, {"turns_by", "90"}}, .size = {64, 8, 96}}});
    Entity* door = level.Find(Kinds::TurningDoor);
    door->BeUsed(nullptr, nullptr);
    level.RunSeconds(1);
    EXPECT_EQ(StateOf(door), MoverState::FarEnd);
    EXPECT_NEAR(door->eulerAngles.y, 90, 0.01f);
    // A second at most for the way out, one for the wait and one for the way back make 3 of the
    // 3.5 seconds that pass in all.
    level.RunSeconds(2.5f);
    EXPECT_EQ(StateOf(door), MoverState::AtRest);
    EXPECT_NEAR(door->eulerAngles.y, 0, 0.01f);
}

// A barrel that one has pushed into a doorway, and a cupboard that no shot breaks.
TEST(Doors, BreakWhatStandsInThem) {
    for (const int32_t kind : {Kinds::Barrel, Kinds::Cupboard}) {
        KindLevel level({{.kind = Kinds::SlidingDoor,
                          .keys = {{"angle", "0"}, {"wait", "1"}, {"speed", "56"}},
                          .size = {64, 8, 96},
                          .origin = {-480, 0, 0}}});
        level.Find(Kinds::SlidingDoor)->BeUsed(nullptr, nullptr);
        level.RunSeconds(1.5f);
        // Put into the gap while the door waits: it is open from about 1.04 to 2.04 seconds, and
        // 1.5 have passed.
        level.Spawn({.kind = kind, .origin = {-480, 0, 33}});
        const int32_t before = Entities().count;
        // Stops as soon as the thing is gone, so that its pieces are counted before they can
        // vanish too.
        for (int i = 0; i < 240 && level.Find(kind); ++i)
            level.RunSteps(1);
        EXPECT_FALSE(level.Find(kind));
        EXPECT_GT(Entities().count, before) << "there are pieces";
    }
}

TEST(Doors, WithHealthOpenWheneverTheyAreShot) {
    for (const int32_t kind : {Kinds::SlidingDoor, Kinds::TurningDoor}) {
        KindLevel level(
            {{.kind = kind, .keys = {{"angle", "0"}, {"wait", "1"}, {"health", "10"}}, .size = {64, 8, 96}}});
        level.RunSteps(2); // it has a field of its own, if it turns
        Entity* door = level.Find(kind);
        PlayerEntity& player = level.PlacePlayer({0, 200, 25});
        for (int shot = 0; shot < 2; ++shot) {
            // 20 points against a health of 10: the second shot opens the door as well, so the
            // first must not have used its health up for good.
            Damage().ApplyDamage(*door,
                                 {.inflictor = &player, .attacker = &player, .point = door->Middle(), .damage = 20});
            level.RunSeconds(0.5f);
            EXPECT_EQ(StateOf(door), MoverState::GoingOut) << shot;
            level.RunSeconds(4);
            EXPECT_EQ(StateOf(door), MoverState::AtRest) << kind;
        }
    }
}

// It opens away from him, turns back once when it can't shut, and waits.
TEST(Doors, OnHingesMakeNoFussAboutWhoStandsInThem) {
    for (const float side : {-1.0f, 1.0f}) {
        // The wall begins at 97 - 64 = 33, one unit past the door's free edge at 32, and closes
        // the way on that side.
        KindLevel level(
            {{.kind = Kinds::TurningDoor, .keys = {{"wait", "1"}}, .size = {64, 8, 96}, .hinge = {-32, 0, 0}},
             {.kind = Kinds::SwitchableWall, .size = {128, 8, 96}, .origin = {97, 0, 0}}});
        Entity* door = level.Find(Kinds::TurningDoor);
        PlayerEntity& player = level.PlacePlayer({0, side * 21, 25});
        door->interaction.flags |= InteractFlag::Used;
        door->BeUsed(&player, &player);
        level.RunSeconds(1.2f);
        // Standing at y 21 he gets -90 degrees, at y -21 he gets 90, so the leaf swings away from
        // him in both cases.
        EXPECT_EQ(door->eulerAngles.y, side * -90);
        player.position = {30, side * -5, 25};
        Collision().LinkEntity(player);
        int turns = 0;
        for (int step = 0; step < 240; ++step) {
            const MoverState before = StateOf(door);
            level.RunSteps(1);
            // One that tried again and again would change its state many times in 240 steps; two
            // changes allow for setting off and turning back.
            turns += StateOf(door) != before;
        }
        EXPECT_LE(turns, 2);
    }
}

TEST(Doors, OfATeamArriveTogether) {
    KindLevel level(
        {{.kind = Kinds::SlidingDoor, .keys = {{"angle", "0"}, {"team", "pair"}, {"speed", "56"}}, .size = {64, 8, 96}},
         {.kind = Kinds::SlidingDoor,
          .keys = {{"angle", "180"}, {"team", "pair"}},
          .size = {128, 8, 96},
          .origin = {0, 64, 0}}});
    level.RunSteps(2);
    Entity* left = level.Find(Kinds::SlidingDoor);
    Entity* right = level.Find(Kinds::SlidingDoor, left);
    left->BeUsed(nullptr, nullptr);
    // The narrow door goes 58 units and takes about 1.04 seconds; the wide one has 130 - 8 = 122
    // to go, so to arrive along with it, it needs about 118 a second.
    level.RunSeconds(0.9f);
    EXPECT_EQ(StateOf(left), MoverState::GoingOut);
    EXPECT_EQ(StateOf(right), MoverState::GoingOut);
    level.RunSeconds(0.4f);
    EXPECT_EQ(StateOf(left), MoverState::FarEnd);
    EXPECT_EQ(StateOf(right), MoverState::FarEnd);
}

TEST(Doors, KeepTheirSpeedAfterALoad) {
    KindLevel level({{.kind = Kinds::SlidingDoor,
                      .keys = {{"angle", "0"}, {"team", "pair"}, {"speed", "56"}},
                      .size = {128, 8, 96}},
                     {.kind = Kinds::SlidingDoor,
                      .keys = {{"angle", "180"}, {"team", "pair"}},
                      .size = {64, 8, 96},
                      .origin = {0, 64, 0}}});
    level.RunSteps(2);
    // Read after the two steps in which the team settles its speeds. If a load settled them again
    // from the values already changed, the speed would differ below.
    const float speed = PlanOf(level.Find(Kinds::SlidingDoor)).speed;
    level.SaveAndLoad();
    level.RunSteps(2);
    EXPECT_EQ(PlanOf(level.Find(Kinds::SlidingDoor)).speed, speed);
    EXPECT_TRUE(level.Find(Kinds::DoorTriggerField)) << "those who come near open it as before";

    level.Find(Kinds::SlidingDoor)->BeUsed(nullptr, nullptr);
    level.RunSeconds(0.5f);
    level.SaveAndLoad();
    const float halfway = level.Find(Kinds::SlidingDoor)->position.x;
    level.RunSeconds(0.25f);
    // Even at 56 units a second a quarter of a second gives 14 units, so 10 leaves little time for
    // a new start.
    EXPECT_GT(level.Find(Kinds::SlidingDoor)->position.x, halfway + 10) << "it goes on at once";
}

TEST(Doors, HideWhatIsBehindUnlessOneSeesThroughThem) {
    constexpr int portal = 3;
    for (const bool isGrate : {false, true}) {
        KindLevel level({{.kind = SlidingDoor::Kind,
                          .options = {isGrate ? "see_through" : "none"},
                          .keys = {{"target", "gate"}},
                          .size = {64, 8, 128}},
                         {.kind = PortalSwitch::Kind, .keys = {{"label", "gate"}, {"portal", "3"}}}});
        level.Find(SlidingDoor::Kind)->ResumeAtLevelStart();
        EXPECT_EQ(level.map.openPortals[portal], isGrate);
        // Once the door is gone nothing hides what lies behind, so its going has to open the
        // portal.
        World().Free(*level.Find(SlidingDoor::Kind));
        EXPECT_TRUE(level.map.openPortals[portal]);
    }
}

TEST(Doors, ShowNobodyTheSkyWhoComesBack) {
    constexpr int portal = 3;
    for (const int32_t kind : {SlidingDoor::Kind, TurningDoor::Kind}) {
        KindLevel level({{.kind = kind, .keys = {{"target", "gate"}}, .size = {64, 8, 128}},
                         {.kind = PortalSwitch::Kind, .keys = {{"label", "gate"}, {"portal", "3"}}}});
        Entity* door = level.Find(kind);
        door->BeUsed(nullptr, nullptr);
        level.RunSeconds(2);
        door->ResumeAtLevelStart();
        // The portal may not shut inside the call, while the leaf still stands open; the steps of
        // the next half second shut it.
        EXPECT_TRUE(level.map.openPortals[portal]) << "its leaf still stands open";
        level.RunSeconds(0.5f);
        EXPECT_FALSE(level.map.openPortals[portal]);
    }
}

} // namespace
