#include "combat/items/ItemTable.h"
#include "entities/GameState.h"
#include "entities/KindTable.h"
#include "entities/PlayerClient.h"
#include "hud/UiPanel.h"
#include "player/PlayerEntity.h"
#include "support/KindLevel.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"

#include <gtest/gtest.h>

#include <set>
#include <string>
#include <utility>

namespace {

constexpr int Endless = 20; // more often than anything with a limit can be taken

// What a new player can do with an item. He never parts with the pipe, and the quiet pistol only comes up from the
// wheel.
struct ItemCase {
    int item;
    int takes;          // how many he can take, one after the other
    int counted;        // the item whose count grows
    int count;          // what it is then
    int drawn = 0;      // the weapon that he asks for by using it
    bool falls = false; // it lies before him when he drops it
};
constexpr ItemCase ItemCases[] = {
    {1, 3, 1, 90},
    {2, 10, 2, 200},
    {3, 10, 2, 200},
    {4, 4, 4, 200},
    {5, 4, 5, 12},
    {6, 5, 6, 25},
    {7, 10, 7, 100},
    {8, 2, 8, 100},
    {9, 1, 9, 100},
    {10, 2, 10, 100},
    {11, 1, 11, 100},
    {12, 2, 12, 100},
    {13, 1, 13, 100},
    {14, 1, 14, 0},
    {15, 1, 15, 1},
    {16, Endless, 16, 0},
    {17, Endless, 17, 0},
    {18, Endless, 18, 0},
    {19, 1, 19, 1},
    {20, 1, 20, 1},
    {21, 2, 21, 0},
    {22, 3, 22, 0},
    {23, 1, 23, 1},
    {24, 1, 24, 1},
    {25, Endless, 25, 0},
    {26, 1, 26, 1},
    {27, 1, 27, 1},
    {28, 1, 28, 1},
    {29, 1, 29, 1},
    {30, Endless, 30, Endless},
    {31, 1, 31, 1},
    {32, 1, 32, 1},
    {33, 1, 33, 1},
    {34, 1, 34, 1},
    {35, 1, 35, 1},
    {36, 1, 36, 1},
    {37, 1, 37, 1},
    {38, 1, 38, 1},
    {39, 1, 39, 1},
    {40, 1, 40, 1},
    {41, Endless, 41, 1, 41},
    {42, Endless, 42, 1, 42, true},
    {43, Endless, 43, 1, 43, true},
    {44, 1, 44, 20, 43, true},
    {45, Endless, 45, 1, 45, true},
    {46, Endless, 46, 1, 46, true},
    {47, Endless, 47, 1, 47, true},
    {48, Endless, 48, 1, 48, true},
    {49, Endless, 49, 1, 49, true},
    {50, Endless, 50, 1, 50, true},
    {51, 1, 51, 30},
    {52, 1, 52, 1},
    {53, 1, 53, 1},
    {54, 1, 54, 1},
};

const ItemDef& Item(int index) {
    return *ItemTable::GetByIndex(index);
}

class Items : public testing::Test {
protected:
    Items() { player.ResetForNewGame(); }

    bool Take(int index, int count = 0) { return Item(index).Pickup(player, false, count); }
    void WalkOver(const Entity& pickup) {
        player.position = pickup.position;
        Collision().LinkEntity(player);
        World().TouchTriggers(player);
    }
    Entity* FindPickup(const ItemDef& item) { return level.Find(FindKindByName(item.className)->kind); }
    // False when it still lies there afterwards.
    bool TakeFromFloor(const ItemDef& item) {
        Entity& pickup = *level.Spawn({.kind = FindKindByName(item.className)->kind, .origin = {100, 0, 40}});
        level.RunSteps(3);
        WalkOver(pickup);
        const bool isTaken = !pickup.isActive;
        if (!isTaken) World().Free(pickup);
        return isTaken;
    }

    KindLevel level{{}};
    PlayerEntity& player = level.Player();
    PlayerPersistent& carried = player.Client().persistent;
};

} // namespace

TEST_F(Items, AreTakenUpToTheirLimitUsedAndDropped) {
    ASSERT_EQ(std::size(ItemCases), static_cast<size_t>(ItemTable::Count()));
    for (const ItemCase& c : ItemCases) {
        SCOPED_TRACE("item " + std::to_string(c.item));
        const ItemDef& item = Item(c.item);
        player.Client().RemoveArmour();
        player.ResetForNewGame();
        int takes = 0;
        while (takes < Endless && TakeFromFloor(item))
            ++takes;
        EXPECT_EQ(takes, c.takes);
        EXPECT_EQ(carried.inventory[c.counted], c.count);

        carried.newWeapon = nullptr;
        item.Use(player);
        EXPECT_EQ(carried.newWeapon ? carried.newWeapon->index : 0, c.drawn);

        carried.newWeapon = nullptr;
        const int held = carried.inventory[c.item];
        item.Drop(player);
        Entity* dropped = FindPickup(item);
        EXPECT_EQ(dropped != nullptr, c.falls);
        EXPECT_EQ(carried.inventory[c.item], c.falls ? 0 : held);
        if (!dropped) continue;
        level.RunSteps(90);
        WalkOver(*dropped);
        EXPECT_EQ(carried.inventory[c.item], held) << "it can be taken back";
    }
}

TEST_F(Items, InUseAreNotDropped) {
    Take(45);
    for (const ItemDef** place : {&carried.weapon, &carried.newWeapon}) {
        carried.weapon = carried.newWeapon = nullptr;
        *place = &Item(45);
        Item(45).Drop(player);
        EXPECT_EQ(carried.inventory[45], 1);
    }
}

TEST_F(Items, HealAndPay) {
    struct Case {
        int item;
        float before, after;
    };
    for (auto [item, before, after] :
         {Case{14, 10, 100}, {14, 150, 100}, {21, 10, 35}, {21, 150, 150}, {22, 90, 100}}) {
        player.health = before;
        Take(item);
        EXPECT_EQ(player.health, after) << "item " << item;
    }
    Take(16);
    Take(17, 35);
    EXPECT_EQ(carried.money, 135);
    carried.money = INT32_MAX - 1;
    Take(16);
    EXPECT_EQ(carried.money, INT32_MAX);
}

TEST_F(Items, MendTheHeavyPieceFirst) {
    PlayerClient& client = player.Client();
    client.SetArmour(9, 40);
    EXPECT_TRUE(Take(8));
    EXPECT_EQ(client.GetArmour(9), 65);
    EXPECT_EQ(client.GetArmour(8), 0);
    client.SetArmour(9, 99.2f); // counts as 100
    EXPECT_FALSE(Take(8));
    EXPECT_FALSE(Take(9));
}

TEST_F(Items, GiveLessAmmunitionOnTheHardestSkill) {
    Game().SetSkill(5);
    constexpr int given[] = {15, 5, 5, 25, 1, 2, 3};
    for (int index = 1; index <= 7; ++index) {
        int counted = index == 3 ? 2 : index;
        carried.inventory[counted] = 0;
        Take(index);
        EXPECT_EQ(carried.inventory[counted], given[index - 1]) << "item " << index;
    }
}

TEST_F(Items, WeaponsComeLoadedUnlessSomebodyDroppedThem) {
    carried.inventory[1] = 50;
    Take(47);
    EXPECT_EQ(carried.magazine[4], 30);
    EXPECT_EQ(carried.inventory[1], 50); // 50 and 30 more, less the magazine
    EXPECT_EQ(carried.newWeapon, nullptr) << "his hands stay empty";
    EXPECT_EQ(carried.holsteredWeapon, &Item(47)) << "but it comes up with the first click";

    carried.weapon = std::exchange(carried.holsteredWeapon, nullptr);
    EXPECT_TRUE(Item(49).Pickup(player, true, 0));
    EXPECT_EQ(carried.magazine[6] + carried.inventory[6], 0);
    EXPECT_EQ(carried.newWeapon, &Item(49));
    carried.newWeapon = nullptr;
    Take(49); // a second one only brings ammunition
    EXPECT_EQ(carried.inventory[6], 5);
    EXPECT_EQ(carried.newWeapon, nullptr);
}

TEST_F(Items, PairsOfWeaponsChangePlacesWhenUsed) {
    struct Case {
        int used, inHand;
        bool fromWheel;
        int asked; // 0: none
    };
    carried.inventory[42] = 1;
    carried.inventory[44] = 20;
    carried.inventory[2] = 10;
    for (const Case& c : {Case{41, 41, false, 42},
                          {41, 42, false, 41},
                          {41, 43, false, 42},
                          {41, 42, true, 41},
                          {41, 43, true, 41},
                          {42, 42, false, 41},
                          {42, 42, true, 42},
                          {43, 43, false, 44},
                          {43, 43, true, 43},
                          {43, 45, false, 43},
                          {44, 43, false, 43},
                          {44, 43, true, 44}}) {
        carried.weapon = &Item(c.inHand);
        carried.newWeapon = nullptr;
        Game().choosingFromWheel = c.fromWheel;
        Item(c.used).Use(player);
        EXPECT_EQ(carried.newWeapon ? carried.newWeapon->index : 0, c.asked)
            << c.used << " with " << c.inHand << " in hand";
    }
    Game().choosingFromWheel = false;
}

TEST(ItemTable, FindsEachItemByItsOwnNames) {
    std::set<std::string_view> names;
    for (const ItemDef& item : ItemTable::items) {
        EXPECT_EQ(ItemTable::GetByIndex(item.index), &item);
        EXPECT_EQ(ItemTable::FindByClassName(item.className), &item);
        EXPECT_EQ(ItemTable::FindByPickupName(item.pickupName), &item);
        names.insert({item.displayNameKey, item.className});
    }
    EXPECT_EQ(names.size(), 2u * 54);
    EXPECT_EQ(ItemTable::FindByPickupName("Machine PISTOL")->index, 46);
    EXPECT_EQ(ItemTable::GetByIndex(200, true)->index, 15);
    for (auto [index, byKind] : {std::pair{0, false}, {55, false}, {185, true}, {240, true}}) {
        EXPECT_EQ(ItemTable::GetByIndex(index, byKind), nullptr);
    }
}
