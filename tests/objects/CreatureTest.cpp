/*
 * Lets rats and fish live in small levels and checks that they move about, die and are replaced. A
 * touch or a blow is checked on the next line, with no step in between, so it has to take effect
 * within the call. After SaveAndLoad a creature is looked up anew.
 */
#include "combat/damage/DamageSystem.h"
#include "entities/Character.h"
#include "entities/Kinds.h"
#include "objects/creatures/SmallCreature.h"
#include "player/PlayerEntity.h"
#include "support/KindLevel.h"

#include <algorithm>
#include <gtest/gtest.h>

namespace {

TEST(Creatures, WanderAndDieUnderTheFoot) {
    KindLevel level({{.kind = Kinds::Rat, .origin = {0, 0, 10}}});
    Entity& creature = *level.Find(Kinds::Rat);
    float farthest = 0; // it may well come back
    for (int second = 0; second < 5; ++second) {
        level.RunSeconds(1);
        farthest = std::max(farthest, Distance(creature.position, {0, 0, 0}));
    }
    EXPECT_GT(farthest, 16);
    Character& player = level.Player();
    player.isPlayer = true;
    creature.BeTouched(&player);
    EXPECT_TRUE(creature.isActive) << "he stands still";
    player.velocity = {100, 0, 0};
    level.RunSeconds(1);
    creature.BeTouched(&player);
    EXPECT_FALSE(creature.isActive);
}

TEST(Creatures, AreThrownBackButNotForEver) {
    KindLevel level({{.kind = Kinds::Rat, .keys = {{"health", "50"}}, .origin = {0, 0, 10}}});
    Entity& creature = *level.Find(Kinds::Rat);
    level.RunSeconds(0.5f);
    creature.velocity = {500, 0, 0};
    // At an unbroken 500 units a second it would get 1000 units away, so less than 350 means that
    // the throw wears off.
    level.RunSeconds(2);
    EXPECT_LT(Distance(creature.position, {0, 0, 0}), 350) << "it runs on by itself";
}

TEST(Creatures, SpawnerReplacesTheDeadAlsoAfterALoad) {
    KindLevel level({{.kind = Kinds::FishSchool, .keys = {{"target", "pool"}}},
                     {.kind = Kinds::FishMarker, .keys = {{"label", "pool"}}, .origin = {0, 0, 60}}});
    Entity* spawner = level.Find(Kinds::FishSchool);
    // With one left to make, a second fish may not appear while the first lives; the test then
    // kills that one to see the spawner go on.
    static_cast<CreatureSpawner*>(spawner)->remaining = 1;
    level.RunSeconds(6);
    Entity* creature = level.Find(Kinds::Fish);
    ASSERT_TRUE(creature);
    EXPECT_FALSE(level.Find(Kinds::Fish, creature));
    level.SaveAndLoad();
    creature = level.Find(Kinds::Fish);
    ASSERT_TRUE(creature);
    Damage().ApplyDamage(*creature, {.damage = 100});
    EXPECT_FALSE(level.Find(Kinds::Fish));
    level.RunSeconds(6);
    EXPECT_TRUE(level.Find(Kinds::Fish));
}

} // namespace
