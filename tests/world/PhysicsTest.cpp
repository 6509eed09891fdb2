/*
 * Lets crates, walkers and movers run through small brush levels and checks where they end up. The
 * level owns the entities; the Add functions set one up, and RunSteps then moves them all in steps
 * of 1/60 second. An entity that a test moves by hand is linked again before others are to meet
 * it, so that collision finds it in its new place. Origins differ: a crate's is in the middle of
 * its bottom, a walker's 24 units above the feet and a lift's at the height of its top.
 */
#include "assets/map/MapFormat.h"
#include "combat/damage/BodyPieces.h"
#include "combat/damage/DamageSystem.h"
#include "entities/Character.h"
#include "game/saves/SettingsManager.h"
#include "player/PlayerEntity.h"
#include "support/BoxLevel.h"
#include "support/FallingBodies.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntitySearch.h"
#include "world/EntityWorld.h"
#include "world/physics/EntityMovement.h"

#include <algorithm>
#include <gtest/gtest.h>

namespace {

constexpr float Rest = 1 / 32.0f; // things come to rest this far above the ground

Entity& AddCrate(BoxLevel& level, Vector3 position, MoveKind moveKind = MoveKind::Toss) {
    Entity& crate = level.AddBox(position);
    crate.boundsMin = {-16, -16, 0};
    crate.boundsMax = {16, 16, 32};
    crate.moveKind = moveKind;
    crate.contentMask = ContentMask::Walker;
    // The bounds have changed since AddBox placed the crate, so it is linked again for collision
    // to know them.
    Collision().LinkEntity(crate);
    return crate;
}

Character& AddWalker(BoxLevel& level, Vector3 position) {
    Character& walker = level.AddCharacter(position);
    walker.moveKind = MoveKind::Step;
    walker.worldFlags = WorldFlag::Actor;
    walker.contentMask = ContentMask::Walker;
    walker.health = 100;
    walker.maxHealth = 100;
    // Finds the ground at once, so that a walker placed on a floor stands on it before the first
    // step.
    CheckGround(walker);
    return walker;
}

// A slab of 256 by 256 by 16 units that moves as the given kind of mover.
MapSource RoomWithSlab() {
    MapSource source = BoxLevel::Room();
    // The slab reaches from z = 48 to 64 around an origin at 64, so its top is always at the
    // lift's position.z. AddLift asks for it as brush model 1.
    source.AddEntity("lift", {0, 0, 64})
        .brushes.push_back(SourceBrush::Box({-128, -128, 48}, {128, 128, 64}, {"metal"}));
    return source;
}

Entity& AddLift(BoxLevel& level, Vector3 position) {
    Entity& lift = level.AddBrushModel(1, position);
    lift.moveKind = MoveKind::Push;
    return lift;
}

} // namespace

TEST(TossPhysics, FallsAndComesToRest) {
    BoxLevel level;
    Entity& crate = AddCrate(level, {0, 0, 200});
    Entity& ball = AddCrate(level, {100, 0, 200}, MoveKind::Bounce);
    Entity& arrow = AddCrate(level, {200, 0, 200}, MoveKind::Fly);
    arrow.velocity = {0, 60, 0};
    level.RunSteps(10);
    EXPECT_LT(crate.velocity.z, -100);
    EXPECT_NEAR(arrow.position.z, 200, 1e-3f) << "flies straight";
    level.RunSteps(40);
    EXPECT_EQ(crate.standingOn, World().GetWorldEntity());
    EXPECT_GT(ball.position.z, 10) << "still bouncing";
    level.RunSteps(300);
    for (const Entity* entity : {&crate, &ball}) {
        EXPECT_NEAR(entity->position.z, Rest, 0.01f);
        EXPECT_TRUE(Identical(entity->velocity, ZeroVector));
    }
}

TEST(TossPhysics, SlidesDownSteepSlopes) {
    MapSource source = BoxLevel::Room();
    SourceBrush rock = SourceBrush::Box({-200, -200, 0}, {200, 200, 200}, {"rock"});
    const Vector3 slope = Normalized({2, 0, 1});
    // The cut leaves the rock below z = 100 - 2x: 100 high at x = 0 and down to the floor at x =
    // 50. That is too steep to rest on, so the coin has to slide all the way to the floor.
    rock.sides.push_back({{slope, Dot(slope, {0, 0, 100})}, {"rock"}});
    source.World().brushes.push_back(rock);
    BoxLevel level(source);
    const Entity& coin = AddCrate(level, {0, 0, 180});
    level.RunSteps(120);
    EXPECT_NEAR(coin.position.z, Rest, 0.1f);
}

TEST(Pushers, CarryAStackAndPeople) {
    BoxLevel level(RoomWithSlab());
    Entity& lift = AddLift(level, {0, 0, 64});
    Entity& upper = AddCrate(level, {0, 0, 104}); // before the lower one in the order of steps
    Entity& lower = AddCrate(level, {0, 0, 68});
    Entity& beside = AddCrate(level, {0, 32, 68}); // touches the lower one
    Entity& walker = AddWalker(level, {64, 0, 64 + 24 + Rest});
    Character& player = level.Player();
    player.moveKind = MoveKind::Walk;
    player.collisionKind = CollisionKind::Box;
    player.contentMask = ContentMask::Player;
    player.boundsMin = {-16, -16, -24};
    player.boundsMax = {16, 16, 48};
    player.position = {-64, 0, 64 + 24 + Rest};
    player.health = 100;
    // No RunCommand follows in this test to move the player and find the ground, so the player is
    // put on the lift by hand.
    player.StandOn(lift);
    Collision().LinkEntity(player);
    level.RunSteps(60);
    ASSERT_EQ(upper.standingOn, &lower);
    ASSERT_EQ(lower.standingOn, &lift);
    ASSERT_EQ(walker.standingOn, &lift);

    const Entity* riders[] = {&upper, &lower, &beside, &walker, &player};
    std::vector<Vector3> places;
    for (const Entity* rider : riders)
        places.push_back(rider->position - lift.position);
    for (float speed : {60.0f, -60.0f, 300.0f, -300.0f}) {
        // At 300 the lift moves 5 units a step. Going down it would drop away from riders who only
        // began to fall, so they have to be carried down as well as up. The four speeds cancel
        // out, which brings the lift back to 64.
        lift.velocity = {speed / 10, 0, speed};
        level.RunSteps(60);
        for (size_t i = 0; i < std::size(riders); ++i) {
            EXPECT_NEAR(Distance(riders[i]->position - lift.position, places[i]), 0, 0.02f) << i << " at " << speed;
            EXPECT_NE(riders[i]->standingOn, nullptr) << i;
        }
    }
    EXPECT_NEAR(lift.position.z, 64, 0.1f);
}

// Remembers who blocked it last, so that a test can tell which leaf of a team was told.
struct DoorLeaf : Entity {
    void Blocked(Entity* other) override { blockedBy = other; }
    bool OpensByHand() const override { return true; }
    Entity* blockedBy = nullptr;
};

struct TouchCounter : Entity {
    void Touch(Entity*, const Contact&) override { ++touches; }
    int touches = 0;
};

// At low rates several steps run between two commands, at high ones there are frames without either.
TEST(Pushers, LiftCarriesThePlayerAtAnyFrameRate) {
    constexpr float healthy = 100;
    for (double rate : {30.0, 60.0, 144.0}) {
        BoxLevel level(RoomWithSlab());
        Entity& lift = AddLift(level, {0, 0, 64});
        PlayerEntity& player = level.Player();
        player.ResetForNewGame();
        player.position = {0, 0, 64 + 24 + Rest};
        player.health = healthy;
        player.BeginLevel();
        Collision().LinkEntity(player);

        // Steps and commands save up frame time separately and use 1/60 second each. At 30 frames
        // a second a frame runs two steps and then two commands; at 144 about five frames in
        // twelve run one of each and the others nothing.
        double stepTime = 0;
        double commandTime = 0;
        auto runSeconds = [&](double seconds) {
            for (int frame = 0; frame < seconds * rate; ++frame) {
                stepTime += 1 / rate;
                for (; stepTime >= 1 / 60.0; stepTime -= 1 / 60.0)
                    level.RunSteps(1);
                commandTime += 1 / rate;
                for (; commandTime >= 1 / 60.0; commandTime -= 1 / 60.0)
                    player.RunCommand({.duration = 1 / 60.0f});
            }
        };
        runSeconds(0.5);
        for (float speed : {100.0f, -100.0f, 200.0f, -200.0f}) {
            lift.velocity.z = speed;
            runSeconds(1.5);
            EXPECT_NEAR(player.position.z - lift.position.z, 24 + Rest, 0.3f) << speed << " at " << rate;
            EXPECT_NE(player.standingOn, nullptr) << speed << " at " << rate;
        }
        // At -200 the lift goes down 300 units, and riding along must not be taken for a fall.
        EXPECT_EQ(player.health, healthy) << "no fall was hard";
    }
}

// Two leaves of a door: the second meets somebody who can't give way.
TEST(Pushers, ATeamMovesAsOneOrNotAtAll) {
    MapSource source = BoxLevel::Room();
    for (float y : {-64.0f, 0.0f})
        source.AddEntity("leaf", {0, y, 0}).brushes.push_back(SourceBrush::Box({-8, y, 0}, {8, y + 64, 96}, {"door"}));
    source.AddBox({80, 0, 0}, {96, 64, 96}, "wall");
    BoxLevel level(source);
    auto& first = static_cast<DoorLeaf&>(level.AddBrushModel(1, {0, -64, 0}, std::make_unique<DoorLeaf>()));
    auto& second = static_cast<DoorLeaf&>(level.AddBrushModel(2, {0, 0, 0}, std::make_unique<DoorLeaf>()));
    for (DoorLeaf* leaf : {&first, &second}) {
        leaf->moveKind = MoveKind::Push;
        leaf->velocity = {120, 0, 0};
        leaf->thinkDueTime = 10;
    }
    // The first leaf leads the team and the second is marked as its follower, so that the two are
    // moved together.
    first.team.next = &second;
    second.stateFlags |= StateFlag::TeamFollower;
    Entity& inTheWayOfFirst = AddCrate(level, {40, -32, Rest});
    // The walker reaches from x = 47 to 79, one unit short of the wall. The leaves move 2 units a
    // step with their front 8 ahead of the origin, so after about 19 steps the second one meets
    // somebody it can't push any further.
    Entity& stuck = AddWalker(level, {63, 32, 24 + Rest});

    level.RunSteps(30);
    Vector3 place = first.position;
    EXPECT_GT(place.x, 10) << "it moves until the second leaf is blocked";
    EXPECT_EQ(place.x, second.position.x);
    Vector3 cratePlace = inTheWayOfFirst.position;
    EXPECT_GT(cratePlace.x, 40);
    // The count tells more than the place does: a crate that was pushed on, linked and put back
    // would have the same position but a higher count.
    int32_t links = inTheWayOfFirst.linkCount;
    float think = first.thinkDueTime;

    // A trigger that the crate would touch, if it were moved on.
    auto& trigger = static_cast<TouchCounter&>(level.Add(std::make_unique<TouchCounter>()));
    trigger.collisionKind = CollisionKind::Trigger;
    trigger.answersTouch = true;
    // The trigger's near side is 3 units ahead of the crate. That is too far to be touched now,
    // but near enough after one more step of 2 units, as the end of the test shows.
    trigger.position = {cratePlace.x + 24, -32, 16};
    trigger.boundsMin = {-5, -5, -5};
    trigger.boundsMax = {5, 5, 5};
    Collision().LinkEntity(trigger);

    level.RunSteps(6);
    EXPECT_TRUE(Identical(first.position, place));
    EXPECT_TRUE(Identical(second.position, place + Vector3{0, 64, 0}));
    EXPECT_TRUE(Identical(inTheWayOfFirst.position, cratePlace));
    EXPECT_EQ(inTheWayOfFirst.linkCount, links);
    // Six steps take 0.1 seconds, and the due time has moved on by as much, so the thought comes
    // no nearer while the team is stuck.
    EXPECT_NEAR(first.thinkDueTime, think + 0.1f, 1e-4f) << "waits as long as it is blocked";
    EXPECT_EQ(first.blockedBy, nullptr);
    EXPECT_EQ(second.blockedBy, &stuck);
    EXPECT_EQ(trigger.touches, 0);

    stuck.position.x = -100;
    Collision().LinkEntity(stuck);
    level.RunSteps(1);
    EXPECT_GT(second.position.x, place.x);
    EXPECT_GT(trigger.touches, 0);
}

// Its place is in another crate: a flood rises over both all the same.
TEST(Pushers, WaterRisesOverWhatHasNoRoom) {
    MapSource source = BoxLevel::Room();
    source.AddEntity("flood", {0, 0, 0})
        .brushes.push_back(SourceBrush::Box({-128, -128, -64}, {128, 128, 0}, {"water"}, ContentFlag::Water));
    BoxLevel level(source);
    Entity& flood = level.AddBrushModel(1, {0, 0, 0});
    flood.moveKind = MoveKind::Push;
    // The crates are 32 wide and 8 apart, so they overlap by 24 units.
    AddCrate(level, {0, 0, Rest});
    AddCrate(level, {8, 0, Rest});
    flood.velocity.z = 60;
    level.RunSteps(60);
    EXPECT_NEAR(flood.position.z, 60, 1);
}

TEST(StepPhysics, CratesLeanOnSlopesAndFallOffLedges) {
    MapSource source = BoxLevel::Room();
    SourceBrush ramp = SourceBrush::Box({-256, -256, 0}, {0, 0, 100}, {"wall"});
    // The plane leans equally along x and y. The z of its normal is 4 / sqrt(18), about 0.943,
    // which is a tilt of 19.5 degrees or about 13.8 on each of the two angles.
    Vector3 normal = Normalized({1, 1, 4});
    ramp.sides.push_back({{normal, Dot(normal, {-128, -128, 50})}, {"wall"}});
    source.World().brushes.push_back(ramp);
    source.AddBox({128, -64, 0}, {256, 64, 100}, "wall");
    BoxLevel level(source);

    Entity& leaning = AddCrate(level, {-128, -128, 90});
    leaning.pushing.fitsGround = true;
    level.RunSteps(120);
    EXPECT_EQ(leaning.moveKind, MoveKind::Step);
    float tilt = std::acos(normal.z) * 57.29578f;
    EXPECT_NEAR(leaning.eulerAngles.x, tilt * std::sqrt(0.5f), 0.1f);
    EXPECT_NEAR(leaning.eulerAngles.z, tilt * std::sqrt(0.5f), 0.1f);

    // Whichever edge it is pushed across, it falls down on that side.
    struct Case {
        Vector3 place;
        Vector3 side;
    };
    // Each centre is 6 units outside the block, as in 256 + 6 = 262, so 10 of the crate's 32 units
    // are still above it. It has to slip off on that side and not stay on the edge.
    for (auto [place, side] : {Case{{262, 0, 100 + Rest}, {1, 0, 0}}, Case{{122, 0, 100 + Rest}, {-1, 0, 0}},
                               Case{{192, -70, 100 + Rest}, {0, -1, 0}}}) {
        Entity& crate = AddCrate(level, place, MoveKind::Step);
        crate.pushing.fitsGround = true;
        level.RunSteps(120);
        EXPECT_LT(crate.position.z, 50) << side.x << " " << side.y;
        EXPECT_GT(Dot(crate.position - place, side), 10) << side.x << " " << side.y;
    }
}

TEST(EntityMovement, StepsAndLedges) {
    MapSource source = BoxLevel::Room();
    source.AddBox({64, -512, 0}, {160, 512, 20}, "wall");
    source.AddBox({160, -512, 0}, {256, 512, 50}, "wall");
    BoxLevel level(source);
    Character& walker = AddWalker(level, {0, 0, 24 + Rest});
    while (WalkMove(walker, 0, 8)) {
    }
    EXPECT_NEAR(walker.position.z, 24 + 20, 0.1f) << "up 20 units but not 30";
    // The walker's front is 16 ahead of its origin and stops at the second step. The place may be
    // short by one stride of 8.
    EXPECT_NEAR(walker.position.x, 160 - 16, 8);

    // From the higher step it won't go down 50 units, unless what it is after is there.
    walker.position = {200, 0, 24 + 50 + Rest};
    Collision().LinkEntity(walker);
    while (WalkMove(walker, 0, 8)) {
    }
    // The walk goes on until the walker's back, 16 behind the origin, would leave the edge at x =
    // 256.
    EXPECT_NEAR(walker.position.x, 256 + 16, 8);
    walker.travel.steerTarget = &level.AddBox({400, 0, 24 + Rest});
    EXPECT_TRUE(WalkMove(walker, 0, 8));
    EXPECT_EQ(walker.standingOn, nullptr);
    level.RunSteps(60);
    EXPECT_NEAR(walker.position.z, 24, 0.1f);
}

TEST(EntityMovement, LiquidLevels) {
    MapSource source = BoxLevel::Room();
    source.AddBox({-512, -512, 0}, {512, 512, 60}, "water", ContentFlag::Water);
    BoxLevel level(source);
    Entity& walker = AddWalker(level, {0, 0, 24 + Rest});
    // The height is that of the feet above the floor. In water 60 deep it leaves 60, 40 and 20
    // units of the body wet for levels 3, 2 and 1, and at 70 the feet are clear of it.
    for (auto [height, wanted] : {std::pair{0, 3}, {20, 2}, {40, 1}, {70, 0}}) {
        walker.position.z = static_cast<float>(24 + height);
        UpdateLiquidLevel(walker);
        EXPECT_EQ(walker.liquid.level, wanted) << height;
        EXPECT_EQ(walker.liquid.kind & ContentFlag::Liquids, wanted > 0 ? ContentFlag::Water : 0);
    }
}

TEST(TossPhysics, AllComeToRestAndNoneInAWall) {
    BoxLevel level(FirstLevel(), MapShape::Closed);
    // The seed is fixed, so that each run starts from the same random numbers and a failure can be
    // repeated.
    std::mt19937 random(1);
    std::vector<Entity*> bodies = DropBodies(level, 400, random);
    level.RunSteps(900);
    int moving = 0;
    for (const Entity* body : bodies) {
        // A trace that goes nowhere tells whether the body's box is inside something solid.
        EXPECT_FALSE(
            Collision()
                .Trace(body->position, body->boundsMin, body->boundsMax, body->position, body, ContentMask::Solid)
                .allSolid)
            << body->position.x << " " << body->position.y << " " << body->position.z;
        moving += !body->standingOn;
    }
    EXPECT_EQ(moving, 0);
}

TEST(Shattering, LeavesAHeadOrNothingHasHappened) {
    BoxLevel level;
    Character& body = AddWalker(level, {0, 0, 24 + Rest});
    body.burning.time = 3;
    // With a debris level of 0 the call refuses and has to leave the body as it was, still active
    // and still burning.
    Settings().applied.general.fights.debrisLevel = 0;
    EXPECT_FALSE(Damage().ShatterBody(body, nullptr, 70));
    EXPECT_TRUE(body.isActive);
    EXPECT_EQ(body.burning.time, 3);

    Settings().applied.general.fights.debrisLevel = 5;
    EXPECT_TRUE(Damage().ShatterBody(body, &level.Player(), 70));
    EXPECT_FALSE(body.isActive);
    int chunks = 0;
    const LastPiece* head = nullptr;
    for (const Entity* entity : ActiveEntities()) {
        chunks += dynamic_cast<const BodyChunk*>(entity) != nullptr;
        if (auto* found = dynamic_cast<const LastPiece*>(entity)) head = found;
    }
    EXPECT_EQ(chunks, 16);
    ASSERT_NE(head, nullptr);
    EXPECT_GE(head->velocity.z, 240);

    Character& player = level.Player();
    player.damageMode = DamageMode::Takes;
    EXPECT_TRUE(Damage().ShatterBody(player, nullptr, 70));
    EXPECT_TRUE(player.isActive) << "the player's death goes on with his body";
    EXPECT_EQ(player.damageMode, 0);
}

// Guides along a door frame, for one.
TEST(StepPhysics, WhoIsThrownAgainstASlopeRisesNoHigherThanTheThrow) {
    MapSource source = BoxLevel::Room();
    SourceBrush rock = SourceBrush::Box({0, -200, 0}, {400, 200, 400}, {"rock"});
    // The surface rises 2 units for each one forward. Merely turning the velocity (500, 0, 150)
    // along it would give (160, 0, 320), more than twice the upward speed of the throw, and send
    // the walker high up the rock.
    const Vector3 slope = Normalized({-2, 0, 1});
    rock.sides.push_back({{slope, Dot(slope, {0, 0, 0})}, {"rock"}});
    source.World().brushes.push_back(rock);
    BoxLevel level(source);
    Entity& walker = AddWalker(level, {-100, 0, 24});
    walker.velocity = {500, 0, 150};
    float highest = 0;
    for (int step = 0; step < 120; ++step) {
        level.RunSteps(1);
        highest = std::max(highest, walker.position.z);
    }
    EXPECT_LT(highest, 100);
}

TEST(StepPhysics, PeopleFallThroughWhatOnlyStopsThePlayer) {
    MapSource source = BoxLevel::Room();
    source.AddBox({-50, -50, 0}, {50, 50, 96}, "wall", ContentFlag::PlayerClip);
    BoxLevel level(source);
    const Entity& walker = AddWalker(level, {0, 0, 60});
    level.RunSteps(60);
    // Here z is compared with itself, so only x and y count: the walker, who starts inside the
    // clip box, has to fall straight down and not be pushed out sideways.
    EXPECT_TRUE(Identical(walker.position, Vector3{0, 0, walker.position.z}));
    EXPECT_NEAR(walker.position.z, 24, 0.1f);
    EXPECT_TRUE(walker.standingOn);
}

TEST(TossPhysics, CratesSideBySideDontFallThroughTheFloor) {
    BoxLevel level;
    Entity& left = AddCrate(level, {0, 0, 100});
    // Each crate is 16 wide to either side, so the two share the plane x = 16 all the way down.
    // Touching there must not count as being stuck in each other.
    Entity& right = AddCrate(level, {32, 0, 100});   // exactly beside it
    Entity& buried = AddCrate(level, {0, 200, -40}); // in the floor
    level.RunSteps(120);
    EXPECT_NEAR(left.position.z, Rest, 0.01f);
    EXPECT_NEAR(right.position.z, Rest, 0.01f);
    // This crate fills z = -40 to -8, wholly below the floor's surface at 0, and must not sink any
    // further.
    EXPECT_EQ(buried.position.z, -40);
}
