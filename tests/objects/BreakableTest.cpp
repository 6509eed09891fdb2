/*
 * Breaks crates, barrels, trunks and walls in small built levels and checks the pieces, the damage
 * to neighbours and what a save keeps. A test places its kinds in a KindLevel, hurts them through
 * the damage system, often by way of Destroy, and lets the level run for some steps or seconds.
 * Then it looks entities up again with Find, which gives null for what is gone, and counts debris
 * with CountPieces. World, collision and random numbers are reached through global functions, not
 * through the level object.
 */
#include "combat/damage/DamageSystem.h"
#include "entities/Entity.h"
#include "entities/Kinds.h"
#include "foundation/RandomNumbers.h"
#include "player/PlayerEntity.h"
#include "support/KindLevel.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntitySearch.h"
#include "world/EntityWorld.h"

#include <gtest/gtest.h>

namespace {

constexpr int32_t DebrisPiece = 1; // pieces have no kind of their own

int CountPieces() {
    int pieces = 0;
    // Kind 1 is not enough to tell a piece, so it must bounce as well; an entity that meets both
    // adds 1, another one 0.
    for (const Entity* entity : ActiveEntities())
        pieces += entity->kindId == DebrisPiece && entity->moveKind == MoveKind::Bounce;
    return pieces;
}

void Destroy(Entity& entity) {
    Damage().ApplyDamage(entity, {.inflictor = World().GetWorldEntity(),
                                  .attacker = World().GetWorldEntity(),
                                  .point = entity.position,
                                  .damage = 1000});
}

} // namespace

TEST(Breakables, CrateBurstsFadesAndIsGone) {
    KindLevel level({{.kind = Kinds::CrateSmall, .keys = {{"damage", "100"}}, .origin = {0, 0, 40}}});
    level.RunSeconds(0.1f);
    Entity* crate = level.Find(Kinds::CrateSmall);
    EXPECT_NEAR(crate->position.z, 16, 1) << "it settles on the floor";
    Destroy(*crate);
    EXPECT_EQ(crate->collisionKind, CollisionKind::None);
    level.RunSteps(2);
    EXPECT_EQ(CountPieces(), 22);
    // The two checks close in on the end: 3.9 seconds and two steps after the blow the crate is
    // still there, though nothing collides with it, and 0.2 seconds later it is gone with its
    // pieces.
    level.RunSeconds(3.9f);
    EXPECT_TRUE(level.Find(Kinds::CrateSmall));
    level.RunSeconds(0.2f);
    EXPECT_FALSE(level.Find(Kinds::CrateSmall));
    EXPECT_EQ(CountPieces(), 0);
}

TEST(Breakables, CrateBrokenInPlaceStaysSoAcrossASave) {
    KindLevel level({{.kind = Kinds::Crate, .options = {"stays_broken"}, .origin = {0, 0, 30}}});
    Destroy(*level.Find(Kinds::Crate));
    level.SaveAndLoad();
    Entity* crate = level.Find(Kinds::Crate);
    EXPECT_EQ(crate->collisionKind, CollisionKind::Box);
    EXPECT_EQ(crate->damageMode, 0);
    // Well past the four seconds or so after which an ordinary broken crate is gone.
    level.RunSeconds(10);
    EXPECT_TRUE(level.Find(Kinds::Crate));
}

TEST(Breakables, BarrelsSetEachOtherOff) {
    // Three stand in a row, 80 units apart, and just the first is hit by the test; the fourth is
    // 400 units off to the side.
    KindLevel level({{.kind = Kinds::Explosive, .keys = {{"damage", "100"}}, .origin = {0, 0, 17}},
                     {.kind = Kinds::Explosive, .keys = {{"damage", "100"}}, .origin = {80, 0, 17}},
                     {.kind = Kinds::GasBottle, .keys = {{"damage", "100"}}, .origin = {160, 0, 17}},
                     {.kind = Kinds::GasBottle, .keys = {{"damage", "100"}}, .origin = {0, 400, 17}}});
    Entity* first = level.Find(Kinds::Explosive);
    Destroy(*first);
    level.RunSteps(3);
    EXPECT_FALSE(level.Find(Kinds::Explosive));
    const Entity* left = level.Find(Kinds::GasBottle);
    ASSERT_TRUE(left);
    EXPECT_EQ(left->position.y, 400) << "only the far one stands";
    EXPECT_FALSE(level.Find(Kinds::GasBottle, left));
    EXPECT_EQ(CountPieces(), 3 * 14);
}

TEST(Breakables, FlamesSmokeAndRubbleChangeNoFight) {
    constexpr int32_t any = 1000000;
    const std::vector<PlacedKind> kinds{{.kind = Kinds::FirePoint, .origin = {-200, 0, 17}},
                                        {.kind = Kinds::EffectBurst, .options = {"smoke"}, .origin = {-300, 0, 17}},
                                        {.kind = Kinds::Crate, .origin = {0, 0, 40}},
                                        {.kind = Kinds::BreakableWall, .size = {64, 8, 96}, .origin = {200, 0, 0}}};
    KindLevel level(kinds);
    // Copied once the level stands, so what spawning draws does not count. If smoke or a flying
    // piece drew from the shared generator after this, its next number would most likely differ
    // from the copy's; with a range of a million they hardly agree by chance.
    RandomNumbers untouched = Random();
    level.Find(Kinds::EffectBurst)->BeUsed(nullptr, nullptr);
    for (int32_t kind : {Kinds::Crate, Kinds::BreakableWall})
        Destroy(*level.Find(kind));
    level.RunSeconds(2);
    EXPECT_GT(CountPieces(), 0);
    EXPECT_EQ(Random().RandomInt(any), untouched.RandomInt(any));
}

TEST(Breakables, TrunksDoNotBleed) {
    KindLevel level({{.kind = Kinds::Trunk, .origin = {0, 0, 40}}});
    Destroy(*level.Find(Kinds::Trunk));
    // Counted with no step run in between, so the pieces must come out of the damage call itself.
    EXPECT_EQ(CountPieces(), 20);
    EXPECT_FALSE(level.Find(Kinds::BodyChunk));
}

TEST(Breakables, WallOpensTheWayAndFiresItsTargets) {
    KindLevel level({{.kind = Kinds::BreakableWall, .keys = {{"mass", "250"}, {"target", "wall"}}, .size = {64, 8, 96}},
                     {.kind = Kinds::SwitchableWall,
                      .options = {"comes_and_goes"},
                      .keys = {{"label", "wall"}},
                      .size = {8, 8, 8},
                      .origin = {300, 300, 0}}});
    Destroy(*level.Find(Kinds::BreakableWall));
    EXPECT_FALSE(level.Find(Kinds::BreakableWall));
    EXPECT_EQ(CountPieces(), 2 + 10);
    EXPECT_EQ(level.Find(Kinds::SwitchableWall)->collisionKind, CollisionKind::Brush);
}

TEST(Breakables, StrayShotsSpareWhatIsForThePlayer) {
    KindLevel level(
        {{.kind = Kinds::BreakableWall, .options = {"for_player"}, .keys = {{"health", "10"}}, .size = {64, 8, 96}},
         {.kind = Kinds::Thug, .origin = {200, 0, 25}}});
    Entity& rope = *level.Find(Kinds::BreakableWall);
    const auto hit = [&](Entity* attacker) {
        // Nine points a hit against a health of 10: the thug's three would make 27 and break the
        // wall if they counted, while the player's first leaves 1 and his second breaks it.
        Damage().ApplyDamage(rope, {.inflictor = attacker, .attacker = attacker, .damage = 9});
    };
    for (int shot = 0; shot < 3; ++shot)
        hit(level.Find(Kinds::Thug));
    ASSERT_TRUE(level.Find(Kinds::BreakableWall));
    PlayerEntity& player = level.PlacePlayer({-200, 0, 25});
    hit(&player);
    hit(&player);
    EXPECT_FALSE(level.Find(Kinds::BreakableWall));
}

// Whoever stands there when a wall appears; who stands beside it lives.
TEST(Breakables, WallsThatAppearKill) {
    KindLevel level(
        {{.kind = Kinds::SwitchableWall, .options = {"appears"}, .keys = {{"label", "wall"}}, .size = {64, 64, 96}}});
    Entity& inside = level.AddBox({0, 0, 25});
    Entity& beside = level.AddBox({49, 0, 25});
    for (Entity* each : {&inside, &beside}) {
        each->health = 100;
        each->damageMode = DamageMode::Takes;
    }
    level.Find(Kinds::SwitchableWall)->BeUsed(nullptr, nullptr);
    EXPECT_LT(inside.health, 1);
    EXPECT_EQ(beside.health, 100);
}

TEST(Breakables, CratesAndBarrelsLandOnEachOther) {
    KindLevel level({{.kind = Kinds::Crate, .keys = {}, .origin = {0, 0, 26}},
                     {.kind = Kinds::Barrel, .keys = {}, .origin = {200, 0, 26}}});
    level.RunSeconds(1);
    Entity& barrel = *level.Find(Kinds::Barrel);
    // Set by hand, so the barrel must also lose its footing and be linked again, or the collision
    // world would go on with its old place.
    barrel.position = {0, 0, 150}; // pushed off a ledge
    barrel.moveKind = MoveKind::Toss;
    barrel.standingOn = nullptr;
    Collision().LinkEntity(barrel);
    level.RunSeconds(3);
    const Entity& crate = *level.Find(Kinds::Crate);
    EXPECT_GE(barrel.absBoundsMin.z, crate.absBoundsMax.z - 2);
}

// Whoever walks into a crate pushes it along, the faster the heavier he is.
TEST(Breakables, CratesAreMovedByTheirWeight) {
    KindLevel level({{.kind = Kinds::CrateSmall, .keys = {}, .origin = {0, 0, 17}}});
    level.RunSeconds(0.1f);
    Entity* crate = level.Find(Kinds::CrateSmall);
    Entity& pusher = level.AddBox({-33, 0, 25});
    pusher.mass = 200;
    pusher.standingOn = World().GetWorldEntity();
    const float start = crate->position.x;
    for (int step = 0; step < 30; ++step) {
        // The pusher does not walk by himself, so the touch is repeated before each step. At 100
        // units a second, 50 units in 30 steps mean half a second, a sixtieth for a step.
        crate->BeTouched(&pusher);
        level.RunSteps(1);
    }
    EXPECT_NEAR(crate->position.x - start, 50, 2) << "half as heavy: 100 units a second";
}
