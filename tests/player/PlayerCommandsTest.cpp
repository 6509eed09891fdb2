/*
 * Types console lines into the command interpreter and checks what they do to the command being
 * built, to the player's belongings and to the entities around him. The fixture spawns a room with
 * a locked door and a man for hire, puts the player in the middle and lets ten seconds pass. Most
 * tests then send a line, run steps so that doors, weapons or companions can finish moving, and
 * read the player's record. Positions, views and inventory are often written directly to set a
 * scene, and a player who is to meet the door from a new place is linked into the collision world
 * again.
 */
#include "player/PlayerCommands.h"
#include "combat/items/ItemTable.h"
#include "combat/weapons/WeaponInHand.h"
#include "entities/CompanionRecord.h"
#include "entities/ItemIndex.h"
#include "entities/Kinds.h"
#include "entities/KindTable.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "foundation/GameMath.h"
#include "player/PlayerEntity.h"
#include "support/BoxLevel.h"
#include "world/CharacterRelations.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"

#include <gtest/gtest.h>

#include <utility>

namespace {

// A room with a locked door to the east, a little more than an arm's length from the middle, and a man for hire.
MapSource RoomWithDoor() {
    MapSource map = BoxLevel::Room();
    SourceEntity& door = map.AddEntity("sliding_door", {});
    // Key 3 is the one the tests hand over as CellarKey.
    door.keys = {{"classname", "sliding_door"}, {"key", "3"}};
    door.brushes.push_back(SourceBrush::Box({64, -48, 0}, {72, 48, 112}, SideLook{"wood"}));
    SourceEntity& man = map.AddEntity("thug", {-100, 0, 25});
    man.keys.emplace_back("side", "1");
    // A negative sum is his price: hiring him takes 40 from the player.
    man.keys.emplace_back("money", "-40");
    return map;
}

class Commands : public testing::Test {
protected:
    Commands() {
        player.ResetForNewGame();
        World().SpawnMapEntities(level.map.entityText);
        player.position = {0, 0, 24};
        player.eyeHeight = 36;
        // The position was written by hand, so the collision world has to be told of it.
        Collision().LinkEntity(player);
        BoxLevel::RunSteps(600); // long enough for whatever waits for its time
    }

    // Inside the fixture the plain name Commands means the class, so the leading colons are needed
    // to reach the function.
    void Send(std::string_view line) { ::Commands().Execute(player, command, line); }
    int Held(int item) const { return carried.inventory[item]; }
    // No item counts as 0, so a table of expectations can say "nothing asked for" with a number.
    static int Index(const ItemDef* item) { return item ? item->index : 0; }

    // It has to come before the members below: they are references into it, and members are
    // initialised in the order they are declared.
    BoxLevel level{RoomWithDoor()};
    PlayerEntity& player = level.Player();
    PlayerRecord& record = player.Record();
    PlayerBelongings& carried = record.carried;
    UserCommand command;
};

} // namespace

TEST_F(Commands, SteerTheCommandBeingBuilt) {
    Send("moveleft");
    Send("moveleft");
    Send("moveforward");
    Send("moveforward");
    EXPECT_EQ(command.sideMove, -400);
    EXPECT_EQ(command.forwardMove, 200);
    player.Record().film = &player; // any entity will do
    Send("moveback");
    EXPECT_EQ(command.forwardMove, 200);
}

// The key that leads out of the map may be pressed once more in the same frame.
TEST_F(Commands, DoNothingBetweenTwoMaps) {
    // The record is taken out for one command and put back before the check, so that the rest of
    // the test and its teardown find it again.
    LevelRecord* left = std::exchange(service<LevelRecord>, nullptr);
    Send("moveforward");
    service<LevelRecord> = left;
    EXPECT_EQ(command.forwardMove, 0);
}

TEST_F(Commands, GrantWhatTheyName) {
    Send("grant money -5");
    EXPECT_EQ(carried.money, 0);
    Send("grant money");
    EXPECT_EQ(carried.money, 100);
    Send("grant health soon");
    EXPECT_EQ(player.health, 68);
    // Case doesn't matter, and the amount replaces his health instead of adding to it: 68 becomes
    // 30.
    Send("GRANT Health 30");
    EXPECT_EQ(player.health, 30);
    // The amount still fits an int, which ends at 2147483647, and the stock stops at 200.
    Send("grant bullets 2000000000");
    EXPECT_EQ(Held(ItemIndex::Bullets), 200);
    Send("grant pistol");
    EXPECT_EQ(Held(ItemIndex::Pistol), 0);
    Send("grant everything 50");
    EXPECT_EQ(player.health, 50);
    EXPECT_EQ(Held(ItemIndex::RocketLauncher) + Held(ItemIndex::HairTrigger) + Held(ItemIndex::Lamp), 3);
    // Keys are not part of "everything" and need a word of their own.
    EXPECT_EQ(Held(ItemIndex::RedKey), 0);
    Send("grant keys");
    EXPECT_EQ(Held(ItemIndex::RedKey), 1);
}

TEST_F(Commands, ChangeWeaponsAndPutThemAway) {
    // With the pipe gone the wheel runs through the three weapons given next: rifle, shotgun,
    // rocket launcher and round again.
    carried.inventory[ItemIndex::Pipe] = 0;
    for (int item : {ItemIndex::Shotgun, ItemIndex::Rifle, ItemIndex::RocketLauncher})
        ItemTable::Find(item)->GiveTo(player);
    // Puts a weapon into his hand without the time it takes to raise it, and forgets a holstered
    // one, so that the cases don't depend on each other.
    auto takeInHand = [&](int item) {
        carried.holsteredWeapon = nullptr;
        carried.requestedWeapon = ItemTable::Find(item);
        HoldRequestedWeapon(player);
        record.weaponState = WeaponState::Ready;
    };
    struct Case {
        const char* line;
        int inHand, asked;
    };
    // The last two ask for nothing: he doesn't own a flamethrower, and the word after the
    // launcher's name keeps it from matching.
    for (auto [line, inHand, asked] : {Case{"nextweapon", ItemIndex::Rifle, ItemIndex::Shotgun},
                                       {"prevweapon", ItemIndex::Rifle, ItemIndex::RocketLauncher},
                                       {"nextweapon", ItemIndex::Shotgun, ItemIndex::RocketLauncher},
                                       {"prevweapon", ItemIndex::Shotgun, ItemIndex::Rifle},
                                       {"wield Rocket_Launcher", ItemIndex::Shotgun, ItemIndex::RocketLauncher},
                                       {"wield flamethrower", ItemIndex::Shotgun, 0},
                                       {"wield rocket_launcher now", ItemIndex::Shotgun, 0}}) {
        takeInHand(inHand);
        Send(line);
        EXPECT_EQ(Index(carried.requestedWeapon), asked) << line << " with " << inHand;
    }

    // He finds one while he puts his own away, and wants that back before it is down.
    takeInHand(ItemIndex::Rifle);
    Send("holster");
    ItemTable::Find(ItemIndex::Flamethrower)->GiveTo(player);
    Send("wield rifle");
    // Two seconds, enough to lower one weapon and raise another. The new flamethrower must not
    // take the rifle's place.
    BoxLevel::RunSteps(120);
    EXPECT_EQ(Index(carried.weapon), ItemIndex::Rifle);
    // Taken away again, so that it can't come up in the part below.
    carried.inventory[ItemIndex::Flamethrower] = 0;

    takeInHand(ItemIndex::Rifle);
    Send("holster");
    EXPECT_EQ(Index(carried.holsteredWeapon), ItemIndex::Rifle);
    BoxLevel::RunSteps(120);
    EXPECT_EQ(carried.weapon, nullptr);
    // Loaded shells count as well as those in stock, so both go to zero.
    carried.inventory[ItemIndex::Shells] = carried.magazine[2] = 0;
    Send("wield shotgun"); // without a shell it stays where it is, and so does the other one
    EXPECT_EQ(Index(carried.holsteredWeapon), ItemIndex::Rifle);
    // With empty hands the same command takes the holstered weapon back, and at once, as no step
    // has run.
    Send("holster");
    EXPECT_EQ(Index(carried.weapon), ItemIndex::Rifle);

    Send("holster");
    BoxLevel::RunSteps(120);
    ItemTable::Find(ItemIndex::Flamethrower)->GiveTo(player); // would come up first
    Send("wield rocket_launcher");
    EXPECT_EQ(Index(carried.weapon), ItemIndex::RocketLauncher);
}

// Also past the weapons that share a key.
TEST_F(Commands, ComeRoundToEachWeaponByTheWheel) {
    for (int item : {ItemIndex::Pipe, ItemIndex::Knife, ItemIndex::Pistol, ItemIndex::QuietPistol, ItemIndex::Shotgun})
        ItemTable::Find(item)->GiveTo(player);
    // Turns the wheel four notches and lists what he holds after each. Three seconds pass per
    // notch, so that one change is over before the next begins.
    const auto turn = [&](const char* line) {
        std::string seen;
        for (int notch = 0; notch < 4; ++notch) {
            Send(line);
            BoxLevel::RunSteps(180);
            seen += std::to_string(Index(carried.weapon)) + ' ';
        }
        return seen;
    };
    carried.holsteredWeapon = nullptr;
    carried.requestedWeapon = ItemTable::Find(ItemIndex::Shotgun);
    HoldRequestedWeapon(player);
    EXPECT_EQ(turn("prevweapon"), "41 42 43 45 ");
    // It starts at 45, where the first turn ended, and meets the same stops in reverse.
    EXPECT_EQ(turn("nextweapon"), "43 42 41 45 ");
}

TEST_F(Commands, UseOpensADoorWithItsKeyOnly) {
    Entity* door = World().FindByKind(Kinds::SlidingDoor);
    ASSERT_TRUE(door);
    // A copy, because the entity's own position changes as the door slides.
    Vector3 closed = door->position;
    Send("interact");
    BoxLevel::RunSteps(90);
    EXPECT_TRUE(Identical(door->position, closed));
    carried.inventory[ItemIndex::CellarKey] = 1;
    Send("interact");
    BoxLevel::RunSteps(90);
    EXPECT_FALSE(Identical(door->position, closed));
    // The key is used up by opening.
    EXPECT_EQ(Held(ItemIndex::CellarKey), 0);
}

// Its middle is out of reach then.
TEST_F(Commands, UseOpensADoorByItsEnd) {
    const Entity& door = *World().FindByKind(Kinds::SlidingDoor);
    const Vector3 closed = door.position;
    carried.inventory[ItemIndex::CellarKey] = 1;
    // Seen from above, the door's face is 84 units straight ahead of him, while its middle at (68,
    // 0) is about 99 away.
    player.position = {-20, -46, 24};
    Collision().LinkEntity(player);
    Send("interact");
    BoxLevel::RunSteps(90);
    EXPECT_FALSE(Identical(door.position, closed));
}

TEST_F(Commands, UseStillOpensWhatHeHasJustSlidPast) {
    Entity* door = World().FindByKind(Kinds::SlidingDoor);
    carried.inventory[ItemIndex::CellarKey] = 1;
    const Vector3 closed = door->position;
    // Lets him stand before the door for one command, then moves him to a place, waits the given
    // steps and tries the door. Facing it in that one command is what makes a later try count.
    const auto opensAfter = [&](Vector3 place, int steps) {
        player.position = {0, 0, 24};
        player.RunCommand({.duration = 1 / 60.0f});
        player.position = place;
        Collision().LinkEntity(player);
        BoxLevel::RunSteps(steps);
        Send("interact");
        BoxLevel::RunSteps(90);
        return !Identical(door->position, closed);
    };
    // Half a second is too long and a tenth is not. The case that succeeds comes last, since it
    // opens the door and spends the key.
    EXPECT_FALSE(opensAfter({0, 90, 24}, 30)) << "long ago";
    EXPECT_FALSE(opensAfter({-90, 90, 24}, 6)) << "out of reach";
    EXPECT_TRUE(opensAfter({0, 90, 24}, 6));
}

TEST_F(Commands, LootABodyOnlyWhenCrouched) {
    Character& body = level.AddCharacter({48, 0, 24});
    body.money = 35;
    // A positive pitch looks down, here at the body on the floor 48 units ahead.
    record.lookAngles = record.viewState.viewAngles = {20, 0, 0};
    Send("interact");
    EXPECT_EQ(carried.money, 0);
    record.viewState.moveState.flags |= PlayerMoveFlag::Crouched;
    Send("interact");
    // Asking twice must not pay twice: the 35 move from the body to him, and the body is left with
    // none.
    Send("interact");
    EXPECT_EQ(carried.money, 35);
    EXPECT_EQ(body.money, 0);
}

TEST_F(Commands, PutAnItemBeforeThePlayer) {
    Send("spawnitem grenade_launcher");
    EXPECT_TRUE(World().FindByKind(FindKindByName("grenade_launcher")->kind));
}

TEST_F(Commands, KillThePlayerOnlyAfterAWhile) {
    // Four seconds after coming to life is too soon. With a respawn time of 0 about ten seconds
    // have passed, those of the fixture's 600 steps.
    record.respawnTime = Level().levelTime - 4;
    Send("killself");
    EXPECT_EQ(player.deathState, DeathState::Alive);
    record.respawnTime = 0;
    Send("killself");
    EXPECT_EQ(player.deathState, DeathState::Dead);
}

TEST_F(Commands, HireAFriendAndGiveHimOrders) {
    Entity& hand = *World().FindByKind(Kinds::Thug);
    // Turns him to face the man before he speaks, since the words go to whoever he looks at. The
    // angles are kept in the command too, for wait to go on with.
    const auto talk = [&](const char* line) {
        Vector3 way = hand.position - player.position;
        command.angles = record.lookAngles = record.viewState.viewAngles = {0, GameMath::VectorToYaw(way), 0};
        Send(line);
    };
    // Runs a command along with each step, so that his view stays on the man while time passes.
    const auto wait = [&](int steps) {
        for (; steps > 0; --steps) {
            player.RunCommand({.duration = 1 / 60.0f, .angles = command.angles});
            BoxLevel::RunSteps(1);
        }
    };
    Relations().Register(player);
    carried.money = 100;
    wait(90);
    std::vector<Character*> others;
    // Fills the party to its limit. The loop relies on each JoinPlayer raising the count.
    while (CountCompanions() < LargestParty) {
        others.push_back(&level.AddCharacter({-400, 100.0f * static_cast<float>(others.size()), 24}));
        Relations().Register(*others.back());
        JoinPlayer(*others.back());
    }
    // As many words as it takes to hire him further down, so the full party is what stops the
    // bargain.
    for (int word = 0; word < 3; ++word) {
        talk("talkfirst");
        wait(90);
    }
    EXPECT_EQ(carried.money, 100) << "a third one is too many";
    // Their places have to be free again before he can be hired.
    for (Character* other : others)
        World().Free(*other);
    for (int followers : {0, 0, 1}) { // his price, the offer, the bargain
        talk("talkfirst");
        EXPECT_EQ(CountCompanions(), followers);
        wait(90);
    }
    // 100 less his price of 40.
    EXPECT_EQ(carried.money, 60);

    const auto distance = [&] { return Distance(hand.position, player.position); };
    // Moved there by hand, about 360 units from where the man was placed. He has five seconds to
    // catch up.
    player.position = {-300, 300, 24};
    wait(300);
    EXPECT_LT(distance(), 200);
    talk("talksecond"); // wait here
    wait(60);
    // 300 units from the last place, so a man who stays behind is left well out of his usual
    // distance.
    player.position = {0, 300, 24};
    wait(300);
    EXPECT_GT(distance(), 220);
    talk("talkfirst"); // come along
    wait(180);
    EXPECT_LT(distance(), 200);
}
