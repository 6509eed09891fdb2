/*
 * Drives weapons through think after think in a small level and counts what becomes of rounds,
 * noise, cases and held frames. The fixture gives the player what a test needs, draws a weapon at
 * once and sets the buttons, and its Think moves the clock on and lets the weapon act. The
 * parameterized tests run once for each gun picked out of the item table; those for the pipe and
 * the pistols share the fixture but run once. The tests further down need no weapon: they launch
 * rockets, grenades and flames directly and run the level to see where these end up.
 */
#include "combat/items/ItemTable.h"
#include "combat/shots/ShotSystem.h"
#include "combat/weapons/WeaponDef.h"
#include "combat/weapons/WeaponInHand.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/ItemIndex.h"
#include "entities/Kinds.h"
#include "entities/LevelRecord.h"
#include "entities/MapKeys.h"
#include "entities/PlayerRecord.h"
#include "player/CommandWords.h"
#include "player/PlayerCommands.h"
#include "player/PlayerEntity.h"
#include "support/BoxLevel.h"
#include "support/KindLevel.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntitySearch.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <random>

namespace {

// The parameter is a gun's definition. StrikeWeapons and Pistols derive from this but use TEST_F,
// so they have no parameter and mustn't call GetParam.
class Weapons : public testing::TestWithParam<ItemDef> {
protected:
    // The members below are bound before this body runs. The reset goes first, so that it can't
    // undo the position and health set after it, and the player is linked once he stands in his
    // place.
    Weapons() {
        player.ResetForNewGame();
        player.position = {0, 0, 24};
        player.health = 100;
        Collision().LinkEntity(player);
        record.lookAngles = {-60, 0, 0}; // nobody is hurt by what flies
    }

    // Sets the count rather than adding to it: taking 10 bullets twice leaves 10 in the inventory.
    // What is already in a magazine stays there.
    void Take(int32_t item, int32_t count) { carried.inventory[static_cast<size_t>(item)] = count; }
    // The weapon has to be among the belongings before it is requested. HoldRequestedWeapon is
    // called directly, so a test needn't wait for an earlier weapon to be put down.
    void Draw(int32_t weapon) {
        Take(weapon, 1);
        carried.requestedWeapon = ItemTable::Find(weapon);
        HoldRequestedWeapon(player);
    }
    // One call is one chance for the weapon to act, six steps after the last. The clock is derived
    // from the step count, so the two can't drift apart.
    void Think() {
        Level().levelTime = static_cast<float>(Level().stepCount += 6) * StepSeconds;
        // Whatever delay the last think asked for is dropped, or some calls would pass without the
        // weapon doing anything.
        record.nextWeaponThink = 0;
        // Nothing that hurts the player on the way may add up to his death in tests of thousands
        // of thinks.
        player.health = 100;
        ThinkWeapon(player);
    }
    // Sets the button as it is now. A tap that is already over goes into latchedButtons instead,
    // which the tests set themselves.
    void Hold(bool attack) { record.buttons = attack ? UserButton::Attack : 0; }
    // Magazine and reserve together, so that a reload, which moves rounds from one to the other,
    // doesn't look like a shot.
    int32_t Rounds(const ItemDef& gun) const {
        return carried.magazine[static_cast<size_t>(gun.magazineSlot)] +
               carried.inventory[static_cast<size_t>(gun.ammunition)];
    }
    // With nothing in hand the weapon is null; 0 lets the tests compare without asking for that
    // first.
    static int32_t Index(const ItemDef* item) { return item ? item->index : 0; }

    // The order of these four matters: each reference is bound through the one declared before it,
    // and all of them point into the level.
    BoxLevel level;
    PlayerEntity& player = level.Player();
    PlayerRecord& record = player.Record();
    PlayerBelongings& carried = record.carried;
};

// All but the quiet pistol, which wears out.
std::vector<ItemDef> Guns() {
    std::vector<ItemDef> guns;
    std::ranges::copy_if(ItemTable::items, std::back_inserter(guns), [](const ItemDef& item) {
        return item.IsWeapon() && item.ammunition != 0 && !item.WearsOut();
    });
    return guns;
}

// The names become parts of test names, so gtest needs them to be unique and free of spaces and
// punctuation.
INSTANTIATE_TEST_SUITE_P(All, Weapons, testing::ValuesIn(Guns()),
                         [](const auto& gun) { return std::string(gun.param.name); });

} // namespace

// Whatever is pressed at the worst moment, a round goes only by being fired.
TEST_P(Weapons, RoundsFiredAreRoundsGone) {
    const ItemDef& gun = GetParam();
    Take(gun.ammunition, 41);
    Draw(gun.index);
    // A fixed seed gives the same presses in each run, so a failing think can be found again by
    // its number.
    std::mt19937 random(7);
    int32_t left = 41;
    bool isLoud = false;           // with a quiet weapon nobody hears when it fires
    constexpr int troubled = 2000; // then the button is just held
    for (int i = 0; i < 2 * troubled; ++i) {
        bool isCalm = i > troubled;
        // In the troubled part the button is down in about three thinks of four, and its gaps fall
        // anywhere within a shot or a reload.
        Hold(isCalm || random() % 4 != 0);
        if (!isCalm && random() % 9 == 0) record.reloadRequested = true;
        if (!isCalm && random() % 40 == 0) carried.requestedWeapon = ItemTable::Find(ItemIndex::Pipe);
        // Brings the gun back after a change to the pipe or away from an empty gun, but not once
        // too few rounds are left for a shot, when it could do nothing more.
        if (Index(carried.weapon) != gun.index && left >= gun.roundsOfShot)
            carried.requestedWeapon = ItemTable::Find(gun.index);
        float lastNoise = player.noise.until;
        Think();
        // A shot moves the end of the noise, so a changed value tells of one. It counts only with
        // this gun in hand, since the pipe may make noise too.
        bool isHeard = Index(carried.weapon) == gun.index && player.noise.until != lastNoise;
        isLoud |= isHeard;
        int32_t now = Rounds(gun);
        // Once the gun has been heard, noise decides whether it fired, and a round lost in silence
        // fails. Until then a changed count is taken for a shot, and the check below still wants
        // it to be a whole one.
        bool hasFired = isLoud ? isHeard : now != left;
        ASSERT_EQ(left - now, hasFired ? gun.roundsOfShot : 0)
            << "think " << i << ", frame " << record.viewState.heldFrame;
        left = now;
    }
    // With two rounds to a shot, 41 would run down to 1, which is less than 2 and can't be fired.
    EXPECT_LT(left, gun.roundsOfShot) << "it was fired dry";
}

// Neither rounds nor the upgrade may be used up while the attack is held for 100 thinks in water
// up to the waist. Rounds may still move into the magazine, which their sum doesn't show.
TEST_P(Weapons, WearNothingOutUnderWater) {
    const ItemDef& gun = GetParam();
    const int32_t upgrade = gun.inHand->upgradeItem;
    Take(gun.ammunition, 12);
    Take(upgrade, 5);
    Draw(gun.index);
    player.liquid.level = LiquidLevel::Waist;
    Hold(true);
    for (int i = 0; i < 100; ++i)
        Think();
    EXPECT_EQ(Rounds(gun), 12);
    EXPECT_EQ(carried.inventory[upgrade], 5);
}

// The button may be down and up again before the weapon thinks.
TEST_P(Weapons, EveryTapFires) {
    const ItemDef& gun = GetParam();
    Take(gun.ammunition, 12);
    Draw(gun.index);
    for (int i = 0; i < 100; ++i) // until it is loaded and idle
        Think();
    const int32_t before = Rounds(gun);
    // The press is only latched and the button itself isn't down, as after a quick tap. The single
    // think that follows has to take it up: a gun that fires one round goes from 12 to 11.
    record.latchedButtons = UserButton::Attack;
    Think();
    EXPECT_EQ(before - Rounds(gun), gun.roundsOfShot);
}

// Few wait for the end of a shot's frames before they press the key.
TEST_P(Weapons, ReloadsWhenAskedDuringAShot) {
    const ItemDef& gun = GetParam();
    const int32_t size = gun.magazineSize;
    if (size == 0) return; // the flamethrower burns straight from the tank
    // One filling for the first load and one for the reload. With a magazine of 8 and one round to
    // a shot, 16 become 8 and 8, then 7 and 8, and at the end 8 and 7.
    Take(gun.ammunition, 2 * size);
    Draw(gun.index);
    // A reference, so the loops below see what each think does to the magazine.
    const int32_t& loaded = carried.magazine[static_cast<size_t>(gun.magazineSlot)];
    for (int i = 0; i < 200; ++i)
        Think();
    ASSERT_EQ(loaded, size);
    record.latchedButtons = UserButton::Attack;
    while (loaded == size)
        Think();
    // Makes sure that the command comes in the middle of the shot; after it, a reload would prove
    // nothing here.
    ASSERT_EQ(record.weaponState, WeaponState::Firing);
    UserCommand command;
    Commands().Execute(player, command, CommandWord::Reload);
    for (int i = 0; i < 200; ++i)
        Think();
    EXPECT_EQ(loaded, size);
}

// The gun is drawn without being given rounds, and the knife is there to fall back on. The limit
// of 100 thinks turns a gun that never gives way into a failure instead of an endless loop.
TEST_P(Weapons, EmptyOnesGiveWayToTheNextBest) {
    const ItemDef& gun = GetParam();
    Take(ItemIndex::Knife, 1);
    Draw(gun.index);
    Hold(true);
    for (int i = 0; i < 100 && Index(carried.weapon) != ItemIndex::Knife; ++i)
        Think();
    EXPECT_EQ(Index(carried.weapon), ItemIndex::Knife);
}

namespace {

// Works with the pipe, whose attack shows itself in the held frames rather than in rounds.
class StrikeWeapons : public Weapons {
protected:
    // The frames from the think that accepts the attack to the idle ones.
    std::string FramesOfAttack(int thinksHeld) {
        Draw(ItemIndex::Pipe);
        // The button is let go while the pipe comes up, so that the attack begins with the first
        // think that is recorded.
        Hold(false);
        while (record.weaponState != WeaponState::Ready)
            Think();
        std::string frames;
        // The frame is noted after the think, so the one in which the attack ends is part of the
        // result. The button is down for the first thinksHeld thinks and up from then on.
        do {
            Hold(thinksHeld-- > 0);
            Think();
            frames += std::to_string(record.viewState.heldFrame) + " ";
        } while (record.weaponState == WeaponState::Firing);
        return frames;
    }
};

} // namespace

// Held for two thinks, the attack shows 7 and 8, and the third think, without the button, goes
// straight to 14. Nine outlast the eight thinks of the longer attack, so the button is down
// throughout and the frames run on from 8 to 14.
TEST_F(StrikeWeapons, StrikeOnceForATapAndTwiceWhenHeld) {
    EXPECT_EQ(FramesOfAttack(2), "7 8 14 ");
    EXPECT_EQ(FramesOfAttack(9), "7 8 9 10 11 12 13 14 ");
}

class Pistols : public Weapons {
protected:
    const int32_t& loaded = carried.magazine[ItemTable::Find(ItemIndex::Pistol)->magazineSlot]; // of both
};

TEST_F(Pistols, TheQuietOneIsNotHeard) {
    // The quiet one goes first, so that no noise left by the other can be taken for its own.
    for (int32_t pistol : {ItemIndex::QuietPistol, ItemIndex::Pistol}) {
        Take(ItemIndex::Bullets, 10);
        Draw(pistol);
        record.lookAngles = {0, 0, 0}; // at a wall, where a shot is heard too
        for (int i = 0; i < 100; ++i)
            Think();
        const int32_t before = loaded;
        record.latchedButtons = UserButton::Attack;
        Think();
        EXPECT_LT(loaded, before);
        // The noise must reach beyond the present moment for the loud pistol, and must not for the
        // quiet one.
        EXPECT_EQ(player.noise.until > Level().levelTime, pistol == ItemIndex::Pistol);
        EXPECT_EQ(record.lastShotNoisy, pistol == ItemIndex::Pistol);
    }
}

TEST_F(Pistols, ThrowOutOneCaseForEachShot) {
    for (int32_t pistol : {ItemIndex::Pistol, ItemIndex::QuietPistol}) {
        Take(ItemIndex::Bullets, 10);
        Draw(pistol);
        for (int i = 0; i < 100; ++i)
            Think();
        record.latchedButtons = UserButton::Attack;
        Think();
        int cases = 0;
        for (Entity* piece : EntitiesOfKind(Kinds::PistolCase)) {
            // Freed as they are counted, or the first pistol's case would be counted again for the
            // second.
            World().Free(*piece);
            ++cases;
        }
        EXPECT_EQ(cases, 1) << pistol;
    }
}

TEST_F(Pistols, TheQuietOneIsPutAwayWhileItComesUp) {
    Take(ItemIndex::Bullets, 10);
    Draw(ItemIndex::QuietPistol);
    carried.holsteredWeapon = nullptr;
    // Three thinks after it was drawn the pistol is still on its way up, and that is when the
    // command arrives.
    for (int i = 0; i < 3; ++i)
        Think();
    UserCommand command;
    Commands().Execute(player, command, CommandWord::Holster);
    for (int i = 0; i < 8; ++i)
        Think();
    EXPECT_FALSE(carried.weapon);
}

TEST_F(Pistols, AWornOutOneStaysGoneAfterALoadOrAJourney) {
    Draw(ItemIndex::QuietPistol);
    // The pistol is still in hand while its count is already 0. The thinks have to notice this and
    // take it away.
    carried.inventory[ItemIndex::QuietPistol] = 0;
    for (int i = 0; i < 20; ++i)
        Think();
    EXPECT_NE(carried.weapon, ItemTable::Find(ItemIndex::QuietPistol));
}

TEST(Projectiles, FlyOnAfterALoad) {
    KindLevel level({});
    PlayerEntity& player = level.Player();
    Shots().LaunchRocket(player, {0, 0, 60}, {1, 0, 0}, {.damage = 100, .speed = 200, .radius = 100});
    Shots().LaunchGrenade(player, {0, 0, 60}, {0, 1, 0}, {.damage = 100, .speed = 100, .fuse = 1, .radius = 100});
    // Both are under way when the level is saved: the rocket has flown about 40 units and the
    // grenade has 0.8 seconds left.
    level.RunSeconds(0.2f);
    level.SaveAndLoad();
    // Looked up after the load, as the entities launched before it may have been replaced.
    const Entity* rocket = level.Find(Kinds::RocketInFlight);
    ASSERT_TRUE(rocket && level.Find(Kinds::Grenade));
    EXPECT_EQ(rocket->ownerEntity, &player);
    const float before = rocket->position.x;
    level.RunSeconds(0.5f);
    // At speed 200, half a second makes 100 units; a rocket that lost its speed in the load would
    // stay where it was.
    EXPECT_NEAR(rocket->position.x - before, 100, 5);
    level.RunSeconds(0.5f);
    EXPECT_FALSE(level.Find(Kinds::Grenade)) << "its fuse has burnt down";
}

// A thrower's hand is farther ahead than his body.
TEST(Projectiles, DontPassAWallThatOneLeansOn) {
    MapSource source = BoxLevel::Room();
    // The wall begins at x 17, and the grenade leaves the hand at 16, one unit before it.
    // Unhindered, it would be 375 units farther after half a second, and with a fuse of 2 it is
    // still there to be looked at.
    source.AddBox({17, -64, 0}, {25, 64, 128}, "wall");
    BoxLevel level(source);
    PlayerEntity& player = level.PlacePlayer({0, 0, 24});
    Shots().LaunchGrenade(player, {16, -8, 52}, {1, 0, 0}, {.speed = 750, .fuse = 2});
    level.RunSeconds(0.5f);
    const Entity* grenade = level.Find(Kinds::Grenade);
    ASSERT_TRUE(grenade);
    EXPECT_LT(grenade->position.x, 17);
}

// Without him they would hurt whoever sprays them at a wall that close.
TEST(Flames, BurnWhoeverStandsBeforeAWall) {
    MapSource source = BoxLevel::Room();
    source.AddBox({60, -64, 0}, {70, 64, 128}, "wall");
    BoxLevel level(source);
    PlayerEntity& player = level.PlacePlayer({0, 0, 24});
    // He stands at 40, between the player at 0 and the wall at 60, so the flames should spend
    // themselves on him and not come back.
    Character& somebody = level.AddCharacter({40, 0, 24});
    somebody.health = 100;
    somebody.damageMode = DamageMode::Takes;
    const float before = player.health;
    for (int puff = 0; puff < 3; ++puff) {
        Shots().SprayFire(player, {1, 0, 0}, 8);
        level.RunSteps(6);
    }
    EXPECT_EQ(player.health, before);
    EXPECT_GT(somebody.burning.time, 0);
}

TEST(Flames, BurnWhoeverTouchesThePlayer) {
    BoxLevel level;
    PlayerEntity& player = level.PlacePlayer({0, 0, 24});
    // Close enough to touch, there is hardly any way left for the flames to fly, and they still
    // have to find him. No wall stands behind him to throw them back.
    Character& somebody = level.AddCharacter({34, 0, 24});
    somebody.health = 100;
    somebody.damageMode = DamageMode::Takes;
    for (int puff = 0; puff < 3; ++puff) {
        Shots().SprayFire(player, {1, 0, 0}, 8);
        level.RunSteps(6);
    }
    EXPECT_GT(somebody.burning.time, 0);
}
