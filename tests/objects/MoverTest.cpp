/*
 * Sends trains, lifts, turning movers, switches and doors on their way and checks where they get
 * to, whom they hurt, carry or spare, and that a save on the way changes nothing. The target of a
 * train or lift names the label of a marker, whose own target names the next. A test runs the
 * level for times that follow from distance, speed and wait, and reads positions or states in
 * between. AddCart builds a lift with a wall on it for the two tests about riding. Entities are
 * fetched again after SaveAndLoad.
 */
#include "assets/sounds/SoundEventCatalogue.h"
#include "assets/sounds/ThingSounds.h"
#include "combat/damage/DamageSystem.h"
#include "entities/Character.h"
#include "entities/Kinds.h"
#include "entities/KindTable.h"
#include "objects/movers/DoorKinds.h"
#include "objects/movers/WallSwitch.h"
#include "player/PlayerEntity.h"
#include "support/KindLevel.h"
#include "support/MovePlans.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"

#include <gtest/gtest.h>

#include <cmath>

namespace {

TEST(Movers, TrainSpeedsUpAndGoesRound) {
    KindLevel level({{.kind = Kinds::Train, .keys = {{"target", "a"}, {"speed", "100"}}, .size = {32, 32, 32}},
                     {.kind = Kinds::Marker,
                      .keys = {{"label", "a"}, {"target", "b"}, {"acceleration", "20"}},
                      .origin = {0, 0, 64}},
                     {.kind = Kinds::Marker, .keys = {{"label", "b"}, {"target", "a"}}, .origin = {200, 0, 64}}});
    const Entity& train = *level.Find(Kinds::Train);
    level.RunSeconds(1);
    EXPECT_GT(train.velocity.x, 0);
    float farthest = 0;
    for (int i = 0; i < 100; ++i) {
        level.RunSeconds(0.1f);
        // A train puts the lower corner of its box on a marker, not its position, so boundsMin is
        // added before the comparison with 200.
        farthest = std::max(farthest, train.position.x + train.boundsMin.x);
    }
    EXPECT_NEAR(farthest, 200, 1);
}

TEST(Movers, TurningMoverKeepsItsTimeAlsoAfterALoad) {
    KindLevel level(
        {{.kind = Kinds::TurningTrain, .options = {"toggles"}, .keys = {{"target", "a"}}, .size = {64, 8, 32}},
         {.kind = Kinds::Marker,
          .keys = {{"label", "a"}, {"target", "b"}, {"duration", "2"}, {"rotation", "0 90 0"}},
          .origin = {0, 0, 64}},
         {.kind = Kinds::Marker, .keys = {{"label", "b"}, {"wait", "-1"}}, .origin = {100, 0, 64}}});
    level.RunSeconds(1.2f);
    Entity& crane = *level.Find(Kinds::TurningTrain);
    // The way takes 2 seconds by the marker, so after 1.2 it is about halfway in place and turn;
    // the 15 units leave room for the start.
    EXPECT_NEAR(crane.position.x, 50, 15);
    const float turned = crane.eulerAngles.y;
    for (int use = 0; use < 2; ++use)
        crane.BeUsed(nullptr, nullptr); // it stops, and goes on
    // 90 degrees in 2 seconds are 45 a second, so half a second gives about 22 and clears the 10
    // asked for.
    level.RunSeconds(0.5f);
    EXPECT_GT(crane.eulerAngles.y, turned + 10);
    level.SaveAndLoad();
    level.RunSeconds(2);
    // Unlike a train it brings its position itself to the marker, so no boundsMin comes in here.
    EXPECT_NEAR(level.Find(Kinds::TurningTrain)->position.x, 100, 0.01f);
    EXPECT_NEAR(level.Find(Kinds::TurningTrain)->eulerAngles.y, 90, 0.01f);
}

// Two points in one place: it only turns, in the time that the first one gives it, also when it has waited there.
TEST(Movers, TurningMoverTurnsOnTheSpot) {
    const auto point = [](const char* name, const char* next) {
        return PlacedKind{
            .kind = Kinds::Marker,
            .keys = {{"label", name}, {"target", next}, {"duration", "4"}, {"rotation", "0 80 0"}, {"wait", "1"}},
            .origin = {0, 0, 64}};
    };
    KindLevel level({{.kind = Kinds::TurningTrain, .keys = {{"target", "a"}}, .size = {64, 8, 32}},
                     point("a", "b"),
                     point("b", "a")});
    const Entity& crane = *level.Find(Kinds::TurningTrain);
    float before = 0;
    for (int i = 0; i < 100; ++i) {
        level.RunSeconds(0.1f);
        // The remainder brings the difference into -180 to 180, so that going from 359 to 1 counts
        // as 2 and not as -358. 80 degrees in 4 seconds are 2 in a tenth of a second; more than 5
        // would be a jump.
        EXPECT_LT(std::fabs(std::remainder(crane.eulerAngles.y - before, 360.0f)), 5);
        before = crane.eulerAngles.y;
    }
    // One point gives 80 degrees, so more than 100 means that it has gone on past the second.
    EXPECT_GT(before, 100);
}

// The switch sinks in, and only then fires what it is for.
TEST(Movers, SwitchFiresItsTargetWhenItIsIn) {
    KindLevel level(
        {{.kind = Kinds::WallSwitch,
          .options = {"by_touch"},
          .keys = {{"angle", "0"}, {"target", "lamp"}},
          .size = {16, 16, 16}},
         {.kind = Kinds::SwitchableWall, .options = {"vanishes"}, .keys = {{"label", "lamp"}}, .size = {32, 32, 32}}});
    Entity* button = level.Find(Kinds::WallSwitch);
    Entity* wall = level.Find(Kinds::SwitchableWall);
    Entity& visitor = level.AddBox({0, 300, 25});
    visitor.health = 100;
    button->BeTouched(&visitor);
    EXPECT_EQ(wall->collisionKind, CollisionKind::Brush);
    level.RunSeconds(0.7f);
    EXPECT_EQ(wall->collisionKind, CollisionKind::None);
    level.RunSeconds(4);
    EXPECT_EQ(button->position, PlanOf(button).startPosition);
}

// One that comes out of its wall can't get past whoever has pressed it.
TEST(Movers, SwitchAnswersToWhoStandsInItsWay) {
    KindLevel level(
        {{.kind = Kinds::WallSwitch, .keys = {{"angle", "0"}, {"target", "lamp"}}, .size = {16, 16, 48}},
         {.kind = Kinds::SwitchableWall, .options = {"vanishes"}, .keys = {{"label", "lamp"}}, .size = {32, 32, 32}}});
    auto& button = static_cast<WallSwitch&>(*level.Find(Kinds::WallSwitch));
    PlayerEntity& player = level.Player();
    player.ResetForNewGame();
    player.BeginLevel();
    // With this x his near side lies just on the button's outer face, so the button can't come out
    // without meeting him.
    player.position = {button.absBoundsMax.x - player.boundsMin.x, 0, 25};
    Collision().LinkEntity(player);
    button.interaction.flags |= InteractFlag::Used;
    button.BeUsed(&player, &player);
    level.RunSeconds(1);
    EXPECT_EQ(level.Find(Kinds::SwitchableWall)->collisionKind, CollisionKind::None);
    level.RunSeconds(4);
    EXPECT_FALSE(button.IsPressed());
    EXPECT_EQ(button.position, button.movePlan.startPosition);
}

// A door opens again, and a lift hurts him only now and then.
TEST(Movers, SpareWhoStandsInTheirWay) {
    KindLevel level({{.kind = Kinds::SlidingDoor,
                      .keys = {{"angle", "0"}, {"wait", "1"}, {"speed", "56"}},
                      .size = {64, 8, 96},
                      .origin = {-480, 0, 0}},
                     {.kind = Kinds::Lift,
                      .keys = {{"target", "up"}, {"speed", "64"}, {"damage", "5"}},
                      .size = {200, 200, 8},
                      .origin = {300, 300, 100}},
                     {.kind = Kinds::Marker, .keys = {{"label", "up"}, {"target", "down"}}, .origin = {200, 200, 100}},
                     {.kind = Kinds::Marker, .keys = {{"label", "down"}, {"target", "up"}}, .origin = {200, 200, 0}}});
    Entity* door = level.Find(Kinds::SlidingDoor);
    door->BeUsed(nullptr, nullptr);
    level.RunSeconds(1.5f);
    PlayerEntity& player = level.PlacePlayer({-480, 0, 25}); // between the door and the wall
    bool turnedBack = false;
    for (int i = 0; i < 200; ++i) {
        // Read before the step and compared after it, so that a turn from shutting straight to
        // opening counts, and the first opening does not.
        const bool wasShutting = StateOf(door) == MoverState::ComingBack;
        level.RunSteps(1);
        turnedBack |= wasShutting && StateOf(door) == MoverState::GoingOut;
    }
    EXPECT_TRUE(turnedBack);

    player.health = 100;
    player.position = {300, 300, 25};
    Collision().LinkEntity(player);
    level.RunSeconds(4);
    // At 5 points a blow, a loss of more than 0 and less than 50 means one to nine blows in 4
    // seconds, so the lift must let some time pass between them.
    EXPECT_LT(player.health, 100);
    EXPECT_GT(player.health, 50);
}

// Or the key in it would be gone.
TEST(Movers, LeaveWhatACrushedCrateHeld) {
    KindLevel level({{.kind = Kinds::SlidingDoor,
                      .keys = {{"angle", "0"}, {"wait", "1"}, {"speed", "56"}},
                      .size = {64, 8, 96},
                      .origin = {-480, 0, 0}}});
    level.Find(Kinds::SlidingDoor)->BeUsed(nullptr, nullptr);
    level.RunSeconds(1.5f);
    // The door is open from about 1.04 to 2.04 seconds, so at 1.5 the crate fits into the gap, and
    // the door then shuts on it.
    level.Spawn({.kind = Kinds::Crate, .keys = {{"item", "bullets"}}, .origin = {-480, 0, 25}});
    level.RunSeconds(4);
    EXPECT_FALSE(level.Find(Kinds::Crate));
    EXPECT_TRUE(level.Find(FindKindByName("bullets")->kind));
}

// It goes to and fro along x, and kills whom it runs over.
struct Cart {
    // Where its western end is at the two markers; it is drawn at the first of them.
    float from, to;
    float length;
    float wall; // across it, so far from its western end
    const char* speed;
};

void AddCart(MapSource& source, const Cart& cart) {
    SourceEntity& lift = source.AddEntity("lift", {});
    lift.keys.insert(lift.keys.end(), {{"target", "here"}, {"speed", cart.speed}, {"damage", "100"}});
    // For the cart from 200 with its wall at 160 this gives 360, so that wall fills x 360 to 370
    // and rises from the floor's top at 48.
    const float wall = cart.from + cart.wall;
    lift.brushes.push_back(
        SourceBrush::Box({cart.from, -50, 40}, {cart.from + cart.length, 50, 48}, SideLook{"floor"}));
    lift.brushes.push_back(SourceBrush::Box({wall, -50, 48}, {wall + 10, 50, 120}, SideLook{"wall"}));
    // The marker lies at the slab's own lower corner, y -50 and z 40, so at the first one the cart
    // stays about where it is drawn.
    const auto addMarker = [&source](float x, const char* label, const char* next) {
        SourceEntity& marker = source.AddEntity("marker", {x, -50, 40});
        marker.keys.insert(marker.keys.end(), {{"label", label}, {"target", next}});
    };
    addMarker(cart.from, "here", "there");
    addMarker(cart.to, "there", "here");
}

// The rail behind the player shoves him against somebody who has a wall behind him.
TEST(Movers, HurtWhomTheyRunOverAndNotWhoRides) {
    MapSource source = BoxLevel::Room();
    AddCart(source, {.from = 200, .to = 300, .length = 200, .wall = 160, .speed = "60"});
    source.AddEntity("bystander", {487, 0, 30});
    BoxLevel level(source);
    World().SpawnMapEntities(level.map.entityText);
    // He stands between the wall's eastern face at 370 and the floor's end at 400. That end gets
    // to 500, past the bystander at 487.
    PlayerEntity& player = level.PlacePlayer({392, 0, 74});
    const float health = player.health;
    for (int i = 0; i < 120; ++i) {
        player.RunCommand({.duration = StepSeconds});
        level.RunSteps(1);
    }
    EXPECT_EQ(player.health, health);
    const Character* passer = level.FindCharacter(Kinds::Bystander);
    EXPECT_FALSE(passer && passer->IsAlive()); // he may be torn to pieces
}

// Far from the middle of a level the numbers are coarse: with each step they take whoever rides a little off his place.
TEST(Movers, SpareWhoLeansOnTheirWall) {
    MapSource source = BoxLevel::Room();
    AddCart(source, {.from = 2030, .to = 1930, .length = 230, .wall = 220, .speed = "39.205"});
    for (const bool leaps : {false, true}) {
        BoxLevel level(source);
        World().SpawnMapEntities(level.map.entityText);
        // Floats between 2048 and 4096 lie about 0.00024 apart, so his place and the cart's are
        // rounded a little at each step, and a tiny overlap with the wall must not count as being
        // crushed.
        PlayerEntity& player = level.PlacePlayer({2234.9995f, 0, 74});
        const float health = player.health;
        for (int i = 0; i < 240; ++i) {
            // Ten steps pressed and ten released, so he can leap anew up to twelve times in the
            // 240 steps.
            const bool jumps = leaps && i % 20 < 10;
            player.RunCommand({.duration = StepSeconds, .upMove = static_cast<int16_t>(jumps ? 400 : 0)});
            level.RunSteps(1);
        }
        EXPECT_EQ(player.health, health) << leaps;
    }
}

// Nobody stays behind in the air: not while he falls, nor once he lies, nor after a load.
TEST(Movers, ALiftTakesTheDeadAlong) {
    for (const float secondsDead : {0.2f, 8.0f}) {
        SCOPED_TRACE(secondsDead);
        KindLevel level(
            {{.kind = Kinds::Lift,
              .options = {"harmless"},
              .keys = {{"label", "lift"}, {"target", "low"}, {"speed", "64"}},
              .size = {200, 200, 8}},
             {.kind = Kinds::Marker, .keys = {{"label", "low"}, {"target", "high"}}, .origin = {-100, -100, 8}},
             {.kind = Kinds::Marker,
              .keys = {{"label", "high"}, {"target", "low"}, {"wait", "3"}},
              .origin = {-100, -100, 136}},
             {.kind = Kinds::Thug, .origin = {0, 0, 60}}});
        PlayerEntity& player = level.PlacePlayer({400, 400, 25});
        level.RunSeconds(1);
        Entity* man = level.Find(Kinds::Thug);
        man->health = 1;
        Damage().ApplyDamage(*man, {.inflictor = &player, .attacker = &player, .point = man->Middle(), .damage = 5});
        ASSERT_FALSE(man->IsAlive());
        level.RunSeconds(secondsDead);
        // After 0.2 seconds he still falls, after 8 he lies and has no motion of his own; the lift
        // has to carry him in both cases.
        EXPECT_EQ(man->moveKind == MoveKind::None, secondsDead > 1) << "he lies";
        level.Find(Kinds::Lift)->BeUsed(nullptr, nullptr);
        // Eight times 0.75 are 6 seconds: 128 units up at 64 a second take 2, the stop at the top
        // 3, and the last second goes down again.
        for (int i = 0; i < 8; ++i) {
            level.RunSeconds(0.75f);
            const Entity& lift = *level.Find(Kinds::Lift);
            man = level.Find(Kinds::Thug);
            // His position is taken as 24 above his feet and the lift's box as 1 above its
            // surface, so both sides give the height he rests at.
            EXPECT_NEAR(man->position.z - 24, lift.absBoundsMax.z - 1, 4) << i;
            // Saves fall at 1.5, 3, 4.5 and 6 seconds, on the way up, at the top and on the way
            // down. Lift and man are fetched in each round, since a load may replace them.
            if (i % 2 == 1) level.SaveAndLoad();
        }
    }
}

// It came to stand around him, with a wall behind him, and has to leave again.
TEST(Movers, AHarmlessLiftGoesOnFromWhoStandsInIt) {
    KindLevel level(
        {{.kind = Kinds::Lift,
          .options = {"harmless"},
          .keys = {{"target", "here"}, {"speed", "200"}},
          .size = {128, 128, 96}},
         {.kind = Kinds::Marker, .keys = {{"label", "here"}, {"target", "wall"}, {"wait", "1"}}, .origin = {0, 0, 2}},
         {.kind = Kinds::Marker, .keys = {{"label", "wall"}, {"target", "here"}, {"wait", "1"}}, .origin = {380, 0, 2}},
         {.kind = Kinds::Thug, .origin = {480, 64, 25}}});
    const Entity& lift = *level.Find(Kinds::Lift);
    bool hasArrived = false, hasLeft = false;
    for (int i = 0; i < 80; ++i) {
        level.RunSeconds(0.1f);
        // At the wall it covers x 380 to 508, with the man at 480 inside.
        hasArrived |= lift.absBoundsMin.x > 370;
        // It starts near x 0 as well, so being there counts only once it has arrived.
        hasLeft |= hasArrived && lift.absBoundsMin.x < 10;
    }
    EXPECT_TRUE(hasArrived);
    EXPECT_TRUE(hasLeft);
}

// Or he could never walk out from under it.
TEST(Movers, ACageThatComesDownPushesNobodyWhoStandsUnderIt) {
    KindLevel level({{.kind = Kinds::Lift,
                      .options = {"harmless"},
                      .keys = {{"target", "high"}, {"second_label", "cage"}, {"speed", "100"}},
                      .size = {128, 128, 8}},
                     {.kind = Kinds::Marker, .keys = {{"label", "high"}, {"target", "low"}}, .origin = {-64, -64, 160}},
                     {.kind = Kinds::Marker, .keys = {{"label", "low"}, {"wait", "-1"}}, .origin = {-64, -64, 1}}});
    // 40 units off the middle, so a shove outwards would show in his speed along x.
    const PlayerEntity& player = level.PlacePlayer({40, 0, 25});
    // 159 units down at 100 a second take 1.6 seconds, so after 4 it would be at the bottom if he
    // did not hold it up.
    level.RunSeconds(4);
    EXPECT_GT(level.Find(Kinds::Lift)->absBoundsMin.z, 60) << "it has come down onto him";
    EXPECT_EQ(player.velocity.x, 0);
}

// What one has sent on its way arrives while one is elsewhere; what waits goes on waiting.
TEST(Movers, ALiftHasArrivedWhenThePlayerComesBack) {
    KindLevel level(
        {{.kind = Kinds::Lift,
          .options = {"toggles", "harmless"},
          .keys = {{"label", "slab"}, {"target", "a"}, {"speed", "64"}},
          .size = {64, 64, 8}},
         {.kind = Kinds::Marker, .keys = {{"label", "a"}, {"target", "b"}, {"wait", "-1"}}, .origin = {0, 0, 8}},
         {.kind = Kinds::Marker, .keys = {{"label", "b"}, {"target", "c"}, {"wait", "-1"}}, .origin = {200, 0, 8}},
         {.kind = Kinds::Marker, .keys = {{"label", "c"}, {"target", "a"}, {"wait", "-1"}}, .origin = {400, 0, 8}}});
    level.RunSeconds(0.5f);
    Entity& slab = *level.Find(Kinds::Lift);
    const float before = slab.position.x;
    for (const float way : {200, 400}) {
        slab.BeUsed(nullptr, nullptr);
        // 200 units at 64 a second take more than 3 seconds, so the slab is still on its way when
        // the level is resumed.
        level.RunSeconds(1);
        // The first resume brings it to its point; the second must leave it there, since the
        // marker's wait of -1 lasts until the next use.
        for (int journey = 0; journey < 2; ++journey) {
            slab.ResumeAtLevelStart();
            EXPECT_EQ(slab.position.x, before + way) << journey;
        }
    }
}

TEST(Movers, ALiftThatRunsAtOnceStartsFromAnyOrigin) {
    for (const float origin : {0, 100}) {
        KindLevel level({{.kind = Kinds::Lift,
                          .options = {"toggles", "runs_at_once"},
                          .keys = {{"label", "ferry"}, {"target", "a"}, {"speed", "64"}},
                          .size = {64, 64, 8},
                          .origin = {origin, 0, 0}},
                         {.kind = Kinds::Marker, .keys = {{"label", "a"}, {"target", "b"}}, .origin = {0, 0, 8}},
                         {.kind = Kinds::Marker, .keys = {{"label", "b"}, {"target", "a"}}, .origin = {400, 0, 8}}});
        Entity& ferry = *level.Find(Kinds::Lift);
        ferry.ResumeAtLevelStart();
        level.RunSeconds(1);
        // Measured after a second of travel, so that the placing on the first marker does not
        // count as progress; the next second gives up to 64 units, and 30 will do.
        const float before = ferry.position.x;
        level.RunSeconds(1);
        EXPECT_GT(ferry.position.x, before + 30) << origin;
    }
}

// Lifts and trains go to their points, one after the other, also when the game is saved and loaded on the way.
TEST(Movers, LiftTravelsFromPointToPointAcrossASave) {
    for (const int32_t kind : {Kinds::Lift, Kinds::Train}) {
        SCOPED_TRACE(kind);
        KindLevel level({{.kind = kind, .keys = {{"target", "low"}, {"speed", "64"}}, .size = {128, 128, 8}},
                         {.kind = Kinds::Marker,
                          .keys = {{"label", "low"}, {"target", "high"}, {"wait", "1"}},
                          .origin = {0, 0, 8}},
                         {.kind = Kinds::Marker,
                          .keys = {{"label", "high"}, {"target", "low"}, {"wait", "1"}},
                          .origin = {0, 0, 136}}});
        Entity* lift = level.Find(kind);
        level.RunSeconds(1);
        // 128 units at 64 a second take 2 seconds, so it is near the middle.
        const float halfway = lift->position.z;
        EXPECT_GT(halfway, 40);
        EXPECT_LT(halfway, 100);

        level.SaveAndLoad();
        lift = level.Find(kind);
        ASSERT_TRUE(lift);
        EXPECT_FLOAT_EQ(lift->position.z, halfway);
        level.RunSeconds(0.25f);
        EXPECT_GT(lift->position.z, halfway + 12) << "it goes on at once";
        // 2.55 seconds in all: it arrived at 2 and stays until 3. After 3.2 more, at 5.75, it has
        // been back at the bottom since 5 and leaves at 6.
        level.RunSeconds(1.3f);
        EXPECT_EQ(lift->position.z, 136 - lift->boundsMin.z);
        level.RunSeconds(3.2f);
        EXPECT_EQ(lift->position.z, 8 - lift->boundsMin.z);
    }
}

// Whichever of the two stands first in the level.
TEST(Movers, ASwitchRidesOnItsLift) {
    const PlacedKind button{
        .kind = Kinds::WallSwitch, .keys = {{"second_label", "pair"}}, .size = {8, 8, 8}, .origin = {64, 64, 50}};
    const PlacedKind lift{
        .kind = Kinds::Lift, .keys = {{"target", "low"}, {"second_label", "pair"}}, .size = {128, 128, 8}};
    const PlacedKind low{.kind = Kinds::Marker, .keys = {{"label", "low"}, {"target", "high"}}, .origin = {0, 0, 8}};
    const PlacedKind high{.kind = Kinds::Marker, .keys = {{"label", "high"}, {"wait", "-1"}}, .origin = {0, 0, 136}};
    // A switch bound to its lift by the shared second_label must find it whether it spawns before
    // or after.
    for (const auto& kinds : {std::vector{button, lift, low, high}, {lift, button, low, high}}) {
        KindLevel level(kinds);
        level.RunSeconds(4);
        // From low to high are 136 - 8 = 128 units; the switch rises by the same from its own
        // height of 50.
        EXPECT_NEAR(level.Find(Kinds::WallSwitch)->position.z, 50 + 128, 1);
    }
}

TEST(Movers, ASwitchSoundsAsItsLevelSays) {
    const std::pair<const char*, int32_t> cases[] = {{"electric_sound", ThingSound::ElectricSwitch},
                                                     {"none", ThingSound::Switch}};
    for (const auto& [option, sound] : cases) {
        KindLevel level({{.kind = WallSwitch::Kind, .options = {option}, .size = {8, 8, 8}}});
        const auto& pressed = static_cast<const WallSwitch&>(*level.Find(WallSwitch::Kind));
        // Read straight after the spawn, so the sound has to be chosen there and not at the first
        // press.
        EXPECT_EQ(pressed.movePlan.startSound, SoundEventCatalogue::Entry(sound)) << option;
    }
}

TEST(Movers, ALiftSoundsWhileItMovesAndOnlyThen) {
    KindLevel level({{.kind = Kinds::Lift,
                      .options = {"toggles"},
                      .keys = {{"label", "lift"}, {"target", "low"}, {"speed", "20"}, {"sound", "lift_loop.snd"}},
                      .size = {128, 128, 8}},
                     {.kind = Kinds::Marker, .keys = {{"label", "low"}, {"target", "high"}}, .origin = {0, 0, 8}},
                     {.kind = Kinds::Marker, .keys = {{"label", "high"}, {"target", "low"}}, .origin = {0, 0, 136}}});
    level.RunSeconds(0.5f);
    Entity* lift = level.Find(Kinds::Lift);
    const float lowest = lift->position.z;
    for (const bool moves : {true, false, true}) {
        lift->BeUsed(nullptr, nullptr);
        // Set or cleared by the use itself, while the speed is read after 1.5 seconds of running.
        EXPECT_EQ(lift->sounds.loopEvent.IsSet(), moves);
        level.RunSeconds(1.5f);
        EXPECT_EQ(lift->velocity.z != 0, moves);
    }
    // Two spans of 1.5 seconds at 20 units a second make 60, less than the 128 to the marker, so
    // the stop in the middle came from the use and not from arriving.
    EXPECT_GT(lift->position.z, lowest + 40) << "it went on to where it was going";
}

} // namespace
