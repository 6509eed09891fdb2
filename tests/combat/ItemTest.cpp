/*
 * Takes, uses and drops the items of ItemTable and checks counts, money, health, armour and the
 * requested weapon. The first test runs each row of the case table through the whole course:
 * picked up from the floor until refused, asked for if it is a weapon, dropped, and taken back if
 * it fell. Most later tests hand items over directly and look at single rules. The weapon places
 * in carried are cleared before an action where only its own effect is to show.
 */
#include "combat/items/ItemTable.h"
#include "combat/weapons/WeaponInHand.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/ItemIndex.h"
#include "entities/Kinds.h"
#include "entities/KindTable.h"
#include "entities/PlayerRecord.h"
#include "input/PlayerAction.h"
#include "player/PlayerCommands.h"
#include "player/PlayerEntity.h"
#include "support/KindLevel.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"

#include <gtest/gtest.h>

#include <string>
#include <utility>

using namespace ItemIndex;

namespace {

constexpr int Endless = 20; // more often than anything with a limit can be taken

// What a new player can do with an item. He never parts with the pipe.
struct ItemCase {
    int item;
    int takes;          // how many he can take, one after the other
    int counted;        // the item whose count grows
    int count;          // what it is then
    int drawn = 0;      // the weapon that he asks for by using it
    bool falls = false; // it lies before him when he drops it
};
// Magazines are counted as bullets. A count of 0 after successful takes means that the item was
// spent on the spot, as gold and bandages are. Coil has no limit, so its count is the number of
// attempts, 20.
constexpr ItemCase ItemCases[] = {
    {Cartridges, 3, Cartridges, 90},
    {Bullets, 10, Bullets, 200},
    {Magazines, 10, Bullets, 200},
    {Fuel, 4, Fuel, 200},
    {Grenades, 4, Grenades, 12},
    {Rockets, 5, Rockets, 25},
    {Shells, 10, Shells, 100},
    {LeatherCap, 2, LeatherCap, 100},
    {SteelHelmet, 1, SteelHelmet, 100},
    {PaddedVest, 2, PaddedVest, 100},
    {SteelVest, 1, SteelVest, 100},
    {PaddedGreaves, 2, PaddedGreaves, 100},
    {SteelGreaves, 1, SteelGreaves, 100},
    {FieldSurgery, 1, FieldSurgery, 0},
    {Signet, 1, Signet, 1},
    {GoldBar, Endless, GoldBar, 0},
    {CashRoll, Endless, CashRoll, 0},
    {LooseChange, Endless, LooseChange, 0},
    {Ledger, 1, Ledger, 1},
    {Lamp, 1, Lamp, 1},
    {FirstAid, 2, FirstAid, 0},
    {Bandage, 3, Bandage, 0},
    {Telegram, 1, Telegram, 1},
    {Fuse, 1, Fuse, 1},
    {AmmunitionBelt, Endless, AmmunitionBelt, 0},
    {Passport, 1, Passport, 1},
    {ValveHandle, 1, ValveHandle, 1},
    {Crank, 1, Crank, 1},
    {Blueprint, 1, Blueprint, 1},
    {Coil, Endless, Coil, Endless},
    {RedKey, 1, RedKey, 1},
    {BlueKey, 1, BlueKey, 1},
    {CellarKey, 1, CellarKey, 1},
    {VaultKey, 1, VaultKey, 1},
    {TowerKey, 1, TowerKey, 1},
    {GateKey, 1, GateKey, 1},
    {ArchiveKey, 1, ArchiveKey, 1},
    {BrassKey, 1, BrassKey, 1},
    {ChapelKey, 1, ChapelKey, 1},
    {HarbourKey, 1, HarbourKey, 1},
    {Pipe, Endless, Pipe, 1, Pipe},
    {Knife, Endless, Knife, 1, Knife, true},
    {Pistol, Endless, Pistol, 1, Pistol, true},
    {QuietPistol, 1, QuietPistol, 20, QuietPistol, true},
    {Shotgun, Endless, Shotgun, 1, Shotgun, true},
    {MachinePistol, Endless, MachinePistol, 1, MachinePistol, true},
    {Rifle, Endless, Rifle, 1, Rifle, true},
    {GrenadeLauncher, Endless, GrenadeLauncher, 1, GrenadeLauncher, true},
    {RocketLauncher, Endless, RocketLauncher, 1, RocketLauncher, true},
    {Flamethrower, Endless, Flamethrower, 1, Flamethrower, true},
    {RifleDrum, 1, RifleDrum, 30},
    {LongBarrel, 1, LongBarrel, 1},
    {QuickLoader, 1, QuickLoader, 1},
    {HairTrigger, 1, HairTrigger, 1},
};

// The index must be one from the table, for Find gives null for others and that isn't checked
// here.
const ItemDef& Item(int index) {
    return *ItemTable::Find(index);
}

class Items : public testing::Test {
protected:
    Items() { player.ResetForNewGame(); }

    // Gives the item without a pickup. With a count of 0 it brings its own amount, a gold bar 100
    // for example.
    bool Take(int index, int count = 0) { return Item(index).GiveTo(player, count); }
    void WalkOver(const Entity& pickup) {
        // The player has to be linked at the pickup's place before the triggers there are touched.
        player.position = pickup.position;
        Collision().LinkEntity(player);
        World().TouchTriggers(player);
    }
    Entity* FindPickup(const ItemDef& item) { return level.Find(FindKindByName(item.name)->kind); }
    // False when it still lies there afterwards.
    bool TakeFromFloor(const ItemDef& item) {
        Entity& pickup = *level.Spawn({.kind = FindKindByName(item.name)->kind, .origin = {100, 0, 40}});
        level.RunSteps(3);
        WalkOver(pickup);
        const bool isTaken = !pickup.isActive;
        // A refused pickup would otherwise be found later by FindPickup and be mistaken for the
        // dropped one.
        if (!isTaken) World().Free(pickup);
        return isTaken;
    }

    KindLevel level{{}};
    PlayerEntity& player = level.Player();
    PlayerBelongings& carried = player.Record().carried;
};

} // namespace

TEST_F(Items, AreTakenUpToTheirLimitUsedAndDropped) {
    ASSERT_EQ(std::size(ItemCases), ItemTable::items.size()) << "each item has its case above";
    for (const ItemCase& c : ItemCases) {
        SCOPED_TRACE("item " + std::to_string(c.item));
        const ItemDef& item = Item(c.item);
        player.Record().RemoveArmour();
        player.ResetForNewGame();
        int takes = 0;
        // Stops at 20 for what is never refused, which a row then expects as Endless.
        while (takes < Endless && TakeFromFloor(item))
            ++takes;
        EXPECT_EQ(takes, c.takes);
        EXPECT_EQ(carried.inventory[c.counted], c.count);

        // Picking up a weapon may already have requested it, and only what the next line asks for
        // is to count.
        carried.requestedWeapon = nullptr;
        if (item.IsWeapon()) RequestWeapon(player, item);
        EXPECT_EQ(carried.requestedWeapon ? carried.requestedWeapon->index : 0, c.drawn);

        // Cleared again, because a requested weapon isn't dropped.
        carried.requestedWeapon = nullptr;
        const int held = carried.inventory[c.item];
        item.Drop(player);
        Entity* dropped = FindPickup(item);
        EXPECT_EQ(dropped != nullptr, c.falls);
        EXPECT_EQ(carried.inventory[c.item], c.falls ? 0 : held);
        if (!dropped) continue;
        // What was just dropped can't be taken back at once. After the wait the whole count must
        // return, 20 for the quiet pistol.
        level.RunSteps(90);
        WalkOver(*dropped);
        EXPECT_EQ(carried.inventory[c.item], held) << "it can be taken back";
    }
}

TEST_F(Items, InUseAreNotDropped) {
    Take(Shotgun);
    // Each place holds the shotgun alone in its turn, so that either one must be enough to prevent
    // the drop.
    for (const ItemDef** place : {&carried.weapon, &carried.requestedWeapon}) {
        carried.weapon = carried.requestedWeapon = nullptr;
        *place = &Item(Shotgun);
        Item(Shotgun).Drop(player);
        EXPECT_EQ(carried.inventory[Shotgun], 1);
    }
}

TEST_F(Items, HealAndPay) {
    struct Case {
        int item;
        float before, after;
    };
    // Field surgery sets 100 from below and from above. First aid adds 25 but takes nothing from
    // 150, and a bandage fills 90 up to 100.
    for (auto [item, before, after] : {Case{FieldSurgery, 10, 100},
                                       {FieldSurgery, 150, 100},
                                       {FirstAid, 10, 35},
                                       {FirstAid, 150, 150},
                                       {Bandage, 90, 100}}) {
        player.health = before;
        Take(item);
        EXPECT_EQ(player.health, after) << "item " << item;
    }
    Take(GoldBar);
    Take(CashRoll, 35);
    EXPECT_EQ(carried.money, 135);
    // One below the largest number: the 100 of a gold bar must stop there instead of overflowing.
    carried.money = INT32_MAX - 1;
    Take(GoldBar);
    EXPECT_EQ(carried.money, INT32_MAX);
}

TEST_F(Items, MendTheHeavyPieceFirst) {
    PlayerRecord& record = player.Record();
    record.SetArmour(SteelHelmet, 40);
    // The cap's 25 go to the helmet, 40 + 25 = 65, and no cap is put on while there is a helmet to
    // mend.
    EXPECT_TRUE(Take(LeatherCap));
    EXPECT_EQ(record.GetArmour(SteelHelmet), 65);
    EXPECT_EQ(record.GetArmour(LeatherCap), 0);
    record.SetArmour(SteelHelmet, 99.2f); // counts as 100
    EXPECT_FALSE(Take(LeatherCap));
    EXPECT_FALSE(Take(SteelHelmet));
}

TEST_F(Items, GiveLessAmmunitionOnTheHardestSkill) {
    Game().SetSkill(5);
    constexpr int given[] = {15, 5, 5, 25, 1, 2, 3};
    for (int index = Cartridges; index <= Shells; ++index) {
        // Magazines add to the bullets, which are a case of their own; setting the count to 0
        // shows what this item alone gives.
        int counted = index == Magazines ? Bullets : index;
        carried.inventory[counted] = 0;
        Take(index);
        EXPECT_EQ(carried.inventory[counted], given[index - 1]) << "item " << index;
    }
}

TEST_F(Items, WeaponsComeLoadedUnlessSomebodyDroppedThem) {
    carried.inventory[Cartridges] = 50;
    Take(Rifle);
    EXPECT_EQ(carried.magazine[Item(Rifle).magazineSlot], 30);
    EXPECT_EQ(carried.inventory[Cartridges], 50); // 50 and 30 more, less the magazine
    EXPECT_EQ(carried.requestedWeapon, nullptr) << "his hands stay empty";
    EXPECT_EQ(carried.holsteredWeapon, &Item(Rifle)) << "but it comes up with the first click";

    // With the rifle in hand and the holster empty, a new weapon is requested at once, unlike
    // above.
    carried.weapon = std::exchange(carried.holsteredWeapon, nullptr);
    EXPECT_TRUE(Item(RocketLauncher).GiveUnloadedTo(player));
    EXPECT_EQ(carried.magazine[Item(RocketLauncher).magazineSlot] + carried.inventory[Rockets], 0);
    EXPECT_EQ(carried.requestedWeapon, &Item(RocketLauncher));
    carried.requestedWeapon = nullptr;
    Take(RocketLauncher); // a second one only brings ammunition
    EXPECT_EQ(carried.inventory[Rockets], 5);
    EXPECT_EQ(carried.requestedWeapon, nullptr);
}

TEST_F(Items, PairsOfWeaponsTakeTurnsByTheirKey) {
    struct Case {
        PlayerAction key;
        int inHand;
        int asked; // 0: none
    };
    Take(Knife);
    Take(Pistol);
    Take(QuietPistol);
    // The key asks for the other weapon of its pair when one is in hand. From elsewhere it asks
    // for the knife or the pistol first, and for nothing when he owns none of that key, as with
    // Weapon3.
    for (const auto& [key, inHand, asked] : {Case{PlayerAction::Weapon1, Pipe, Knife},
                                             {PlayerAction::Weapon1, Knife, Pipe},
                                             {PlayerAction::Weapon1, Pistol, Knife},
                                             {PlayerAction::Weapon2, Pistol, QuietPistol},
                                             {PlayerAction::Weapon2, QuietPistol, Pistol},
                                             {PlayerAction::Weapon2, Knife, Pistol},
                                             {PlayerAction::Weapon3, Knife, 0}}) {
        carried.weapon = &Item(inHand);
        carried.requestedWeapon = carried.holsteredWeapon = nullptr;
        Commands().PressWeaponKey(player, key);
        EXPECT_EQ(carried.requestedWeapon ? carried.requestedWeapon->index : 0, asked) << "with " << Item(inHand).name;
    }
}

TEST(ItemTable, FindsAnItemByItsNamesAndItsPickup) {
    for (const ItemDef& item : ItemTable::items) {
        EXPECT_EQ(ItemTable::Find(item.name), &item);
        EXPECT_EQ(ItemTable::FindByKind(FindKindByName(item.name)->kind), &item);
    }
    // Items are numbered from 1, so 0 and one past the size lie just outside.
    for (int index : {0, static_cast<int>(ItemTable::items.size()) + 1})
        EXPECT_EQ(ItemTable::Find(index), nullptr);
    EXPECT_EQ(ItemTable::FindByKind(Kinds::WorldEntity), nullptr);
}
