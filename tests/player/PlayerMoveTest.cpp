/*
 * Moves a bare movement state through small maps of boxes and checks speed, stairs, jumps,
 * ladders, water and the ways out of tight places. Walker stands in for the player: it carries the
 * state from one command to the next, sixty to the second, and keeps the last result, from which
 * the tests read ground, view height and depth in water. Each test builds its level first, because
 * the movement collides with whatever level exists at the time. Distances and numbers of commands
 * belong together, so a change of speed or gravity shifts what many of the tests reach.
 */
#include "player/PlayerMove.h"
#include "engine/Time.h"
#include "entities/Character.h"
#include "entities/Entity.h"
#include "support/BoxLevel.h"

#include <gtest/gtest.h>

#include <cmath>

namespace {

constexpr float Standing = 24.03125f; // origin above a floor

// A row of places, each far from the others.
MapSource WalkMap() {
    MapSource map;
    map.AddBox({-2048, -2048, -64}, {2048, 2048, 0}, "floor");
    for (int step = 1; step <= 4; ++step) { // 18 units each, the most one can climb
        map.AddBox({64.0f + 32 * step, -64, 0}, {512, 64, 18.0f * step}, "stairs");
    }
    // One unit higher than he can climb, to try the limit from the other side.
    map.AddBox({64, 192, 0}, {512, 320, 19}, "ledge");
    map.AddBox({-512, -64, 0}, {-64, 64, 40}, "block");
    map.AddBox({-512, 192, 60}, {-64, 320, 96}, "low ceiling");
    map.AddBox({-128, 1024, 0}, {128, 1040, 256}, "ladder", ContentFlag::Solid | ContentFlag::Ladder);
    map.AddBox({1024, 1024, 0}, {1536, 1536, 256}, "water", ContentFlag::Water);
    // Its top lies 16 units under the surface of the water beside it.
    map.AddBox({1536, 1024, 0}, {1800, 1536, 240}, "shore");
    return map;
}

// Two rocks, too steep to stand on, that lean away from each other.
MapSource CleftMap() {
    MapSource map;
    map.AddBox({-512, -512, -64}, {512, 512, 0}, "floor");
    for (float side : {-1.0f, 1.0f}) {
        SourceBrush rock =
            SourceBrush::Box({side < 0 ? -200.0f : 0, -100, 0}, {side < 0 ? 0.0f : 200, 100, 200}, {"rock"});
        // The cut runs through the line where the rocks touch on the floor and keeps what lies
        // outside 0.75 times the height. The gap is a V, 75 units to each side at a height of 100.
        rock.sides.push_back({{Vector3{-side * 0.8f, 0, 0.6f}, 0}, {"rock"}});
        map.World().brushes.push_back(rock);
    }
    return map;
}

// A player without an entity of his own: only the movement.
struct Walker {
    PlayerCommandState moved;
    Character body;

    explicit Walker(Vector3 origin) {
        body.health = 100;
        moved.state.origin = origin;
        moved.state.gravity = 800;
    }

    void Run(int commands, UserCommand command, bool running = true) {
        command.duration = 1.0f / 60;
        for (int i = 0; i < commands; ++i) {
            // A fresh one for each command, into which just the movement state is taken over.
            // Ground, view height and the like are found anew.
            PlayerCommandState next;
            next.state = moved.state;
            next.command = command;
            next.runActive = running;
            PlayerMovement().Run(next, body);
            moved = next;
        }
    }
    Vector3 Origin() const { return moved.state.origin; }
    Vector3 Velocity() const { return moved.state.velocity; }
};

UserCommand Forward(float yaw = 0, float pitch = 0) {
    UserCommand command;
    command.forwardMove = 400;
    command.angles = {pitch, yaw, 0};
    return command;
}

UserCommand Up(int16_t move) {
    UserCommand command;
    command.upMove = move;
    return command;
}

} // namespace

TEST(PlayerMove, KeepsToTheSpeedOfWalkingRunningAndCrouching) {
    BoxLevel level(WalkMap());
    struct Case {
        bool running;
        int16_t upMove;
        float speed;
    };
    // An upMove of -200 means crouching, and it wins over running: 100 instead of 300.
    for (auto [running, upMove, speed] : {Case{false, 0, 200}, Case{true, 0, 300}, Case{true, -200, 100}}) {
        Walker walker({0, -1024, Standing});
        UserCommand command = Forward();
        command.upMove = upMove;
        walker.Run(60, command, running);
        EXPECT_NEAR(walker.Velocity().x, speed, 0.01f);
        walker.Run(60, {});
        // Exactly zero: friction must bring him to a stop, not leave him creeping.
        EXPECT_EQ(walker.Velocity().x, 0);
    }
}

TEST(PlayerMove, ClimbsStairsUpToItsStepHeight) {
    BoxLevel level(WalkMap());
    Walker onStairs({0, 0, Standing});
    // At 300 a second he gets past the last step, which begins at x = 192, and not as far as the
    // end at 512.
    onStairs.Run(60, Forward());
    EXPECT_NEAR(onStairs.Origin().z, Standing + 4 * 18, 0.1f);
    EXPECT_NEAR(onStairs.Velocity().x, 300, 0.01f); // they don't slow him down

    Walker atLedge({0, 256, Standing});
    atLedge.Run(60, Forward());
    EXPECT_LT(atLedge.Origin().x, 64);
    EXPECT_NEAR(atLedge.Origin().z, Standing, 0.1f);
}

TEST(PlayerMove, JumpsOnceForEachPress) {
    BoxLevel level(WalkMap());
    Walker walker({0, -1024, Standing});
    float highest = 0;
    // A jump of 43 units lasts about two thirds of a second. In these two seconds he would jump
    // again if holding the key were enough.
    for (int i = 0; i < 120; ++i) {
        walker.Run(1, Up(200));
        highest = std::max(highest, walker.Origin().z - Standing);
    }
    EXPECT_NEAR(highest, 43.3f, 0.5f);
    EXPECT_TRUE(walker.moved.groundEntity); // still holding the key, he stands
    // One command without the key is what allows the next jump.
    walker.Run(1, {});
    walker.Run(1, Up(200));
    EXPECT_FALSE(walker.moved.groundEntity);
}

// Whoever runs on against it slides along, and rises all the same.
TEST(PlayerMove, JumpsBeforeAWallThatIsTurnedALittle) {
    // The wall is turned by two degrees, 0.0349 in radians, and he runs at four, so he meets it
    // almost head on and slides very slowly.
    constexpr float turn = 0.0349f, yaw = 4;
    MapSource map;
    map.AddBox({-512, -512, -64}, {512, 512, 0}, "floor");
    SourceBrush wall = SourceBrush::Box({100, -400, 0}, {500, 400, 60}, {"wall"});
    wall.sides.push_back({{Vector3{-std::cos(turn), -std::sin(turn), 0}, -150 * std::cos(turn)}, {"wall"}});
    map.World().brushes.push_back(wall);
    BoxLevel level(map);
    Walker walker({60, 0, Standing});
    // Brings him up against the wall first, so that the whole jump happens in touch with it.
    walker.Run(60, Forward(yaw));
    UserCommand leap = Forward(yaw);
    leap.upMove = 200;
    float highest = 0;
    for (int i = 0; i < 30; ++i) {
        walker.Run(1, leap);
        highest = std::max(highest, walker.Origin().z - Standing);
    }
    // As high as in the open, where a jump reaches 43.3.
    EXPECT_GT(highest, 43);
}

TEST(PlayerMove, StaysCrouchedUnderALowCeiling) {
    BoxLevel level(WalkMap());
    Walker walker({-32, 256, Standing});
    UserCommand crawl = Forward(180);
    crawl.upMove = -200;
    walker.Run(120, crawl);
    ASSERT_LT(walker.Origin().x, -100);
    // He no longer asks to crouch, but there is no room to stand up.
    walker.Run(5, {});
    EXPECT_EQ(walker.moved.viewHeight, 18);
    // Still bent he makes at most 100 units a second, so he needs the time to come out at x = -64
    // and rise.
    walker.Run(150, Forward());
    EXPECT_EQ(walker.moved.viewHeight, 36);
}

// Who climbs looks at the next rung or the last; only a look at the ground means the way down.
TEST(PlayerMove, ClimbsALadderWhereverItLooks) {
    BoxLevel level(WalkMap());
    for (float pitch : {-30.0f, 0.0f, 20.0f}) {
        for (UserCommand command : {Forward(90, pitch), Up(200)}) {
            Walker walker({0, 1000, Standing});
            command.angles = {pitch, 90, 0};
            // Half a second to cover the 24 units to the ladder and take hold of it, before the
            // command under test begins.
            walker.Run(30, Forward(90, pitch));
            walker.Run(30, command);
            EXPECT_GT(walker.Velocity().z, 150) << pitch;
        }
    }
    Walker walker({0, 1000, Standing});
    walker.Run(60, Forward(90));
    const float hangsAt = walker.Origin().z;
    UserCommand hold;
    hold.angles.y = 90;
    walker.Run(20, hold);
    // Without a hold he would drop about 44 units in these 20 commands.
    EXPECT_NEAR(walker.Origin().z, hangsAt, 20);
    walker.Run(30, Forward(90, 60));
    EXPECT_LT(walker.Origin().z, hangsAt - 10);
}

TEST(PlayerMove, SwimsSinksAndLeapsOntoTheShore) {
    BoxLevel level(WalkMap());
    Walker walker({1280, 1280, 120});
    walker.Run(30, {});
    // Level 3 means that he is under water altogether. Without a command he sinks.
    EXPECT_EQ(walker.moved.liquidLevel, 3);
    EXPECT_LT(walker.Velocity().z, -10);
    // Ends once he is past the edge at 1536, or after ten seconds if he doesn't make it.
    for (int i = 0; i < 600 && walker.Origin().x < 1570; ++i) {
        UserCommand command = Forward();
        command.upMove = 200;
        walker.Run(1, command);
    }
    walker.Run(30, {});
    EXPECT_NEAR(walker.Origin().z, 240 + Standing, 0.1f);
    EXPECT_EQ(walker.moved.liquidLevel, 0);
}

TEST(PlayerMove, RemembersStairStepsForTheView) {
    BoxLevel level(WalkMap());
    Walker walker({66, 0, Standing});
    float largest = 0;
    for (int i = 0; i < 60; ++i) {
        // The clock goes on with the commands, as what is left of a step fades with time.
        engine::Time::Advance(1.0 / 60);
        walker.Run(1, Forward());
        largest = std::max(largest, walker.moved.state.stepHeight);
    }
    EXPECT_GT(largest, 16); // what is left of one step goes into the next
    EXPECT_LE(largest, 48);
}

// A post beside his way, another in a corner with a wall: he loses a moment, not his way.
TEST(PlayerMove, SlipsPastWhatOnlyHisShoulderMeets) {
    // His middle passes the post 8 units from its edge at y = 92, so just his side meets it. The
    // broad wall ends at y = -10, and his middle at -15 runs straight into it.
    MapSource map;
    map.AddBox({-512, -512, -64}, {512, 512, 0}, "floor");
    map.AddBox({-512, 100, 0}, {512, 116, 200}, "wall");
    map.AddBox({100, 92, 0}, {116, 100, 200}, "post");
    map.AddBox({100, -512, 0}, {116, -10, 200}, "broad wall");
    BoxLevel level(map);
    // At 45 degrees he also presses against the wall on his left as he reaches the post.
    for (const float yaw : {0.0f, 45.0f}) {
        Walker walker({0, 83.9f, Standing});
        walker.Run(90, Forward(yaw), false);
        EXPECT_GT(walker.Origin().x, 200) << yaw;
    }
    Walker walker({0, -15, Standing});
    walker.Run(90, Forward(), false);
    EXPECT_LT(walker.Origin().x, 100) << "he would have to go out of his way";
}

// Past the one he would come back from the other.
TEST(PlayerMove, StandsStillInACornerBetweenTwoThings) {
    MapSource map;
    map.AddBox({-512, -512, -64}, {512, 512, 0}, "floor");
    for (const float side : {-1.0f, 1.0f}) {
        SourceBrush crate = SourceBrush::Box({20, std::min(side * 15, side * 45), 0},
                                             {140, std::max(side * 15, side * 45), 200}, {"crate"});
        // The slanted fronts form a funnel with a gap of 30 units, and one corner lies 7 units
        // further back than the other. Slipping past one crate would push him against the other,
        // and so on without end.
        const Vector3 front{-0.954f, side * -0.3f, 0}, corner{64.5f - side * 3.5f, side * 15, 0};
        crate.sides.push_back({{front, Dot(front, corner)}, {"crate"}});
        map.World().brushes.push_back(crate);
    }
    BoxLevel level(map);
    Walker walker({0, 0, Standing});
    // Gives him time to settle. From then on each single command must leave him in place.
    walker.Run(150, Forward());
    const Vector3 place = walker.Origin();
    for (int i = 0; i < 30; ++i) {
        walker.Run(1, Forward());
        EXPECT_LT(Distance(walker.Origin(), place), 0.1f);
    }
}

TEST(PlayerMove, GetsOutOfACleft) {
    BoxLevel level(CleftMap());
    Walker walker({5, 0, 120});
    walker.Run(120, {});
    ASSERT_GT(walker.Origin().z, Standing + 10) << "the rocks hold him";
    // Neither rock can be stood on, but wedged between the two he counts as standing, and so he
    // can walk out.
    EXPECT_TRUE(walker.moved.groundEntity);
    walker.Run(60, Forward(90));
    // The rocks end at y = 100, so he has left the cleft.
    EXPECT_GT(walker.Origin().y, 100);
}

// As a crate that a moving wall has shoved into him, or a wheel that has turned just up to him.
TEST(PlayerMove, GetsOutOfAThingHeStandsIn) {
    for (const float depth : {22.0f, 0.05f}) {
        BoxLevel level;
        // Boxes whose middles are 32 apart just touch, so depth is how far this one reaches into
        // him: nearly through him at 22, a hair at 0.05.
        level.AddBox({32 - depth, 0, 24});
        Walker walker({0, 0, Standing});
        walker.Run(60, Forward(90));
        EXPECT_GT(walker.Origin().y, 100) << depth;
        // He walks out to the side and isn't lifted onto the box.
        EXPECT_NEAR(walker.Origin().z, Standing, 0.1f);
    }
}
