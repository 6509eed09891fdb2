/*
 * Kills thugs in small levels, lets time run until they have fallen, and measures how they lie and
 * what they leave. The usual order is to build the map, start a level from it, run a moment so
 * that everybody stands, kill, run some seconds more, and only then read position and angles.
 * WorldFlag::Body is taken as the sign that a corpse has settled. The level must come first,
 * because the helpers work on the global World() and Collision().
 */
#include "characters/decisions/EndActions.h"
#include "combat/damage/DamageSystem.h"
#include "combat/items/ItemTable.h"
#include "entities/Character.h"
#include "entities/EffectEvent.h"
#include "entities/GameState.h"
#include "entities/ItemIndex.h"
#include "entities/Kinds.h"
#include "entities/KindTable.h"
#include "player/PlayerEntity.h"
#include "support/KindLevel.h"
#include "support/WalkedLevel.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntitySearch.h"
#include "world/EntityWorld.h"

#include <algorithm>
#include <cmath>
#include <gtest/gtest.h>

// How the dead lie, and what they leave.

static void Kill(Entity& victim) {
    Damage().ApplyDamage(victim, {.inflictor = Player(), .attacker = Player(), .damage = 1000});
}

// Not on the edge of a block beside them.
TEST(TheFallen, LetTheirWeaponFallToTheFloor) {
    MapSource source = BoxLevel::Room();
    source.AddBox({56, -200, 0}, {200, 200, 60}, "wall");
    source.AddEntity("thug", {0, 0, 30});
    WalkedLevel level(source, std::vector<NavNode>{}, {-400, 400, 100});
    BoxLevel::RunSteps(60);
    Kill(*World().FindByKind(Kinds::Thug));
    BoxLevel::RunSteps(180);
    // The item table goes by index and the world by kind; the name leads from one to the other.
    const Entity* pistol = World().FindByKind(FindKindByName(ItemTable::Find(ItemIndex::Pistol)->name)->kind);
    ASSERT_TRUE(pistol);
    EXPECT_LT(pistol->position.z, 20);
}

// How deep the back of somebody who lies sticks in the edges of steps.
static float DepthInFloor(const Entity& body) {
    // Probes nineteen places from 36 behind the origin to 36 ahead, each from 40 above the back to
    // 40 below it. The body is left out of the trace, or the probes would stop at it. Gaps under
    // the back count as 0.
    constexpr Vector3 above{0, 0, 40};
    const Axes axes = GameMath::AnglesToAxes(body.eulerAngles);
    float deepest = 0;
    for (float ahead = -36; ahead <= 36; ahead += 4) {
        const Vector3 back = body.position + axes.up * body.boundsMin.z + axes.forward * ahead;
        const TraceResult floor = Collision().Trace(back + above, back - above, &body, ContentMask::Solid);
        deepest = std::max(deepest, floor.endPosition.z - back.z);
    }
    return deepest;
}

// On a stair of four steps, and on its landing.
TEST(TheFallen, LieAlongTheFloorThatTheyFallOn) {
    MapSource source = BoxLevel::Room();
    for (int step = 0; step < 4; ++step) {
        const auto rise = static_cast<float>(step);
        // Each box runs on to 512, so the later ones cover the earlier. Edges at -512, -480, -448
        // and -416 have tops at 16, 32, 48 and 64: the man at -432 is on the third step, the one
        // at 200 on the landing.
        source.World().brushes.push_back(
            SourceBrush::Box({-512 + 32 * rise, -512, 0}, {512, 512, 16 * (rise + 1)}, {"wall"}));
    }
    for (const Vector3 place : {Vector3{-432, 0, 80}, {200, 0, 100}})
        source.AddEntity("thug", place);
    WalkedLevel level(source, std::vector<NavNode>{}, {400, 400, 100});
    std::vector<float> slopes;
    for (Entity* victim : EntitiesOfKind(Kinds::Thug)) {
        BoxLevel::RunSteps(60);
        Kill(*victim);
        BoxLevel::RunSteps(300);
        ASSERT_TRUE(victim->worldFlags & WorldFlag::Body);
        EXPECT_LT(DepthInFloor(*victim), 8);
        slopes.push_back(victim->eulerAngles.x);
    }
    ASSERT_EQ(slopes.size(), 2);
    EXPECT_LT(slopes[0], -10); // his head is up the stair
    EXPECT_EQ(slopes[1], 0);
}

TEST(TheFallen, FallOnWhenWhatTheyLieOnIsGone) {
    KindLevel level({{.kind = Kinds::SwitchableWall, .options = {"vanishes"}, .size = {200, 200, 100}},
                     {.kind = Kinds::Thug, .origin = {0, 0, 130}}});
    level.PlacePlayer({300, 0, 25});
    level.RunSeconds(1);
    const Character& man = *level.FindCharacter(Kinds::Thug);
    Kill(*level.Find(Kinds::Thug));
    level.RunSeconds(6);
    // A lying man's origin is 24 above what is under him: over 100 he is still on the wall, near
    // 24 on the floor of the room.
    EXPECT_GT(man.position.z, 100);
    level.Find(Kinds::SwitchableWall)->BeUsed(nullptr, nullptr);
    level.RunSeconds(3);
    EXPECT_NEAR(man.position.z, 24, 1);
    EXPECT_EQ(man.moveKind, MoveKind::None) << "he lies again";
}

// A save keeps the dead, and not the marks on the ground.
TEST(TheFallen, LieInTheirBloodAlsoAfterALoad) {
    KindLevel level({{.kind = Kinds::Thug, .origin = {0, 0, 30}}});
    PlayerEntity& player = level.PlacePlayer({300, 0, 25});
    level.RunSeconds(1);
    int pools = 0;
    // The listener refers to the local count, so it must be removed before the test returns. For
    // events that aren't marks get_if gives null.
    const int listener = Game().effects.Add([&](const EffectEvent& event) {
        const auto* mark = std::get_if<Effect::Mark>(&event);
        pools += mark && mark->kind == MarkOf::BloodPool;
    });
    Character& man = *level.FindCharacter(Kinds::Thug);
    man.health = 1;
    Damage().ApplyDamage(man, {.inflictor = &player, .attacker = &player, .point = man.Middle(), .damage = 5});
    // The first round sees the pool of the death, the second the one that the loaded body makes
    // again, once. The reference to the man isn't used after a load.
    for (const int seen : {1, 2}) {
        level.RunSeconds(6);
        EXPECT_EQ(pools, seen);
        level.SaveAndLoad();
    }
    Game().effects.Remove(listener);
}

// Across it, between its walls, or over its upper end; also where the floor behind a wall is lower.
TEST(TheFallen, LieAlongANarrowStair) {
    MapSource source = BoxLevel::Room();
    // Steps are 24 deep and 16 high, and the last runs from 64 to 400 as a landing at 192. The man
    // at -90 stands on the fifth, at 80; the one at 408 is already beyond the end.
    for (int step = 0; step < 12; ++step)
        source.AddBox({-200 + 24.0f * step, -44, 0}, {400, 44, 16.0f * (step + 1)}, "wall");
    source.AddBox({-200, -48, 0}, {512, -44, 400}, "wall");
    source.AddBox({-200, 44, 0}, {512, 48, 400}, "wall");
    source.AddEntity("thug", {-90, 0, 130}).keys.push_back({"angle", "45"});
    source.AddEntity("thug", {408, 0, 222});
    source.AddEntity("thug", {-160, 18, 80}).keys.push_back({"angle", "100"});
    WalkedLevel level(source, std::vector<NavNode>{}, {-400, 400, 100});
    BoxLevel::RunSteps(60);
    for (Entity* victim : EntitiesOfKind(Kinds::Thug))
        Kill(*victim);
    BoxLevel::RunSteps(300);
    const auto bodies = EntitiesOfKind(Kinds::Thug);
    const Entity& onStair = *bodies.First();
    ASSERT_TRUE(onStair.worldFlags & WorldFlag::Body);
    EXPECT_LT(onStair.eulerAngles.x, -10); // his head is up the stair
    // He faced 45 degrees across the stair, so its slope shows in both angles. The third man, at
    // 100 degrees, lies almost straight across, which leaves the slope to his roll.
    EXPECT_LT(onStair.eulerAngles.z, -10);
    const Entity& onEdge = *bodies.After(onStair);
    ASSERT_TRUE(onEdge.worldFlags & WorldFlag::Body);
    EXPECT_GT(onEdge.position.z, 192);
    EXPECT_LT(onEdge.position.x, 384); // and no longer half in the air
    EXPECT_LT(bodies.After(onEdge)->eulerAngles.z, -10);
}

// On a ledge that is narrower than he is long, he turns to lie along it.
TEST(TheFallen, DontLieWithTheirLegsInTheAir) {
    MapSource source = BoxLevel::Room();
    source.AddBox({-300, -28, 0}, {300, 28, 120}, "wall");
    source.AddEntity("thug", {0, 0, 150}).keys.push_back({"angle", "60"});
    WalkedLevel level(source, std::vector<NavNode>{}, {400, 400, 100});
    BoxLevel::RunSteps(60);
    Character& body = *level.FindCharacter(Kinds::Thug);
    EndActionSettleCorpse(body);
    // At 60 degrees his ends would be 36 * sin 60, about 31, from the middle of the ledge, whose
    // edges are at 28. From the middle, 51 degrees is about the most that fits.
    const Vector3 half = GameMath::AnglesToAxes(body.eulerAngles).forward * 36;
    for (const Vector3 end : {body.position - half, body.position + half})
        EXPECT_LT(std::abs(end.y), 28);
}

TEST(TheFallen, LieLevelOnThoseWhoDiedBefore) {
    MapSource source = BoxLevel::Room();
    for (const float y : {-300.0f, -100.0f, 100.0f, 300.0f})
        source.AddEntity("thug", {y / 5, y, 30});
    WalkedLevel level(source, std::vector<NavNode>{}, {400, 400, 100});
    for (const float x : {-192.0f, -96.0f, 0.0f, 96.0f, 192.0f}) {
        // Long low bodies, 96 apart, with their tops at 24 - 4 = 20. They are linked again because
        // their bounds change after they were added.
        Entity& dead = level.AddBox({x, 0, 24});
        dead.boundsMin.y = -400;
        dead.boundsMax = {16, 400, -4};
        dead.worldFlags |= WorldFlag::Body;
        Collision().LinkEntity(dead);
    }
    BoxLevel::RunSteps(30);
    for (Entity* victim : EntitiesOfKind(Kinds::Thug))
        Kill(*victim);
    BoxLevel::RunSteps(300);
    for (const Entity* victim : EntitiesOfKind(Kinds::Thug)) {
        EXPECT_EQ(victim->boundsMin.x, -64); // he lies
        EXPECT_EQ(victim->eulerAngles.x, 0);
        EXPECT_EQ(victim->eulerAngles.z, 0);
    }
}

// Of steps as small as gravel.
TEST(TheFallen, LieOnASlopeAndNotAboveIt) {
    MapSource source = BoxLevel::Room();
    // At -352 this gives 4 * (20 + 1) = 84. It holds only up to -192; beyond that the ground stays
    // at 160.
    const auto heightAt = [](float x) { return 4 * (std::floor((x + 512) / 8) + 1); };
    for (float x = -512; x < -192; x += 8)
        source.World().brushes.push_back(SourceBrush::Box({x, -512, 0}, {512, 512, heightAt(x)}, {"wall"}));
    source.AddEntity("thug", {-352, 0, 130});
    WalkedLevel level(source, std::vector<NavNode>{}, {400, 400, 200});
    Entity& victim = *World().FindByKind(Kinds::Thug);
    BoxLevel::RunSteps(60);
    Kill(victim);
    BoxLevel::RunSteps(300);
    ASSERT_TRUE(victim.worldFlags & WorldFlag::Body);
    EXPECT_NEAR(victim.position.z - 24, heightAt(victim.position.x), 4);
}
