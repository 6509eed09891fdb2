#include "combat/items/ItemTable.h"
#include "combat/weapons/WeaponSystem.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/ItemIndex.h"
#include "entities/Kinds.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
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

TEST(GameStep, PeopleComeIntoAnotherLightWhereTheyStand) {
    KindLevel level({{.kind = Kinds::Thug, .origin = {0, 0, 30}}, {.kind = Kinds::Shelter, .origin = {60, 0, 100}}});
    const Entity& thug = *level.Find(Kinds::Thug);
    level.RunSeconds(1);
    ASSERT_EQ(thug.nearLights.count, 0);
    Entity& lamp = *level.Find(Kinds::Shelter);
    lamp.lightRadius = 300;
    Lights().AddLamp(lamp);
    level.RunSeconds(1);
    EXPECT_EQ(thug.nearLights.count, 1);
}

TEST(GameStep, ClicksThatComeTooEarlyFireAsSoonAsTheyCan) {
    KindLevel level({});
    PlayerEntity& player = level.Player();
    player.ResetForNewGame();
    player.position = {0, 0, 24};
    PlayerBelongings& carried = player.Record().carried;
    carried.inventory[ItemIndex::Pistol] = 1;
    carried.inventory[ItemIndex::Bullets] = 30;
    carried.magazine[1] = 10;
    carried.newWeapon = ItemTable::Find(ItemIndex::Pistol);
    Weapons().ChangeWeapon(player);
    const auto click = [&] { player.Record().latchedButtons |= UserButton::Attack; };
    level.RunSeconds(0.2f);
    click();
    level.RunSeconds(2);
    EXPECT_EQ(carried.magazine[1], 9) << "while it came up";
    click();
    level.RunSeconds(0.2f);
    click();
    level.RunSeconds(2);
    EXPECT_EQ(carried.magazine[1], 7) << "while it kicked";

    carried.inventory[ItemIndex::Rifle] = 1;
    carried.inventory[ItemIndex::Cartridges] = 30;
    carried.newWeapon = ItemTable::Find(ItemIndex::Rifle);
    Weapons().ChangeWeapon(player);
    int32_t& rounds = carried.magazine[static_cast<size_t>(carried.weapon->magazineSlot)];
    level.RunSeconds(3);
    const int32_t loaded = rounds;
    click();
    level.RunSeconds(0.7f);
    click();
    level.RunSeconds(2);
    EXPECT_EQ(rounds, loaded - 6) << "long before the rifle was ready";
}
