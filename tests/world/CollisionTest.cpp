/*
 * Checks traces, contents and entity queries of the collision world in small levels built on the
 * spot. Two tests make random moves and compare answers: the tree with a plain trace over the
 * brushes, then the trace through the world with the tree. The others pin down single rules with
 * worked numbers, such as the gap that stays in front of a wall, who blocks whom, and what linking
 * does to the lists of entities. The walls of the room stand at 512 to each side, and many of the
 * numbers follow from that.
 */
#include "assets/map/MapFormat.h"
#include "entities/Character.h"
#include "foundation/GameMath.h"
#include "mapcompiler/MapSource.h"
#include "support/BoxLevel.h"
#include "support/PlainTrace.h"
#include "support/ScatteredBoxes.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <random>

namespace {

// The body reaches 16 to each side of its origin, so with its centre at 48 it touches a wall at
// 64. Many of the numbers below come from this.
constexpr Vector3 BodyMins{-16, -16, -24}, BodyMaxs{16, 16, 32};

// Shot is the default because it meets the boxes of entities as well as walls, while Solid passes
// through the boxes.
TraceResult PointTrace(Vector3 start, Vector3 end, const Entity* passEntity = nullptr,
                       int32_t mask = ContentMask::Shot) {
    return Collision().Trace(start, end, passEntity, mask);
}

} // namespace

TEST(Collision, TreeAnswersAsAllBrushesWould) {
    std::mt19937 random(7);
    BoxLevel level(ScatteredBoxes(300, random));
    std::uniform_real_distribution<float> place(-1100, 1100), step(-200, 200);
    int hits = 0;
    int grazes = 0;
    PlainTracer plain(level.map);
    for (int i = 0; i < 1'000'000; ++i) {
        Vector3 start{place(random), place(random), place(random) / 4};
        // 7, 3 and 2 share no factor, so within 42 rounds each mix of standing or moving, point or
        // body, with water or without, comes up.
        bool stands = i % 7 == 0;
        Vector3 end = stands ? start : start + Vector3{step(random), step(random), step(random)};
        bool isPoint = i % 3 == 0;
        Vector3 mins = isPoint ? ZeroVector : BodyMins;
        Vector3 maxs = isPoint ? ZeroVector : BodyMaxs;
        int32_t mask = i % 2 ? ContentMask::Solid : ContentMask::Solid | ContentFlag::Water;

        TraceResult wanted = plain.Trace(start, end, mins, maxs, mask);
        TraceResult found = Collision().TraceThroughTree(start, mins, maxs, end, level.map.models[0].headNode, mask);
        // The tree may differ in one way only: it passes a brush that the move merely grazes. Its
        // answer then lies beyond the plain one, but no farther than a plain trace that ignores
        // grazes. The other fields aren't compared in that case, as they may belong to another
        // hit.
        if (found.fraction != wanted.fraction) {
            ASSERT_GT(found.fraction, wanted.fraction) << i;
            ASSERT_LE(found.fraction, plain.Trace(start, end, mins, maxs, mask, Graze::Ignored).fraction) << i;
            ++grazes;
            continue;
        }
        ASSERT_TRUE(Identical(found.endPosition, wanted.endPosition)) << i;
        ASSERT_TRUE(Identical(found.plane.normal, wanted.plane.normal)) << i;
        ASSERT_EQ(found.startSolid, wanted.startSolid) << i;
        ASSERT_EQ(found.allSolid, wanted.allSolid) << i;
        hits += found.fraction < 1;
    }
    // Grazes have to stay rare, or the exception above would hide a broken tree. The number of
    // hits shows that the moves don't just go through empty space.
    EXPECT_LT(grazes, 200);
    EXPECT_GT(hits, 100'000);
}

TEST(Collision, ShortMovesAnswerAsTheTreeDoes) {
    std::mt19937 random(11);
    BoxLevel level(ScatteredBoxes(2000, random));
    std::uniform_real_distribution<float> place(-1100, 1100), step(-6, 6);
    const int32_t masks[] = {ContentMask::Player, ContentMask::Walker, ContentMask::Shot,
                             ContentMask::Solid | ContentFlag::Water};
    int hits = 0;
    Vector3 start;
    for (int i = 0; i < 500'000; ++i) {
        // Every 16th move starts afresh, so that a chain which got caught in something solid
        // doesn't last for the rest of the test.
        if (i % 16 == 0) start = {place(random), place(random), place(random) / 4};
        // Some go along an axis, some stand, and each begins where the last one was stopped.
        const Vector3 way{step(random), i % 3 ? step(random) : 0, i % 5 ? 0 : step(random)};
        // At i 3 the way goes along x alone, at 5 it has all three parts, and at 7 the body
        // stands.
        const Vector3 end = i % 7 ? start + way : start;
        const Vector3 mins = i % 4 ? BodyMins : ZeroVector, maxs = i % 4 ? BodyMaxs : ZeroVector;
        // The mask changes together with the fresh start, so a chain keeps one mask: 0 to 15 take
        // the first, 16 to 31 the second, and 64 begins again with the first.
        const int32_t mask = masks[i / 16 % 4];
        const TraceResult wanted =
            Collision().TraceThroughTree(start, mins, maxs, end, level.map.models[0].headNode, mask);
        const TraceResult found = Collision().TraceThroughWorld(start, mins, maxs, end, mask);
        // Here no difference is let pass, not even for a graze, and surface and contents have to
        // agree as well.
        ASSERT_EQ(found.fraction, wanted.fraction) << i;
        ASSERT_TRUE(Identical(found.endPosition, wanted.endPosition)) << i;
        ASSERT_TRUE(Identical(found.plane.normal, wanted.plane.normal)) << i;
        ASSERT_EQ(found.surface, wanted.surface) << i;
        ASSERT_EQ(found.contents, wanted.contents) << i;
        ASSERT_EQ(found.startSolid, wanted.startSolid) << i;
        ASSERT_EQ(found.allSolid, wanted.allSolid) << i;
        hits += found.fraction < 1;
        // A move that was stopped ends close to a wall, where rounding matters most, so the next
        // one begins at the hardest place.
        start = found.endPosition;
    }
    EXPECT_GT(hits, 10'000);
}

TEST(Collision, ABodyPressedAgainstAWallNeverCreepsIn) {
    MapSource source = BoxLevel::Room();
    source.AddBox({64, -32, 100}, {128, 32, 164}, "wall");
    BoxLevel level(source);

    // The front of the body is 1/64 away from the wall at 64, half of the 1/32 at which a trace
    // stops.
    Vector3 body{64 - 16 - 1 / 64.0f, 0, 130}; // closer than a trace comes
    // Ten thousand pushes of 1e-5 come to 0.1, more than six times the gap of 1/64, so even a slow
    // creep would end in the wall.
    for (int i = 0; i < 10000; ++i) {
        TraceResult step =
            Collision().Trace(body, BodyMins, BodyMaxs, body + Vector3{1e-5f, 0, 0}, nullptr, ContentMask::Solid);
        ASSERT_FALSE(step.startSolid) << i;
        body = step.endPosition;
    }
    for (float side : {-1.0f, 1.0f}) { // right up to the walls of the room
        body = {side * (512 - 16 - 1 / 32.0f), 200, 130};
        const Vector3 touching{side * (512 - 16), 201, 130};
        // At the end asked for, 496, the body would touch the wall, which counts as solid, so the
        // trace has to stop short of it. The second trace goes nowhere and only asks about the
        // place where the first one stopped.
        body = Collision().Trace(body, BodyMins, BodyMaxs, touching, nullptr, ContentMask::Solid).endPosition;
        EXPECT_FALSE(Collision().Trace(body, BodyMins, BodyMaxs, body, nullptr, ContentMask::Solid).allSolid) << side;
    }
}

TEST(Collision, StopsAThirtySecondInFrontOfAWall) {
    MapSource source = BoxLevel::Room();
    source.AddBox({64, -32, 100}, {128, 32, 164}, "wall");
    BoxLevel level(source);

    TraceResult hit = PointTrace({0, 0, 130}, {100, 0, 130});
    // The wall is at 64 and the trace stops at 63.96875, which is 0.6396875 of the way to 100.
    // This is compared exactly, without a tolerance.
    EXPECT_EQ(hit.fraction, (64 - 1 / 32.0f) / 100);
    EXPECT_EQ(hit.endPosition.x, hit.fraction * 100);
    EXPECT_TRUE(Identical(hit.plane.normal, {-1, 0, 0}));
    EXPECT_EQ(hit.entity, World().GetWorldEntity());
    EXPECT_EQ(hit.surface->name, "wall");

    // At z 300 the way leads over the box, whose top is at 164. The end has to come back just as
    // it was asked for.
    TraceResult miss = PointTrace({0, 0, 300}, {100.1f, 0.3f, 300});
    EXPECT_EQ(miss.fraction, 1);
    EXPECT_TRUE(Identical(miss.endPosition, {100.1f, 0.3f, 300}));
    EXPECT_EQ(miss.entity, World().GetWorldEntity()) << "also for nothing";

    // 48 and the half width of 16 make 64, right on the wall. At 47.9 the front is at 63.9 and the
    // body is free.
    TraceResult stands = Collision().Trace({48, 0, 130}, BodyMins, BodyMaxs, {48, 0, 130}, nullptr, 1);
    EXPECT_TRUE(stands.allSolid) << "touching a wall exactly counts as standing in it";
    EXPECT_EQ(stands.fraction, 0);
    EXPECT_FALSE(Collision().Trace({47.9f, 0, 130}, BodyMins, BodyMaxs, {47.9f, 0, 130}, nullptr, 1).allSolid);

    // Begins inside the box and leaves it through the top at 164. The way out doesn't shorten the
    // move, so the fraction stays 1, and allSolid is kept for those who never get out.
    TraceResult leaves = PointTrace({100, 0, 130}, {100, 0, 300});
    EXPECT_TRUE(leaves.startSolid);
    EXPECT_FALSE(leaves.allSolid);
    EXPECT_EQ(leaves.fraction, 1);
}

TEST(Collision, WhoPassesWhom) {
    BoxLevel level;
    Character& shooter = level.AddCharacter({0, 0, 100});
    Entity& shot = level.AddBox({100, 0, 100});
    Character& other = level.AddCharacter({200, 0, 100});
    // The ray ends at 300, well before the wall of the room at 512. When the answer is the world,
    // it has therefore passed the boxes and met nothing.
    auto stoppedBy = [](const Entity* mover, int32_t mask) {
        return PointTrace({0, 0, 100}, {300, 0, 100}, mover, mask).entity;
    };

    EXPECT_EQ(stoppedBy(&shooter, ContentMask::Shot), &shot);
    // Owner and owned pass each other both ways: the shooter's ray goes on to the one at 200, and
    // the ray of the shot goes through the shooter at 0.
    shot.ownerEntity = &shooter;
    EXPECT_EQ(stoppedBy(&shooter, ContentMask::Shot), &other);
    EXPECT_EQ(PointTrace({100, 0, 100}, {-100, 0, 100}, &shot).entity, World().GetWorldEntity()) << "past its owner";

    EXPECT_EQ(stoppedBy(&shooter, ContentMask::Solid), World().GetWorldEntity()) << "boxes aren't in the mask";
    other.worldFlags = WorldFlag::Body;
    EXPECT_EQ(stoppedBy(&shooter, ContentMask::Walker), World().GetWorldEntity());
    EXPECT_EQ(stoppedBy(&shooter, ContentMask::Shot), &other) << "shots strike the dead";

    other.worldFlags = 0;
    shooter.isPlayer = true;
    other.leader = &shooter;
    EXPECT_EQ(stoppedBy(&shooter, ContentMask::Player), World().GetWorldEntity()) << "companions make way";
    EXPECT_EQ(stoppedBy(&shooter, ContentMask::Shot), &other);
    // It is the leader that made the difference: without one, the same man stands in the player's
    // way again.
    other.leader = nullptr;
    EXPECT_EQ(stoppedBy(&shooter, ContentMask::Player), &other);
    other.deathState = DeathState::Dead;
    EXPECT_EQ(stoppedBy(&shooter, ContentMask::Player), World().GetWorldEntity()) << "nobody stumbles over the dying";
    other.deathState = DeathState::Alive;
    other.leader = &shooter;
    // The shot lies at 100, between the two. As a body it doesn't stop a walker, so only the
    // player is left to be passed.
    shot.worldFlags = WorldFlag::Body;
    EXPECT_EQ(PointTrace({200, 0, 100}, {-100, 0, 100}, &other, ContentMask::Walker).entity, World().GetWorldEntity())
        << "and go through the player";
}

TEST(Collision, StandingInSomebodyIsNoWayThroughAWall) {
    MapSource source = BoxLevel::Room();
    source.AddBox({64, -512, 0}, {80, 512, 512}, "wall");
    BoxLevel level(source);
    Entity& mover = level.AddBox({0, 0, 100});
    level.AddBox({10, 0, 100});
    // The other box overlaps the mover from the start. That sets startSolid, but must not end the
    // search for what lies ahead: with a half width of 16 he has to stop before 64 - 16 = 48.
    TraceResult trace = Collision().Trace({0, 0, 100}, BodyMins, BodyMaxs, {200, 0, 100}, &mover, ContentMask::Walker);
    EXPECT_TRUE(trace.startSolid);
    EXPECT_LT(trace.endPosition.x, 48);
}

TEST(Collision, BrushModelsMoveAndTurn) {
    MapSource source = BoxLevel::Room();
    SourceEntity& door = source.AddEntity("door", {0, 0, 0});
    // The origin is at one end of the plank and not in its middle, so that a turn swings it to
    // another place where the traces can tell the difference.
    door.brushes.push_back(SourceBrush::Box({0, -8, 0}, {64, 8, 96}, {"door"}));
    BoxLevel level(source);
    Entity& entity = level.AddBrushModel(1, {100, 0, 0});

    // From above the plank reaches from x 100 to 164; turned by 90 degrees from y 0 to 64.
    auto heightAt = [](float x, float y) { return PointTrace({x, y, 200}, {x, y, 1}).endPosition.z; };
    // The ray falls from 200 and stops on top of the plank at 96, or comes down to its own end at
    // 1 where there is no plank.
    EXPECT_NEAR(heightAt(150, 0), 96, 0.1f);
    EXPECT_NEAR(heightAt(100, 50), 1, 0.1f);
    EXPECT_EQ(Collision().PointContents({150, 0, 50}), ContentFlag::Solid);

    entity.eulerAngles.y = 90;
    // Without a new link the entity would keep the bounds it had before the turn.
    Collision().LinkEntity(entity);
    EXPECT_NEAR(heightAt(150, 0), 1, 0.1f);
    EXPECT_NEAR(heightAt(100, 50), 96, 0.1f);
    EXPECT_EQ(Collision().PointContents({150, 0, 50}), 0);

    // After the turn the plank is 8 thick to both sides of x 100. A ray that comes from 200 meets
    // it at 108, and the normal has to be turned along with it to point to +x.
    TraceResult side = PointTrace({200, 30, 50}, {0, 30, 50});
    EXPECT_EQ(side.entity, &entity);
    EXPECT_NEAR(side.endPosition.x, 108, 0.1f);
    EXPECT_NEAR(side.plane.normal.x, 1, 1e-5f);

    // Also where it leans to two sides, it is solid up to its corners, and the slope that one meets is its own.
    entity.eulerAngles = {50, 0, 70};
    Collision().LinkEntity(entity);
    const Axes axes = GameMath::AnglesToAxes(entity.eulerAngles);
    // 1 and 63 lie one unit inside the ends of the plank, and 95 one unit below its top, all
    // measured along its own turned axes.
    for (float x : {1.0f, 63.0f})
        EXPECT_EQ(Collision().PointContents(entity.position + axes.forward * x + axes.up * 95), ContentFlag::Solid)
            << x;
    const TraceResult here = PointTrace({110, -30, 200}, {110, -30, -50});
    ASSERT_EQ(here.entity, &entity);
    // Two points on the same slope differ by a vector that lies in it, so its dot product with the
    // normal is 0. A normal left in the axes of the model would fail here.
    for (const Vector3 aside : {Vector3{2, 0, 0}, Vector3{0, 2, 0}}) {
        const TraceResult there = PointTrace(Vector3{110, -30, 200} + aside, Vector3{110, -30, -50} + aside);
        EXPECT_NEAR(Dot(here.plane.normal, there.endPosition - here.endPosition), 0, 0.05f);
    }

    // Not linked again on purpose of this check: the trace has to notice by itself that the model
    // is gone.
    entity.model.entry = nullptr;
    EXPECT_EQ(PointTrace({200, 30, 50}, {0, 30, 50}).entity, World().GetWorldEntity()) << "no model, nothing solid";
}

TEST(Collision, LinksKeepUpWithEntities) {
    BoxLevel level;
    Entity& entity = level.AddBox({100, 0, 100});
    EXPECT_EQ(entity.solidCode, 8290);
    // These fit a box of the body's size with one unit added all round: 100 - 16 - 1 = 83, 100 -
    // 24 - 1 = 75 and 100 + 32 + 1 = 133.
    EXPECT_TRUE(Identical(entity.absBoundsMin, {83, -17, 75}));
    EXPECT_TRUE(Identical(entity.absBoundsMax, {117, 17, 133}));
    EXPECT_EQ(entity.linkCount, 1);

    std::array<Entity*, 8> found{};
    // The box that is asked about begins at x 117, just where the bounds of the entity end.
    auto count = [&](SectorListKind kind) {
        return Collision().QueryEntitiesInBox({117, 0, 100}, {120, 0, 100}, found, kind);
    };
    EXPECT_EQ(count(SectorListKind::Solid), 1) << "touching is enough";
    EXPECT_EQ(count(SectorListKind::Triggers), 0);

    // A change of kind takes effect with the next link, and leaves nothing behind in the old list.
    entity.collisionKind = CollisionKind::Trigger;
    Collision().LinkEntity(entity);
    EXPECT_EQ(count(SectorListKind::Solid), 0);
    EXPECT_EQ(count(SectorListKind::Triggers), 1);
    entity.collisionKind = CollisionKind::Box;
    // The kind says Box again while the entity is still listed as a trigger, so unlinking can't go
    // by the kind to find the list. The second call has nothing left to do and must do no harm.
    Collision().UnlinkEntity(entity);
    Collision().UnlinkEntity(entity);
    EXPECT_EQ(count(SectorListKind::Triggers), 0);

    entity.isActive = false;
    Collision().LinkEntity(entity);
    EXPECT_EQ(count(SectorListKind::Solid), 0) << "a freed entity stays out";
}

TEST(Collision, QueriesFindAllThatTouch) {
    std::mt19937 random(3);
    std::uniform_real_distribution<float> place(-480, 480), step(-40, 40);
    BoxLevel level;
    std::vector<Entity*> entities;
    for (int i = 0; i < 200; ++i)
        entities.push_back(&level.AddBox({place(random), place(random), 100}));

    // Room for more than the 200 entities, so that the counts in the loop are never cut short.
    std::array<Entity*, 256> found{};
    for (int round = 0; round < 2000; ++round) {
        Entity& moved = *entities[random() % entities.size()];
        moved.position += Vector3{step(random), step(random), 0};
        Collision().LinkEntity(moved);
        Vector3 low{place(random), place(random), 100};
        Vector3 high = low + Vector3{100, 50, 0};
        // Counts by hand from the bounds that the last link has set, edges included. Height can be
        // left out, as the entities and the box asked about are all at z 100.
        auto touches = [&](const Entity* entity) {
            return entity->absBoundsMin.x <= high.x && entity->absBoundsMax.x >= low.x &&
                   entity->absBoundsMin.y <= high.y && entity->absBoundsMax.y >= low.y;
        };
        ASSERT_EQ(Collision().QueryEntitiesInBox(low, high, found, SectorListKind::Solid),
                  std::ranges::count_if(entities, touches));
    }
    // The box covers the whole room but only ten places are offered, so the answer is the number
    // that was written and not the number that touch.
    EXPECT_EQ(Collision().QueryEntitiesInBox({-512, -512, 0}, {512, 512, 512}, std::span(found).first(10),
                                             SectorListKind::Solid),
              10);
}
