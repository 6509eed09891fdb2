/*
 * Runs small levels step by step and checks what the player gets to see and feel: how places are
 * blended between steps, how soon a standing person takes on a new lamp, and when a click fires
 * that comes before the weapon is ready. The weapon test first measures how long raising and
 * kicking last, then times its clicks by those lengths, so other lengths need no change here.
 */
#include "combat/items/ItemTable.h"
#include "combat/weapons/WeaponInHand.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/ItemIndex.h"
#include "entities/Kinds.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "game/RenderSnapshots.h"
#include "player/PlayerEntity.h"
#include "support/KindLevel.h"
#include "world/lights/Lighting.h"

#include <gtest/gtest.h>

TEST(GameStep, WhatFliesIsShownBetweenItsLastTwoPlaces) {
    KindLevel level({{.kind = Kinds::Barrel, .origin = {64, 0, 0}}});
    Entity& barrel = *level.Find(Kinds::Barrel);
    barrel.moveKind = MoveKind::Toss;
    barrel.standingOn = nullptr;
    barrel.velocity = {0, 0, 300};
    level.RunSteps(6);
    ASSERT_GT(barrel.position.z, barrel.renderSnapshot.blendFromOrigin.z);
    EXPECT_NEAR(barrel.PlaceBlendFraction(0.5f), 0.5f, 0.01f);
}

// He stands for a while longer each time, so that his first step comes at any time after the last look at him.
TEST(GameStep, APersonsStepIsShownInATenthOfASecond) {
    KindLevel level({{.kind = Kinds::Thug, .origin = {0, 0, 30}}});
    Entity& thug = *level.Find(Kinds::Thug);
    // Without a think of his own he stays put, which leaves the 16 units below as his one move
    // between the two snapshots.
    thug.think = nullptr;
    for (int pause = 10; pause < 20; ++pause) {
        level.RunSteps(pause);
        BeginSnapshot(thug);
        thug.position.x += 16;
        FinishSnapshot(thug);
        EXPECT_EQ(thug.renderSnapshot.placeBlendSeconds, EntityRenderSnapshot::BlendSeconds) << pause;
    }
}

TEST(GameStep, PeopleComeIntoAnotherLightWhereTheyStand) {
    KindLevel level({{.kind = Kinds::Thug, .origin = {0, 0, 30}}, {.kind = Kinds::Shelter, .origin = {60, 0, 100}}});
    const Entity& thug = *level.Find(Kinds::Thug);
    level.RunSeconds(1);
    ASSERT_EQ(thug.lighting.lamps.count, 0);
    Lights().AddLamp(level.Find(Kinds::Shelter)->position, 300, 0, {1, 1, 1});
    level.RunSeconds(1);
    EXPECT_EQ(thug.lighting.lamps.count, 1);
}

// Nobody expects a shot long after he has let go.
TEST(GameStep, ClicksThatComeALittleTooEarlyFireAsSoonAsTheyCan) {
    KindLevel level({});
    PlayerEntity& player = level.Player();
    player.ResetForNewGame();
    player.position = {0, 0, 24};
    PlayerRecord& record = player.Record();
    int32_t& rounds = record.carried.magazine[1];
    // The second command lets the button go, so a shot that comes later can't come from holding
    // it.
    const auto click = [&] {
        player.RunCommand({.duration = StepSeconds, .buttons = UserButton::Attack});
        player.RunCommand({.duration = StepSeconds});
    };
    const auto raisePistol = [&] {
        rounds = 10;
        record.nextWeaponThink = 0;
        record.carried.requestedWeapon = ItemTable::Find(ItemIndex::Pistol);
        HoldRequestedWeapon(player);
    };
    // Returns 0 if the weapon is ready already, and doesn't return at all if it never gets there.
    const auto secondsUntilReady = [&] {
        float seconds = 0;
        for (; record.weaponState != WeaponState::Ready; seconds += StepSeconds)
            level.RunSeconds(StepSeconds);
        return seconds;
    };
    raisePistol();
    const float comesUpFor = secondsUntilReady();
    record.nextWeaponThink = 0;
    click();
    // The kick has to be under way before the loop looks at the state, or it would find the weapon
    // still ready and measure nothing.
    level.RunSeconds(0.1f);
    const float kicksFor = 0.1f + secondsUntilReady();
    // A click 0.3 s early is forgotten, one 0.05 s early is kept and fires. After the kick the
    // first click has fired too, which makes 1 or 2 rounds gone.
    for (const auto& [early, shots] : {std::pair{0.3f, 0}, {0.05f, 1}}) {
        raisePistol();
        level.RunSeconds(comesUpFor - early);
        click();
        level.RunSeconds(2);
        EXPECT_EQ(10 - rounds, shots) << early << " s before it is up";
        rounds = 10;
        record.nextWeaponThink = 0;
        click();
        level.RunSeconds(kicksFor - early);
        click();
        level.RunSeconds(2);
        EXPECT_EQ(10 - rounds, 1 + shots) << early << " s before it is still";
    }
}
