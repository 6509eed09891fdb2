/*
 * Hurts boxes, barrels, a thug and the player through the damage system and checks what is left of
 * health, armour, speed and limbs, and how wide a blood mark may grow. Each test builds its own
 * level. Where the exact loss of health is compared, the skill is set first, because damage
 * depends on it.
 */
#include "assets/map/MapFormat.h"
#include "combat/damage/DamageSystem.h"
#include "combat/damage/Marks.h"
#include "entities/Character.h"
#include "entities/EffectEvent.h"
#include "entities/GameState.h"
#include "entities/Kinds.h"
#include "entities/PlayerRecord.h"
#include "game/saves/SettingsManager.h"
#include "player/PlayerEntity.h"
#include "support/BoxLevel.h"
#include "support/KindLevel.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"

#include <gtest/gtest.h>

namespace {

void UseFixedRules() {
    Game().SetSkill(5); // no factors, but luck may double a hit on the player
    Settings().applied.general.fights.classicRules = true;
}

Entity& AddTarget(BoxLevel& level, Vector3 position) {
    Entity& target = level.AddBox(position);
    target.damageMode = DamageMode::Takes;
    target.health = 100;
    target.moveKind = MoveKind::Toss;
    return target;
}

} // namespace

TEST(Damage, PushesByMassAndDirection) {
    BoxLevel level;
    UseFixedRules();
    struct Case {
        int32_t mass;
        Vector3 direction;
        int32_t flags;
        Vector3 velocity;
    };
    // The speed is knockback times 500 by mass: 100 * 500 / 200 = 250, and with 50 for the mass it
    // is 1000. A direction of length 2 pushes no harder than one of length 1, and an empty one not
    // at all, though the damage is still done.
    const Case cases[] = {
        {200, {2, 0, 0}, 0, {250, 0, 0}},
        {0, {0, 0, 1}, 0, {0, 0, 1000}}, // counts as 50
        {200, {}, 0, {}},
        {200, {1, 0, 0}, DamageFlag::NoKnockback, {}},
    };
    for (const Case& test : cases) {
        Entity& target = AddTarget(level, {200, 0, 24});
        target.mass = test.mass;
        Damage().ApplyDamage(target,
                             {.direction = test.direction, .damage = 10, .knockback = 100, .flags = test.flags});
        EXPECT_EQ(target.velocity, test.velocity) << test.mass;
        EXPECT_EQ(target.health, 90);
        World().Free(target);
    }
}

TEST(Damage, ArmourWearsByThePartThatIsStruck) {
    BoxLevel level;
    PlayerEntity& player = level.Player();
    player.ResetForNewGame();
    player.damageMode = DamageMode::Takes;
    PlayerRecord& record = player.Record();
    Game().SetSkill(2);
    struct Case {
        int32_t part;
        float armour, damage, taken, left;
    };
    // On the legs 10 * 0.3 = 3 gets through and the armour loses the other 7, which leaves 20 - 7
    // = 13. The helmet also loses 7, so the threefold damage to the head doesn't wear it faster. A
    // bare torso takes twice the damage.
    const Case cases[] = {
        {BodySlot::Head, 20, 10, 9, 13}, // three times the damage, of which the helmet lets 0.3 through
        {BodySlot::Head, 5, 10, 26, 0},  // it breaks
        {BodySlot::Legs, 20, 10, 3, 13},
        {BodySlot::Torso, 0, 10, 20, 0},
    };
    for (const Case& test : cases) {
        const int32_t item = test.part == BodySlot::Head ? 8 : test.part == BodySlot::Torso ? 10 : 12;
        record.SetArmour(item, test.armour);
        player.health = 100;
        Damage().ApplyHitPartDamage(player, {.damage = test.damage, .flags = DamageFlag::Bullet, .part = test.part});
        EXPECT_EQ(100 - player.health, test.taken) << test.part;
        EXPECT_EQ(record.GetArmour(item), test.left) << test.part;
    }
}

TEST(Damage, BlastsFadeWithDistanceAndStopAtWalls) {
    MapSource source = BoxLevel::Room();
    source.AddBox({100, -64, 0}, {110, 64, 128}, "wall");
    BoxLevel level(source);
    UseFixedRules();
    Entity& bomb = level.AddBox({0, 0, 24});
    Entity& near = AddTarget(level, {-100, 0, 24});
    Entity& far = AddTarget(level, {0, 300, 24});
    Entity& covered = AddTarget(level, {150, 0, 24});
    // Damage falls evenly to nothing at 200 units: at 100 the near box loses 80 * (1 - 100 / 200)
    // = 40. The far one is out of reach, and the covered one, at 150, would lose 20 but for the
    // wall.
    Damage().RadiusDamage(bomb, nullptr, 80, nullptr, 200, DamageCause::PropBlast);
    EXPECT_NEAR(near.health, 60, 1);
    EXPECT_EQ(far.health, 100);
    EXPECT_EQ(covered.health, 100);
}

TEST(Damage, PoolsEndAtAnEdge) {
    MapSource source = BoxLevel::Room();
    source.World().brushes.push_back(SourceBrush::Box({-512, -512, 0}, {0, 512, 64}, {"wall"}));
    BoxLevel level(source);
    float width = 0;
    const int listener =
        Game().effects.Add([&](const EffectEvent& event) { width = std::get<Effect::Mark>(event).grownWidth; });
    // The floor ends at x = 0, and a pool may reach that edge but not pass it: at 40 units it
    // grows to 2 * 40 = 80 at most, at 1.5 to 3. Far from the edge 160 is the limit.
    for (const auto& [distance, widest] : {std::pair{200.0f, 160.0f}, {40.0f, 80.0f}, {1.5f, 3.0f}}) {
        const Vector3 above{-distance, 0, 100};
        const TraceResult floor = Collision().Trace(above, {-distance, 0, 0}, nullptr, ContentFlag::Solid);
        EXPECT_TRUE(PlaceMark(MarkOf::BloodPool, 2, floor));
        EXPECT_LE(width, widest) << distance;
        EXPECT_GE(width, widest * 0.6f) << distance;
    }
    // The listener writes to a local variable and must go before that does.
    Game().effects.Remove(listener);
}

// Its four corners may all hit one.
TEST(Damage, MarksDontSpanTheBarsOfARailing) {
    MapSource source = BoxLevel::Room();
    // Bars 4 wide and 16 apart: the corners of a mark of 32 around the middle one lie 16 to either
    // side, on the next bars, with gaps between.
    for (const float y : {-32.0f, -16.0f, 0.0f, 16.0f, 32.0f})
        source.AddBox({0, y - 2, 0}, {4, y + 2, 96}, "wall");
    const BoxLevel level(source);
    const TraceResult bar = Collision().Trace({-50, 0, 48}, {50, 0, 48}, nullptr, ContentFlag::Solid);
    ASSERT_LT(bar.fraction, 1);
    EXPECT_FALSE(PlaceMark(MarkOf::Blood, 32, bar));
    const TraceResult wall = Collision().Trace({-50, 8, 48}, {1000, 8, 48}, nullptr, ContentFlag::Solid);
    EXPECT_TRUE(PlaceMark(MarkOf::Blood, 32, wall));
}

// A trigger whose use hurts again, down to a death that sets off an explosion beside the body, comes to an end.
TEST(Damage, NestedDamageEnds) {
    KindLevel nested({{.kind = Kinds::Explosive, .keys = {{"damage", "300"}}, .origin = {40, 0, 17}},
                      {.kind = Kinds::Explosive, .keys = {{"damage", "300"}}, .origin = {-40, 0, 17}}});
    PlayerEntity& victim = nested.Player();
    victim.ResetForNewGame();
    victim.damageMode = DamageMode::Takes;
    victim.position = {0, 0, 24};
    Collision().LinkEntity(victim);
    // Either barrel will do, since the blast of one has to set off the other.
    Entity* barrel = nested.Find(Kinds::Explosive);
    Damage().ApplyDamage(*barrel, {.inflictor = &victim, .attacker = &victim, .damage = 1000});
    nested.RunSteps(30);
    EXPECT_LT(victim.health, 1);
    EXPECT_EQ(nested.Find(Kinds::Explosive), nullptr);
}

TEST(Damage, AHeadThatIsGoneStaysAwayAfterALoad) {
    KindLevel level({{.kind = Kinds::Thug, .origin = {0, 0, 25}}});
    Damage().DismemberBodyPart(*level.Find(Kinds::Thug), BodySlot::Head, 0, {1, 0, 0});
    level.SaveAndLoad();
    const ModelSlots& slots = *level.Find(Kinds::Thug)->model.slots;
    // The load must bring back this one part as hidden, not the whole body.
    EXPECT_NE(slots[BodySlot::Head].hiddenMeshMask, 0);
    EXPECT_EQ(slots[BodySlot::Torso].hiddenMeshMask, 0);
}
