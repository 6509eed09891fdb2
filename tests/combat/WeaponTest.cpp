#include "combat/items/ItemTable.h"
#include "combat/weapons/WeaponSystem.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/Kinds.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "player/CommandWords.h"
#include "player/PlayerCommands.h"
#include "player/PlayerEntity.h"
#include "support/BoxLevel.h"
#include "support/KindLevel.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntitySearch.h"

#include <gtest/gtest.h>

#include <random>

namespace {

struct Gun {
    int32_t weapon, ammo, slot;
    int32_t cost = 1; // rounds a shot takes
};

constexpr Gun Guns[] = {{43, 2, 1}, {45, 7, 2}, {46, 2, 3}, {47, 1, 4}, {48, 5, 5}, {49, 6, 6}, {50, 4, 7, 2}};

class Weapons : public testing::TestWithParam<Gun> {
protected:
    Weapons() {
        player.ResetForNewGame();
        player.position = {0, 0, 24};
        player.health = 100;
        Collision().LinkEntity(player);
        record.lookAngles = {-60, 0, 0}; // nobody is hurt by what flies
    }

    void Take(int32_t item, int32_t count) { carried.inventory[static_cast<size_t>(item)] = count; }
    void Draw(int32_t weapon) {
        Take(weapon, 1);
        carried.newWeapon = ItemTable::Find(weapon);
        ::Weapons().ChangeWeapon(player);
    }
    void Think() {
        Level().levelTime = static_cast<float>(Level().stepCount += 6) * StepSeconds;
        record.nextWeaponThink = 0;
        player.health = 100;
        ::Weapons().ThinkWeapon(player);
    }
    void Hold(bool attack) { record.buttons = attack ? UserButton::Attack : 0; }
    int32_t Rounds(const Gun& gun) const {
        return carried.magazine[static_cast<size_t>(gun.slot)] + carried.inventory[static_cast<size_t>(gun.ammo)];
    }
    static int32_t Index(const ItemDef* item) { return item ? item->index : 0; }

    BoxLevel level;
    PlayerEntity& player = level.Player();
    PlayerRecord& record = player.Record();
    PlayerBelongings& carried = record.carried;
};

INSTANTIATE_TEST_SUITE_P(All, Weapons, testing::ValuesIn(Guns),
                         [](const auto& gun) { return "Weapon" + std::to_string(gun.param.weapon); });

} // namespace

// Whatever is pressed at the worst moment, a round goes only by being fired.
TEST_P(Weapons, RoundsFiredAreRoundsGone) {
    const Gun& gun = GetParam();
    Take(gun.ammo, 41);
    Draw(gun.weapon);
    std::mt19937 random(7);
    int32_t left = 41;
    constexpr int troubled = 2000; // then the button is just held
    for (int i = 0; i < 2 * troubled; ++i) {
        bool isCalm = i > troubled;
        Hold(isCalm || random() % 4 != 0);
        if (!isCalm && random() % 9 == 0) record.reloadRequested = true;
        if (!isCalm && random() % 40 == 0) carried.newWeapon = ItemTable::Find(ItemIndex::Pipe);
        if (Index(carried.weapon) != gun.weapon && left >= gun.cost) carried.newWeapon = ItemTable::Find(gun.weapon);
        float lastNoise = player.noiseUntil;
        Think();
        bool hasFired = Index(carried.weapon) == gun.weapon && player.noiseUntil != lastNoise;
        int32_t now = Rounds(gun);
        ASSERT_EQ(left - now, hasFired ? gun.cost : 0) << "think " << i << ", frame " << record.viewState.heldFrame;
        left = now;
    }
    EXPECT_LT(left, gun.cost) << "it was fired dry";
}

// The button may be down and up again before the weapon thinks.
TEST_P(Weapons, EveryTapFires) {
    const Gun& gun = GetParam();
    Take(gun.ammo, 12);
    Draw(gun.weapon);
    for (int i = 0; i < 100; ++i) // until it is loaded and idle
        Think();
    const int32_t before = Rounds(gun);
    record.latchedButtons = UserButton::Attack;
    Think();
    EXPECT_EQ(before - Rounds(gun), gun.cost);
}

// Few wait for the end of a shot's frames before they press the key.
TEST_P(Weapons, ReloadsWhenAskedDuringAShot) {
    const Gun& gun = GetParam();
    const int32_t size = ItemTable::Find(gun.weapon)->magazineSize;
    if (size == 0) return; // the flamethrower burns straight from the tank
    Take(gun.ammo, 2 * size);
    Draw(gun.weapon);
    const int32_t& loaded = carried.magazine[static_cast<size_t>(gun.slot)];
    for (int i = 0; i < 200; ++i)
        Think();
    ASSERT_EQ(loaded, size);
    record.latchedButtons = UserButton::Attack;
    while (loaded == size)
        Think();
    ASSERT_EQ(record.weaponState, static_cast<int32_t>(WeaponState::Firing));
    UserCommand command;
    Commands().Execute(player, command, CommandWord::Reload);
    for (int i = 0; i < 200; ++i)
        Think();
    EXPECT_EQ(loaded, size);
}

TEST_P(Weapons, EmptyOnesGiveWayToTheNextBest) {
    const Gun& gun = GetParam();
    Take(42, 1);
    Draw(gun.weapon);
    Hold(true);
    for (int i = 0; i < 100 && Index(carried.weapon) != 42; ++i)
        Think();
    EXPECT_EQ(Index(carried.weapon), 42);
}

namespace {

class StrikeWeapons : public Weapons {
protected:
    // The frames from the think that accepts the attack to the idle ones.
    std::string FramesOfAttack(int thinksHeld) {
        Draw(41);
        Hold(false);
        while (record.weaponState != static_cast<int32_t>(WeaponState::Ready))
            Think();
        std::string frames;
        do {
            Hold(thinksHeld-- > 0);
            Think();
            frames += std::to_string(record.viewState.heldFrame) + " ";
        } while (record.weaponState == static_cast<int32_t>(WeaponState::Firing));
        return frames;
    }
};

} // namespace

TEST_F(StrikeWeapons, StrikeOnceForATapAndTwiceWhenHeld) {
    EXPECT_EQ(FramesOfAttack(2), "7 8 14 ");
    EXPECT_EQ(FramesOfAttack(9), "7 8 9 10 11 12 13 14 ");
}

class Pistols : public Weapons {};

TEST_F(Pistols, TheQuietOneIsNotHeard) {
    for (int32_t pistol : {44, 43}) {
        Take(2, 10);
        Draw(pistol);
        record.lookAngles = {0, 0, 0}; // at a wall, where a shot is heard too
        for (int i = 0; i < 100; ++i)
            Think();
        const int32_t before = carried.magazine[1];
        record.latchedButtons = UserButton::Attack;
        Think();
        EXPECT_LT(carried.magazine[1], before);
        EXPECT_EQ(player.noiseUntil > Level().levelTime, pistol == 43);
        EXPECT_EQ(record.lastShotNoisy, pistol == 43);
    }
}

TEST_F(Pistols, ThrowOutOneCaseForEachShot) {
    for (int32_t pistol : {43, 44}) {
        Take(2, 10);
        Draw(pistol);
        for (int i = 0; i < 100; ++i)
            Think();
        record.latchedButtons = UserButton::Attack;
        Think();
        int cases = 0;
        for (Entity* piece : EntitiesOfKind(Kinds::PistolCase)) {
            World().Free(*piece);
            ++cases;
        }
        EXPECT_EQ(cases, 1) << pistol;
    }
}

TEST_F(Pistols, TheQuietOneIsPutAwayWhileItComesUp) {
    Take(2, 10);
    Draw(44);
    carried.holsteredWeapon = nullptr;
    for (int i = 0; i < 3; ++i)
        Think();
    UserCommand command;
    Commands().Execute(player, command, CommandWord::Holster);
    for (int i = 0; i < 8; ++i)
        Think();
    EXPECT_FALSE(carried.weapon);
}

TEST(Projectiles, FlyOnAfterALoad) {
    KindLevel level({});
    PlayerEntity& player = level.Player();
    ::Weapons().LaunchRocket(player, {0, 0, 60}, {1, 0, 0}, {.damage = 100, .speed = 200, .radius = 100});
    ::Weapons().LaunchGrenade(player, {0, 0, 60}, {0, 1, 0}, {.damage = 100, .speed = 100, .fuse = 1, .radius = 100});
    level.RunSeconds(0.2f);
    level.SaveAndLoad();
    const Entity* shell = level.Find(Kinds::RocketInFlight);
    ASSERT_TRUE(shell && level.Find(Kinds::Grenade));
    EXPECT_EQ(shell->ownerEntity, &player);
    const float before = shell->position.x;
    level.RunSeconds(0.5f);
    EXPECT_NEAR(shell->position.x - before, 100, 5);
    level.RunSeconds(0.5f);
    EXPECT_FALSE(level.Find(Kinds::Grenade)) << "its fuse has burnt down";
}
