#include "entities/GameState.h"
#include "entities/Kinds.h"
#include "support/KindLevel.h"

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
