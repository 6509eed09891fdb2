/*
 * Puts one or two fighters into a bare room with a player and checks what they decide: whom they
 * take for an enemy, how they attack, reload, step aside and die, and what of it a save keeps.
 * FighterTest runs one course for each row of kind and option at the end of the file; the other
 * tests each look at one habit. Many set up a fight by hand, with MakeHostile or by writing the
 * enemy, instead of waiting for the fighter to notice. The player gets far more health than usual
 * where a fight must go on.
 */
#include "characters/gunners/GunnerKind.h"
#include "characters/quarrels/CharacterQuarrels.h"
#include "characters/sidearm/SidearmKind.h"
#include "combat/damage/DamageSystem.h"
#include "combat/items/ItemTable.h"
#include "combat/shots/ShotSystem.h"
#include "entities/Character.h"
#include "entities/CharacterNames.h"
#include "entities/GameState.h"
#include "entities/ItemIndex.h"
#include "entities/Kinds.h"
#include "entities/KindTable.h"
#include "entities/LevelRecord.h"
#include "foundation/GameMath.h"
#include "player/PlayerEntity.h"
#include "support/KindLevel.h"
#include "support/WalkedLevel.h"
#include "world/CharacterRelations.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntitySearch.h"
#include "world/Senses.h"
#include "world/speech/VoiceCategories.h"

#include <cmath>
#include <gtest/gtest.h>
#include <string_view>

namespace {

// A character of the kind with the weapon that its option gives it, and what it leaves when it dies.
struct Fighter {
    int32_t kind;
    std::string_view option;
    int32_t weapon; // 0: none
    // From the fighter at the origin to the player.
    float distance = 300;
};

// Googletest finds this through the namespace of Fighter and prints it for a failing row, in place
// of the bytes of the struct. The kind must be a known one, as the result of FindKind is used
// unchecked.
std::ostream& operator<<(std::ostream& out, const Fighter& fighter) {
    return out << FindKind(fighter.kind)->name << " with " << fighter.option;
}

class FighterTest : public testing::TestWithParam<Fighter> {};

TEST_P(FighterTest, HurtsThePlayerAndLeavesItsWeapon) {
    const Fighter& row = GetParam();
    KindLevel level({{.kind = row.kind, .options = {row.option}, .keys = {{"side", "2"}}, .origin = {0, 0, 30}}});
    PlayerEntity& player = level.PlacePlayer({row.distance, 0, 25}, ItemIndex::Pistol);
    player.health = 10000;

    Character& fighter = *level.FindCharacter(row.kind);
    // Waits up to forty seconds and stops at the first hit. Nobody calls MakeHostile here: he has
    // to turn on the armed player by himself.
    for (int i = 0; i < 400 && player.health == 10000; ++i)
        level.Play(0.1f);
    EXPECT_LT(player.health, 10000);
    EXPECT_EQ(fighter.enemy, &player);

    const float yaw = fighter.eulerAngles.y;
    // A turn that was begun must not go on in death. If it did, the body would end far from the
    // yaw that was noted just before.
    fighter.gait.desiredYaw = yaw + 180; // it was about to turn round
    Damage().ApplyDamage(fighter, {.inflictor = &player, .attacker = &player, .damage = 1000});
    EXPECT_EQ(fighter.deathState, DeathState::Dead);
    // The weapon is looked for before any more time runs, so it has to be dropped in the very call
    // that kills. The test for 0 comes first because there is no item to look up for the unarmed.
    bool leavesWeapon = row.weapon != 0 && level.Find(FindKindByName(ItemTable::Find(row.weapon)->name)->kind);
    EXPECT_EQ(leavesWeapon, row.weapon != 0);
    level.RunSeconds(6);
    EXPECT_TRUE(fighter.worldFlags & WorldFlag::Body);
    constexpr float turnToLieFlat = 45.1f;
    EXPECT_LT(std::fabs(GameMath::AngleDelta(fighter.eulerAngles.y, yaw)), turnToLieFlat);
}

// With the player, who stands at the other end of the room and doesn't die.
struct Duel {
    // Must stay the first member, as the two references below are taken from it. They point into
    // the running level, so a test that saves and loads finds its characters anew instead of using
    // a Duel.
    KindLevel level;
    PlayerEntity& player = level.Player();
    Character& fighter;

    explicit Duel(int32_t kind, std::string_view option = "none")
        : level({{.kind = kind, .options = {option}, .keys = {{"side", "2"}}, .origin = {-480, 0, 30}}}),
          fighter(*level.FindCharacter(kind)) {
        level.PlacePlayer({480, 0, 25});
        player.health = 10000;
        // Half a second passes before the quarrel begins. The two are then 960 apart, each near an
        // end of the room.
        level.RunSeconds(0.5f);
        MakeHostile(fighter, player);
    }
};

TEST(Fighters, CallToWhoeverComesUpToThemWithAWeapon) {
    KindLevel level({{.kind = Kinds::Scout, .keys = {{"side", "2"}}, .origin = {0, 0, 30}}});
    const Character& guard = *level.FindCharacter(Kinds::Scout);
    const PlayerEntity& player = level.PlacePlayer({150, 0, 25}, ItemIndex::Knife);
    level.RunSeconds(1);
    LookRound(16);
    // He is still speaking, so the call came within the last moments; a second later words have
    // turned into a fight.
    EXPECT_GE(guard.voice.spokeUntil, Level().levelTime);
    level.RunSeconds(1);
    EXPECT_EQ(guard.enemy, &player);
}

TEST(Fighters, LoadHoweverFarTheirEnemyIs) {
    for (const SidearmKind* kind : {&ThugKind, &BruiserKind, &ScoutKind}) {
        Duel duel(kind->character.kind);
        // True while he plays the reload move of his own kind. The loop gives him up to 300
        // seconds to get there, and the distance is read at that moment, so he can't have come
        // within 256 first.
        const auto loads = [&] { return duel.fighter.currentMove.id == kind->reload; };
        for (int i = 0; i < 3000 && !loads(); ++i)
            duel.level.Play(0.1f);
        EXPECT_TRUE(loads()) << "kind " << kind->character.kind;
        EXPECT_GT(Distance(duel.fighter.position, duel.player.position), 256);
    }
}

TEST(Fighters, StayWhereTheyAreHeldUntilTheyDie) {
    Duel duel(Kinds::Bruiser, "club");
    duel.level.Play(1);
    const Vector3 place = duel.fighter.position;
    // With his next thought put off, neither the enemy nor the small hit may move him in the four
    // seconds that follow. Death must still run its course, though, up to the settled body.
    duel.fighter.SetThinkDue(60);
    Damage().ApplyDamage(duel.fighter, {.inflictor = &duel.player, .attacker = &duel.player, .damage = 10});
    duel.level.Play(4);
    EXPECT_LT(Distance(duel.fighter.position, place), 1);
    Damage().ApplyDamage(duel.fighter, {.inflictor = &duel.player, .attacker = &duel.player, .damage = 1000});
    duel.level.RunSeconds(6);
    EXPECT_TRUE(duel.fighter.worldFlags & WorldFlag::Body);
}

TEST(Fighters, RunOnAfterAFlinch) {
    Duel duel(Kinds::Bruiser, "club");
    duel.level.Play(2);
    Damage().ApplyDamage(duel.fighter, {.inflictor = &duel.player, .attacker = &duel.player, .damage = 10});
    int stops = 0;
    for (int i = 0; i < 30; ++i) {
        duel.level.Play(0.1f);
        // Counts the tenths of a second in which he stands paused; in the three seconds after the
        // hit there may be none.
        stops += duel.fighter.gait.pauseUntil > Level().levelTime;
    }
    EXPECT_EQ(stops, 0);
}

TEST(Fighters, KadeWailsOnHardToo) {
    Duel duel(Kinds::Trooper);
    // The person is set by hand on an ordinary trooper. The line is checked without running any
    // time, so it has to be chosen within ApplyDamage.
    duel.fighter.person = Person::Kade;
    Game().SetSkill(GameState::HardSkill);
    Damage().ApplyDamage(duel.fighter, {.inflictor = &duel.player, .attacker = &duel.player, .damage = 10});
    EXPECT_EQ(duel.fighter.voice.lastLine.category, Saying::OfKade);
}

// Each takes 6, and 0.6 of that on Normal.
TEST(Fighters, HitWithPelletsOfTheSameForceFromAnywhere) {
    for (const float distance : {50.0f, 500.0f}) {
        KindLevel level({{.kind = Kinds::Guard, .keys = {{"side", "2"}}, .origin = {-250, 0, 30}}});
        PlayerEntity& player = level.PlacePlayer({-250 + distance, 0, 25});
        player.health = 10000;
        level.RunSeconds(0.5f);
        Character& guard = *level.FindCharacter(Kinds::Guard);
        MakeHostile(guard, player);
        for (int i = 0; i < 600; ++i) {
            const float before = player.health;
            BoxLevel::Play(StepSeconds);
            // One pellet takes 6 * 0.6 = 3.6, so the loss in a step must be a multiple of that:
            // five pellets take 18, with remainder 0, but a loss of 4 would leave 0.4. Steps
            // without a hit pass as well, which is why the health is checked once more at the end.
            // The margin covers rounding in floats near 10000.
            EXPECT_NEAR(std::remainder(before - player.health, 6 * 0.6f), 0, 0.02f) << distance;
        }
        EXPECT_LT(player.health, 10000);
    }
}

TEST(Fighters, BeastsBiteAtOnceAndAgain) {
    KindLevel level({{.kind = Kinds::Beast, .keys = {{"side", "2"}, {"angle", "0"}}, .origin = {0, 0, 30}}});
    PlayerEntity& player = level.PlacePlayer({60, 0, 25});
    player.health = 1000;
    level.RunSeconds(0.5f);
    Character& beast = *level.FindCharacter(Kinds::Beast);
    MakeHostile(beast, player);
    beast.enemy = &player;
    // Asked directly, so that the first second tests the bite and not how long he takes to decide.
    // The second limit, over 120 lost in all, stands for biting again.
    beast.DecideAttack();
    level.RunSeconds(1);
    EXPECT_LT(player.health, 1000);
    level.RunSeconds(12);
    EXPECT_LT(player.health, 880);
}

TEST(Fighters, AllLookForCoverFromAGrenadeAtOnce) {
    MapSource source = BoxLevel::Room();
    for (float y : {-100.0f, 100.0f})
        source.AddEntity("thug", {-200, y, 30}).keys.push_back({"side", "2"});
    WalkedLevel level(source, Vector3{-200, 0, 30}, {0, 0, 25});
    level.RunSteps(90);
    // No time runs between the warning and the check, so the search must bear exactly the present
    // time for both thugs.
    WarnOfShot(level.Player());
    for (const Entity* thug : EntitiesOfKind(Kinds::Thug))
        EXPECT_EQ(ToCharacter(thug)->hunt.coverSearchTime, Level().levelTime);
}

TEST(Fighters, StrikeAtWhoStandsOnAPlinth) {
    MapSource source = BoxLevel::Room();
    // Its top is at 38 and the player starts just above it, so a man with a club has to reach him
    // from the floor.
    source.AddBox({-40, -40, 0}, {40, 40, 38}, "wall");
    AddTo(source, {.kind = Kinds::Thug, .options = {"club"}, .keys = {{"side", "2"}}, .origin = {-200, 0, 30}});
    WalkedLevel level(source, Vector3{-200, 0, 30}, {0, 0, 64});
    PlayerEntity& player = level.Player();
    player.health = 10000;
    MakeHostile(*level.FindCharacter(Kinds::Thug), player);
    BoxLevel::Play(10);
    EXPECT_LT(player.health, 10000);
}

// Else every fight would be one with all of them at once.
TEST(Fighters, JoinWhenTheirMomentHasPassed) {
    KindLevel level({{.kind = Kinds::Thug, .keys = {{"side", "2"}}, .origin = {0, 0, 30}},
                     {.kind = Kinds::Thug, .keys = {{"side", "2"}, {"reaction_delay", "3"}}, .origin = {0, 90, 30}}});
    PlayerEntity& player = level.PlacePlayer({400, 0, 25});
    player.health = 10000;
    level.RunSeconds(0.5f);
    Character* first = level.FindCharacter(Kinds::Thug);
    const Character* second = level.FindCharacter(Kinds::Thug, first);
    MakeHostile(*first, player);
    level.Play(2);
    EXPECT_EQ(first->enemy, &player);
    EXPECT_FALSE(second->enemy);
    // The second man's delay of 3 is saved halfway: 2 seconds before, 2 after. If the load began
    // it afresh, he would still be waiting at the last check; if it lost the delay, nothing would
    // make him join. Characters are looked up again because pointers from before a load can't be
    // relied on.
    KindLevel::SaveAndLoad();
    second = level.FindCharacter(Kinds::Thug, level.Find(Kinds::Thug));
    level.Play(2);
    EXPECT_EQ(second->enemy, &player);
}

TEST(Fighters, TurnToWhoeverComesMuchCloser) {
    Duel duel(Kinds::Thug);
    Character& other =
        *ToCharacter(duel.level.Spawn({.kind = Kinds::Bruiser, .keys = {{"side", "1"}}, .origin = {-350, 0, 30}}));
    duel.level.RunSeconds(0.5f);
    MakeHostile(duel.fighter, other);
    // MakeHostile may have picked the other already, so the enemy is put back to the player. The
    // other is 130 away and the player 960, and a single look at the pair has to change his mind.
    duel.fighter.enemy = &duel.player;
    EvaluatePair(duel.fighter, other, Distance(duel.fighter.position, other.position));
    EXPECT_EQ(duel.fighter.enemy, &other);
}

TEST(Fighters, KeepTheNameThatTheirLevelGaveThem) {
    KindLevel level({{.kind = Kinds::Trooper, .keys = {{"side", "2"}}, .origin = {0, 0, 30}}});
    level.RunSeconds(0.5f);
    constexpr int32_t engineer = 51;
    level.FindCharacter(Kinds::Trooper)->person = engineer;
    KindLevel::SaveAndLoad();
    EXPECT_EQ(level.FindCharacter(Kinds::Trooper)->person, engineer);
}

// He has been hurt, which makes the most timid townsman fight, and was going home.
TEST(Fighters, GoOnAfterALoad) {
    KindLevel level({{.kind = Kinds::Thug, .keys = {{"temperament", "1"}}, .origin = {0, 0, 30}}});
    level.RunSeconds(0.5f);
    Character* man = level.FindCharacter(Kinds::Thug);
    man->vitals.painUntil = 1;
    man->walk.target = man->home;
    KindLevel::SaveAndLoad();
    man = level.FindCharacter(Kinds::Thug);
    EXPECT_FALSE(IsHarmless(*man));
    // Without this, a load that lost both pointers would pass the next check, as null equals null.
    ASSERT_TRUE(man->home);
    EXPECT_EQ(man->walk.target, man->home);
}

TEST(Fighters, StepAsideFromRockets) {
    for (int32_t kind : {Kinds::Thug, Kinds::Guard, Kinds::Bruiser}) {
        KindLevel level({{.kind = kind, .keys = {{"side", "2"}}, .origin = {-350, 0, 30}}});
        Game().SetSkill(3);
        level.RunSeconds(2); // alone
        PlayerEntity& player = level.PlacePlayer({450, 0, 25});
        Character& fighter = *level.FindCharacter(kind);
        fighter.eulerAngles = {};
        fighter.enemy = &player;
        // A time of 0 means that he hasn't stepped aside yet. Up to thirty rockets are launched in
        // the same moment, and the loop ends with the first that he heeds.
        for (int i = 0; i < 30 && fighter.gait.lastSideStep.time == 0; ++i) // not every time
            Shots().LaunchRocket(player, player.position, {-1, 0, 0}, {.damage = 100, .speed = 900, .radius = 180});
        EXPECT_GT(fighter.gait.lastSideStep.time, 0) << "kind " << kind;
    }
}

TEST(Fighters, StepToTheSideWhereTheyHaveFoundRoom) {
    const auto expectSides = [](const CharacterKind& kind, int32_t rightMove, int32_t leftMove) {
        for (int32_t move : {rightMove, leftMove}) {
            Duel duel(kind.kind);
            Character& fighter = duel.fighter;
            fighter.enemy = &duel.player;
            // With yaw 0 he looks along x, so his left is +y. He starts at y = 0, and after half a
            // second of a move to the left y must be above 4, to the right below -4. Each move
            // gets a new duel, so that one can't shift the start of the next.
            fighter.eulerAngles = {};
            fighter.SetMove(move);
            duel.level.RunSeconds(0.5f);
            const float left = fighter.position.y;
            EXPECT_GT(move == leftMove ? left : -left, 4) << FindKind(kind.kind)->name << ", move " << move;
        }
    };
    const auto expectRoleSides = [&](const CharacterKind& kind) {
        expectSides(kind, kind.roleMoves[MoveRole::SideStepRight], kind.roleMoves[MoveRole::SideStepLeft]);
    };
    for (const SidearmKind* kind : {&ThugKind, &BruiserKind, &ScoutKind}) {
        expectRoleSides(kind->character);
        expectSides(kind->character, kind->stepRight, kind->stepLeft);
    }
    for (const GunnerKind* kind : {&GuardKind, &SoldierKind}) {
        expectRoleSides(kind->character);
        // Some attacks have the same move for both sides; these can't be tested for a direction
        // and are passed over.
        for (const GunnerMoves& attack : kind->attacks)
            if (attack.stepRight != attack.stepLeft) expectSides(kind->character, attack.stepRight, attack.stepLeft);
    }
}

TEST(Fighters, StepToTheRightAsReadilyAsToTheLeft) {
    Duel duel(Kinds::Guard);
    Game().SetSkill(3);
    duel.level.RunSeconds(1);
    Character& fighter = duel.fighter;
    fighter.enemy = &duel.player;
    for (int i = 0; i < 20; ++i) {
        // The expected side is always the other than the last one, and right if there was none.
        // The time is cleared in each round so that the step just made doesn't count as a recent
        // one.
        const LeftOrRight before = fighter.gait.lastSideStep.side;
        fighter.gait.lastSideStep.time = 0;
        fighter.eulerAngles = {};
        fighter.AvoidMissile(1);
        ASSERT_EQ(fighter.gait.lastSideStep.side,
                  before == LeftOrRight::Right ? LeftOrRight::Left : LeftOrRight::Right);
    }
}

TEST(Fighters, DogsBackAwayFromWhomTheyTurnTo) {
    KindLevel level({{.kind = Kinds::Beast, .keys = {{"angle", "60"}}, .origin = {0, 0, 30}}});
    level.Player().position = {300, 0, 25};
    level.RunSeconds(1);
    Character& dog = *level.FindCharacter(Kinds::Beast);
    dog.TurnTo(&level.Player());
    level.RunSeconds(0.5f);
    // The player is on the side of positive x, so backing away means a negative x, whatever way
    // the dog faced at first.
    EXPECT_LT(dog.position.x, -6);
}

// The option "none" doesn't mean unarmed: a guard with it leaves a shotgun, a bruiser a pistol.
// Rows with 0 are the clubs and the beast. The flamethrower gets 150 instead of 300, nearer to the
// player.
INSTANTIATE_TEST_SUITE_P(Kinds, FighterTest,
                         testing::Values(Fighter{Kinds::Guard, "machine_pistol", ItemIndex::MachinePistol},
                                         Fighter{Kinds::Guard, "none", ItemIndex::Shotgun},
                                         Fighter{Kinds::Guard, "rifle", ItemIndex::Rifle},
                                         Fighter{Kinds::Guard, "rocket_launcher", ItemIndex::RocketLauncher},
                                         Fighter{Kinds::Guard, "flamethrower", ItemIndex::Flamethrower, 150},
                                         Fighter{Kinds::Guard, "grenade_launcher", ItemIndex::GrenadeLauncher},
                                         Fighter{Kinds::Soldier, "machine_pistol", ItemIndex::MachinePistol},
                                         Fighter{Kinds::Soldier, "none", ItemIndex::Shotgun},
                                         Fighter{Kinds::Trooper, "rifle", ItemIndex::Rifle},
                                         Fighter{Kinds::Trooper, "none", ItemIndex::Shotgun},
                                         Fighter{Kinds::Bruiser, "none", ItemIndex::Pistol},
                                         Fighter{Kinds::Bruiser, "club", 0}, Fighter{Kinds::Beast, "none", 0},
                                         Fighter{Kinds::Scout, "none", ItemIndex::Pistol},
                                         Fighter{Kinds::Scout, "club", 0}));

} // namespace
