/*
 * Lets fighters move through built levels and checks where they go: on errands, over stairs and
 * ledges, round walls, out of water and lava, and home again. Each test shapes a map so that one
 * wrong choice would show in a position, an enemy or a cover place. WalkedLevel takes either a
 * place to walk from or an empty list of nodes, for tests that need no routes. Several write
 * enemy, walk or hunt directly to start in the middle of a situation. Time then runs in steps,
 * sixty to the second, and a few tests check a rule after each single step.
 */
#include "characters/decisions/StepToward.h"
#include "characters/quarrels/CharacterQuarrels.h"
#include "characters/quarrels/Fighting.h"
#include "combat/damage/DamageSystem.h"
#include "entities/Character.h"
#include "entities/ItemIndex.h"
#include "entities/Kinds.h"
#include "mapcompiler/BrushShapes.h"
#include "player/PlayerEntity.h"
#include "support/KindLevel.h"
#include "support/WalkedLevel.h"
#include "world/CharacterRelations.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"
#include "world/navigation/NavigationGraph.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"

#include <algorithm>
#include <cmath>
#include <gtest/gtest.h>

namespace {

// Also when he aims at them, and stands on the very place.
TEST(FightersUnderWay, RunAnErrandPastSomebodyWithAGun) {
    MapSource source = BoxLevel::Room();
    source.AddBox({-300, 100, 0}, {-280, 512, 200}, "wall"); // to hide behind
    source.AddEntity("walk_point", {450, 0, 30}).keys.push_back({"label", "bell"});
    AddTo(source, {.kind = Kinds::Thug, .options = {"club"}, .keys = {{"side", "2"}}, .origin = {-450, 0, 30}});
    WalkedLevel level(source, Vector3{-200, 0, 30}, {450, 0, 25}, ItemIndex::Pistol);
    PlayerEntity& player = level.Player();
    // Towards the runner, who comes from the other end at -450 and has the player in his way all
    // along.
    player.eulerAngles.y = 180;
    Character& runner = *level.FindCharacter(Kinds::Thug);
    BoxLevel::RunSteps(4 * 60); // nothing has happened to him lately
    MakeHostile(runner, player);
    runner.walk.target = World().FindByLabel("bell");
    // Done by hand here for an errand that begins in the middle of a quarrel; the target must
    // carry the flag as well as the runner his mark.
    runner.walk.target->stateFlags |= StateFlag::DrawsRunners;
    runner.walk.isErrand = true;
    BoxLevel::RunSteps(60);
    // He is even made to back off at first, and must give that up. Afterwards he has nine seconds
    // for the 900 units to the player, and has to strike him too.
    StartRole(runner, MoveRole::BackOff);
    const float health = player.health;
    BoxLevel::Play(9);
    EXPECT_LT(Distance(runner.position, player.position), 64);
    EXPECT_LT(player.health, health);
}

// Whose box hangs on a ledge by a corner comes back over it, and whoever has got onto a post comes down.
TEST(FightersUnderWay, StandOnTheFloor) {
    MapSource source = BoxLevel::Room();
    source.AddBox({-512, -512, 0}, {0, 512, 64}, "wall");
    source.AddBox({200, -8, 0}, {216, 8, 60}, "wall");
    // The first man's middle is 10 past the edge of the ledge at 0, so only a corner of his box is
    // over it. The second stands on a post 16 wide, narrower than himself.
    for (const Vector3 place : {Vector3{10, 100, 94}, {208, 0, 90}})
        source.AddEntity("thug", place).keys.push_back({"side", "1"});
    WalkedLevel level(source, std::vector<NavNode>{}, {150, 0, 25});
    const Character& onLedge = *level.FindCharacter(Kinds::Thug);
    Character& onPost = *level.FindCharacter(Kinds::Thug, &onLedge);
    // Gives him somebody to go to, on the floor below. The man on the ledge has no such reason and
    // must still come back.
    onPost.leader = &level.Player();
    BoxLevel::RunSteps(180);
    EXPECT_LE(onLedge.position.x, 0);
    EXPECT_GT(onLedge.position.z, 64);
    EXPECT_LT(onPost.position.z, 60);
}

// With a club, from above and from below.
TEST(FightersUnderWay, StrikeWhoeverStandsOnASteepStair) {
    constexpr float foot = 0, step = 16;
    constexpr int steps = 10;
    for (const float start : {-200.0f, 400.0f}) {
        MapSource source = BoxLevel::Room();
        for (int i = 0; i < steps; ++i)
            source.AddBox({foot + step * i, -512, 0},
                          {i + 1 == steps ? 512 : foot + step * (i + 1), 512, step * (i + 1)}, "wall");
        // Steps are as high as they are deep, 16. The one from -200 starts on the floor at 30, the
        // one from 400 on the top at 160 + 30 = 190. The player at 88 is on the sixth step, whose
        // top is 96.
        const Vector3 place{start, 0, start > foot ? step * steps + 30 : 30};
        AddTo(source, {.kind = Kinds::Thug, .options = {"club"}, .keys = {{"side", "2"}}, .origin = place});
        WalkedLevel level(source, place, {foot + step * 5.5f, 0, step * 6 + 25});
        PlayerEntity& player = level.Player();
        BoxLevel::RunSteps(30);
        Character& striker = *level.FindCharacter(Kinds::Thug);
        MakeHostile(striker, player);
        // The chase is started directly, so the six seconds go into getting to him and striking,
        // not into noticing him.
        StartChase(striker, player);
        const float health = player.health;
        BoxLevel::RunSteps(6 * 60);
        EXPECT_LT(player.health, health) << start;
    }
}

// With a pistol, and his enemy in plain sight behind him.
TEST(FightersUnderWay, RunTheirErrandWithoutTurningRound) {
    MapSource source = BoxLevel::Room();
    source.AddEntity("walk_point", {450, 0, 30}).keys.push_back({"label", "bell"});
    source.AddEntity("thug", {-250, 0, 30}).keys.push_back({"side", "2"});
    WalkedLevel level(source, Vector3{-200, 0, 30}, {-450, 0, 25});
    Character& runner = *level.FindCharacter(Kinds::Thug);
    BoxLevel::RunSteps(4 * 60);
    MakeHostile(runner, level.Player());
    runner.enemy = &level.Player();
    runner.walk.target = World().FindByLabel("bell");
    runner.walk.target->stateFlags |= StateFlag::DrawsRunners;
    runner.walk.isErrand = true;
    BoxLevel::RunSteps(4 * 60);
    // From -250 that is 400 units in four seconds, which leaves little time to turn to the enemy
    // at -450.
    EXPECT_GT(runner.position.x, 150);
}

// Though they take a moment to join in, and there is a wall to hide behind.
TEST(FightersUnderWay, DontHideFromWhomTheyHaveComeFor) {
    MapSource source = BoxLevel::Room();
    source.AddBox({-300, 100, 0}, {-280, 512, 200}, "wall");
    AddTo(source, {.kind = Kinds::Thug,
                   .options = {"hidden", "hostile"},
                   .keys = {{"side", "2"}, {"reaction_delay", "3"}},
                   .origin = {-200, 0, 30}});
    WalkedLevel level(source, Vector3{-200, 0, 30}, {400, 0, 25}, ItemIndex::Pistol);
    // He stays hidden for ten seconds first, so that Use alone brings him in.
    BoxLevel::RunSteps(10 * 60);
    Character& comer = *level.FindCharacter(Kinds::Thug);
    comer.Use(nullptr, nullptr);
    // Both are read straight after Use: he is still within his delay of 3, when he has an enemy
    // but doesn't yet act, and has no place to hide.
    EXPECT_TRUE(comer.reaction.isPending);
    EXPECT_FALSE(comer.hunt.place);
}

TEST(FightersUnderWay, TurnOnTheOpponentWhoBarsTheirWay) {
    MapSource source = BoxLevel::Room();
    AddTo(source, {.kind = Kinds::Thug,
                   .options = {"club"},
                   .keys = {{"side", "2"}, {"temperament", "5"}},
                   .origin = {-300, 0, 30}});
    source.AddEntity("bruiser", {-150, 0, 30}).keys.push_back({"side", "1"});
    WalkedLevel level(source, Vector3{-200, 0, 30}, {400, 0, 25});
    Character& runner = *level.FindCharacter(Kinds::Thug);
    const Entity* companion = level.Find(Kinds::Bruiser);
    BoxLevel::RunSteps(60);
    MakeHostile(runner, level.Player());
    // The bruiser stands on the straight line to the player. Only the player was made his enemy,
    // so the change has to come from being barred, within four seconds.
    EXPECT_TRUE(BoxLevel::PlayUntil(4, [&] { return runner.enemy == companion; }));
}

// A wall hides his enemy from him on the way, which would make anybody else look for cover.
TEST(FightersUnderWay, DontHideOnAnErrand) {
    MapSource source = BoxLevel::Room();
    source.AddBox({-200, 100, 0}, {512, 120, 200}, "wall");
    source.AddEntity("walk_point", {450, 0, 30}).keys.push_back({"label", "bell"});
    AddTo(source, {.kind = Kinds::Thug,
                   .keys = {{"side", "2"}, {"temperament", "4"}, {"runs_to", "bell"}},
                   .origin = {-450, 0, 30}});
    WalkedLevel level(source, Vector3{-200, 0, 30}, {-450, 400, 25}, ItemIndex::Pistol);
    Character& runner = *level.FindCharacter(Kinds::Thug);
    BoxLevel::RunSteps(10 * 60);
    MakeHostile(runner, level.Player());
    // His target comes from the key runs_to and not from the test. The wall begins to cut the line
    // to the enemy when he has got to about x = -117, and he has to go on to 150.
    runner.enemy = &level.Player();
    for (int i = 0; i < 4 * 60; ++i) {
        // Awareness is stepped by hand before each step, so that he gets the chance to choose a
        // cover every time; a single place chosen on the way fails the test.
        StepAwareness();
        BoxLevel::RunSteps(1);
        ASSERT_FALSE(runner.hunt.place);
    }
    EXPECT_GT(runner.position.x, 150);
}

TEST(FightersUnderWay, RunForTheBellAlsoWhenAComradeTellsThem) {
    KindLevel level({{.kind = Kinds::Thug, .keys = {{"side", "2"}}, .origin = {0, 0, 30}},
                     {.kind = Kinds::Scout, .keys = {{"side", "2"}, {"runs_to", "bell"}}, .origin = {-100, 0, 30}},
                     {.kind = Kinds::Relay, .keys = {{"label", "bell"}}, .origin = {-450, 0, 30}}});
    PlayerEntity& player = level.PlacePlayer({400, 0, 25});
    Character& comrade = *level.FindCharacter(Kinds::Thug);
    Character& runner = *level.FindCharacter(Kinds::Scout);
    MakeHostile(comrade, player);
    // One look at the pair is enough to pass on the quarrel. No time runs before the check, so the
    // target must be set within the call. The 100 is how far apart they stand.
    EvaluatePair(comrade, runner, 100);
    EXPECT_EQ(runner.walk.target, level.Find(Kinds::Relay));
}

TEST(FightersUnderWay, AllFireAtThePlayerAtOnce) {
    MapSource source = BoxLevel::Room();
    for (const float y : {-260.0f, -130.0f, 0.0f, 130.0f, 260.0f}) {
        AddTo(source,
              {.kind = Kinds::Soldier, .options = {"machine_pistol"}, .keys = {{"side", "2"}}, .origin = {0, y, 30}});
    }
    WalkedLevel level(source, Vector3{0, 0, 30}, {-400, 0, 25});
    PlayerEntity& player = level.Player();
    player.health = 100000;
    BoxLevel::RunSteps(60);
    // Each has his enemy from the first moment, so who fires when isn't blurred by who has noticed
    // the player.
    Relations().ForEachParticipant([&](Character& soldier) { MakeHostile(soldier, player); });
    int manyAtOnce = 0, most = 0;
    for (int tenth = 0; tenth < 150; ++tenth) {
        BoxLevel::Play(0.1f);
        int firing = 0;
        Relations().ForEachParticipant([&](const Character& soldier) { firing += HasFiredWithin(soldier, 0.3f); });
        // Counts the tenths of a second in which more than two have fired lately. Over 75 of 150
        // means more than half of the fifteen seconds, and at some time it must be all five.
        manyAtOnce += firing > 2;
        most = std::max(most, firing);
    }
    EXPECT_GT(manyAtOnce, 75);
    EXPECT_EQ(most, 5);
}

// A wall with two doors: his comrade fights in the nearer one.
TEST(FightersUnderWay, ComeByAnotherDoorThanThoseBeforeThem) {
    MapSource source = BoxLevel::Room();
    // Leaves gaps from -340 to -260 and from 180 to 260. The second guard starts at y = 100, much
    // nearer to the upper one, where the first stands.
    source.AddBox({0, -512, 0}, {16, -340, 200}, "wall");
    source.AddBox({0, -260, 0}, {16, 180, 200}, "wall");
    source.AddBox({0, 260, 0}, {16, 512, 200}, "wall");
    for (const Vector3 place : {Vector3{-20, 220, 30}, Vector3{-300, 100, 30}}) {
        AddTo(source, {.kind = Kinds::Guard, .keys = {{"side", "2"}, {"temperament", "4"}}, .origin = place});
    }
    WalkedLevel level(source, Vector3{-300, 100, 30}, {350, -20, 25});
    level.Player().health = 10000;
    Character& first = *level.FindCharacter(Kinds::Guard);
    Character& second = *level.FindCharacter(Kinds::Guard, &first);
    BoxLevel::RunSteps(4 * 60);
    // Keeps the first from moving out of his doorway, so that it stays taken.
    first.SetThinkDue(60);
    for (Character* guard : {&first, &second}) {
        MakeHostile(*guard, level.Player());
        guard->enemy = &level.Player();
    }
    // Ends as he gets to the wall, where his y tells which door he took: below -200 is only the
    // far one.
    BoxLevel::PlayUntil(15, [&] { return second.position.x >= 0; });
    EXPECT_LT(second.position.y, -200);
}

// Through a slit, too narrow for a shot, he sees an enemy to whom no way leads.
TEST(FightersUnderWay, DontRunInAndOutOfCover) {
    MapSource source = BoxLevel::Room();
    // Together with the next box this leaves a slit from 65 to 71 across the whole room. They see
    // each other through it, but nobody can walk through.
    source.AddBox({200, -512, 0}, {216, 512, 65}, "wall");
    source.AddBox({200, -512, 71}, {216, 512, 256}, "wall");
    source.AddBox({0, 40, 0}, {16, 300, 200}, "wall");
    AddTo(source, {.kind = Kinds::Thug, .keys = {{"side", "2"}, {"temperament", "4"}}, .origin = {-80, 0, 30}});
    WalkedLevel level(source, Vector3{-80, 0, 30}, {450, 0, 25});
    level.Player().eyeHeight = 43; // level with his
    Character& fighter = *level.FindCharacter(Kinds::Thug);
    BoxLevel::RunSteps(4 * 60);
    MakeHostile(fighter, level.Player());
    int stepsInCover = 0;
    for (int i = 0; i < 8 * 60; ++i) {
        BoxLevel::Play(StepSeconds);
        // Counts the steps in which he keeps to cover. Five of eight seconds leave time to get
        // there, but not to come out again and again.
        stepsInCover += fighter.hunt.takesCover;
    }
    EXPECT_GT(stepsInCover, 5 * 60);
}

// Steps lead down into a basin between him and his enemy.
TEST(FightersUnderWay, StayOutOfDeepWater) {
    MapSource source;
    source.AddRoom({0, 0, -128}, {1000, 200, 200}, "wall");
    source.AddBox({0, 0, -128}, {300, 200, 0}, "floor");
    source.AddBox({700, 0, -128}, {1000, 200, 0}, "floor");
    for (float step = 0; step < 8; ++step) {
        // Each step is 16 lower than the last, with tops at -15, -31 and so on to -127, and the
        // water stands at -8. It is 7 deep on the first step and 23 on the second, so he may wet
        // his feet but must stop soon.
        source.AddBox({300 + 24 * step, 0, -128}, {324 + 24 * step, 200, -16 * (step + 1) + 1}, "floor");
        source.AddBox({676 - 24 * step, 0, -128}, {700 - 24 * step, 200, -16 * (step + 1) + 1}, "floor");
    }
    source.AddBox({300, 0, -127}, {700, 200, -8}, "water", ContentFlag::Water);
    AddTo(source, {.kind = Kinds::Thug, .options = {"club"}, .keys = {{"side", "2"}}, .origin = {100, 100, 30}});
    WalkedLevel level(source, Vector3{100, 100, 30}, {900, 100, 25});
    PlayerEntity& player = level.Player();
    player.health = 10000;
    Character& fighter = *level.FindCharacter(Kinds::Thug);
    MakeHostile(fighter, player);
    for (int i = 0; i < 10 * 60; ++i) {
        BoxLevel::Play(StepSeconds);
        ASSERT_LT(fighter.liquid.level, 2);
    }
    // The hop is only there to be filled in; what counts is that neither way of asking finds a
    // route, though both shores have floor to walk on.
    NavNextHop hop; // nor does he choose a cover beyond it, or run down to its edge again
    EXPECT_EQ(Navigation().RouteToNode(fighter, *Navigation().FindNearestNode(player), hop), RouteResult::None);
    EXPECT_EQ(Navigation().RouteToEntity(fighter, player, hop), RouteResult::None);
}

// He comes down on a ramp that leads into it, and his employer is beyond.
TEST(FightersUnderWay, FollowNobodyIntoLava) {
    MapSource source;
    source.AddRoom({0, 0, -128}, {800, 200, 300}, "wall");
    source.AddBox({600, 0, -128}, {800, 200, 0}, "floor");
    // The reference is good only until the next brush is added, as that may move the whole list,
    // so the sides are filled in at once.
    SourceBrush& ramp = source.World().brushes.emplace_back();
    for (const SourcePlane& plane : WedgeShape({{0, 0, -128}, {300, 200, 64}}, {-1, 0, 0}))
        ramp.sides.push_back({plane, {"floor"}});
    source.AddBox({0, 0, -127}, {600, 200, -64}, "lava", ContentFlag::Lava);
    source.AddEntity("thug", {30, 100, 120}).keys.push_back({"side", "1"});
    WalkedLevel level(source, std::vector<NavNode>{}, {700, 100, 25});
    Character& companion = *level.FindCharacter(Kinds::Thug);
    BoxLevel::RunSteps(30);
    companion.leader = &level.Player();
    // Dropped over the middle of the ramp, where the ground is at -32. The lava's surface at -64
    // is 50 units further down the slope, so a slide or a few steps would be enough.
    companion.position = {150, 100, 200};
    // He was moved by hand and is in the air now; without this he would still count as standing
    // where he was.
    companion.standingOn = nullptr;
    for (int i = 0; i < 6 * 60; ++i) {
        BoxLevel::RunSteps(1);
        ASSERT_EQ(companion.liquid.level, LiquidLevel::Dry);
    }
}

TEST(FightersUnderWay, DrownOnlyUnderWater) {
    for (const bool isDeep : {false, true}) {
        MapSource source = BoxLevel::Room();
        // A standing man's origin is some 24 above the floor. Water of 40 leaves his head out,
        // water of 150 covers him.
        source.AddBox({-512, -512, 0}, {512, 512, isDeep ? 150.0f : 40.0f}, "water", ContentFlag::Water);
        source.AddEntity("thug", {0, 0, 30});
        WalkedLevel level(source, std::vector<NavNode>{}, {400, 400, 200});
        const Entity& thug = *level.Find(Kinds::Thug);
        BoxLevel::RunSteps(18 * 60);
        EXPECT_EQ(thug.health < thug.maxHealth, isDeep);
    }
}

// After twelve seconds. But whom the story needs comes ashore then.
TEST(FightersUnderWay, DrownUnlessTheyAreNeeded) {
    struct Case {
        const char *name, *side;
        bool isNeeded;
    };
    // Only the last is needed. The others show that neither a name on side 2 nor side 1 without a
    // name is enough.
    for (const Case& each :
         {Case{"", "2", false}, {"cellarerfinch", "2", false}, {"", "1", false}, {"riggerdunn", "1", true}}) {
        SCOPED_TRACE(testing::Message() << each.name << " of side " << each.side);
        MapSource source;
        source.AddRoom({0, 0, -128}, {800, 400, 200}, "wall");
        source.AddBox({400, 0, -128}, {800, 400, 0}, "floor");
        source.AddBox({0, 0, -127}, {400, 400, -8}, "water", ContentFlag::Water);
        AddTo(source, {.kind = Kinds::Thug,
                       .keys = {{"side", each.side}, {"name", each.name}, {"health", "50"}},
                       .origin = {200, 200, -98}});
        WalkedLevel level(source, Vector3{600, 200, 30}, {700, 200, 25});
        Character& swimmer = *level.FindCharacter(Kinds::Thug);
        BoxLevel::RunSteps(11 * 60);
        // Eleven seconds under water cost nothing yet, so the harm begins only after the twelfth.
        EXPECT_EQ(swimmer.health, swimmer.maxHealth);
        EXPECT_EQ(swimmer.liquid.level, LiquidLevel::Under);
        swimmer.enemy = Player(); // as of those who fear his weapon
        BoxLevel::RunSteps(14 * 60);
        EXPECT_EQ(swimmer.IsAlive(), each.isNeeded);
        // The bottom is at -128 and the bank at 0, so a height above 0 means that he got out.
        // Whoever drowned stays below it.
        EXPECT_EQ(swimmer.position.z > 0, each.isNeeded);
    }
}

// Off a ledge that is little higher than a man.
TEST(FightersUnderWay, DontStepOntoHeads) {
    MapSource source = BoxLevel::Room();
    source.World().brushes.push_back(SourceBrush::Box({-512, -512, 0}, {0, 512, 64}, {"wall"}));
    for (const Vector3 place : {Vector3{-20, 0, 94}, {24, 0, 30}})
        source.AddEntity("thug", place);
    WalkedLevel level(source, std::vector<NavNode>{}, {300, 0, 25});
    Character& walker = *level.FindCharacter(Kinds::Thug);
    const Entity& below = *level.Find(Kinds::Thug, &walker);
    BoxLevel::RunSteps(60);
    for (int step = 0; step < 20; ++step) {
        // Each call moves him by up to 8, with no time in between. From -20 the second would bring
        // him to -4, only 28 from the man at 24, where their boxes would overlap seen from above.
        MoveTowardEntity(walker, level.Player(), 8);
        const Vector3 apart = walker.position - below.position;
        // Boxes are 32 wide, so one of the two distances has to be at least that for him to be
        // clear of the other's head.
        EXPECT_TRUE(std::fabs(apart.x) >= 32 || std::fabs(apart.y) >= 32) << apart.x << ' ' << apart.y;
    }
}

// To where they saw him last, and home from there.
TEST(FightersUnderWay, GoToLookForWhoeverHasGotAway) {
    MapSource source;
    source.AddRoom({0, 0, 0}, {1600, 400, 160}, "wall");
    source.AddRoom({0, 416, 0}, {1600, 800, 160}, "wall");
    source.AddEntity("thug", {100, 200, 30}).keys.push_back({"side", "2"});
    WalkedLevel level(source, Vector3{100, 200, 30}, {900, 200, 25});
    PlayerEntity& player = level.Player();
    player.health = 10000;
    Character& hunter = *level.FindCharacter(Kinds::Thug);
    MakeHostile(hunter, player);
    BoxLevel::Play(2);
    ASSERT_EQ(hunter.enemy, &player);

    player.position = {900, 600, 25}; // behind the wall
    // Needed after a change of position by hand, so that traces find the player in the other room
    // and not where he was.
    Collision().LinkEntity(player);
    // Larger than any distance in these rooms, so the first second replaces it. It keeps the
    // closest approach to the last place where he was seen, since he must have been there before
    // he turned back.
    float nearest = 9999;
    for (int second = 0; second < 40; ++second) {
        BoxLevel::Play(1);
        nearest = std::min(nearest, Distance(hunter.position, {900, 200, 25}));
    }
    EXPECT_LT(nearest, 160);
    EXPECT_FALSE(hunter.enemy);
    EXPECT_LT(Distance(hunter.position, {100, 200, 25}), 300);
}

TEST(FightersUnderWay, GoHomeWhenSomebodyElseKillsWhomTheyHunt) {
    KindLevel level({{.kind = Kinds::Thug, .keys = {{"side", "2"}}, .origin = {-300, 0, 30}},
                     {.kind = Kinds::Bruiser, .keys = {{"side", "1"}}, .origin = {300, 0, 30}}});
    level.RunSeconds(0.5f);
    Character& hunter = *level.FindCharacter(Kinds::Thug);
    Entity& hunted = *level.Find(Kinds::Bruiser);
    // Moved away from -300, where his home is, so that there is a way to go back.
    hunter.position.x = 100;
    Collision().LinkEntity(hunter);
    // Set as in the middle of a hunt from cover, without an enemy. The damage names no attacker,
    // so he gets nobody new to fight.
    hunter.hunt.whom = &hunted;
    hunter.hunt.takesCover = true;
    Damage().ApplyDamage(hunted, {.damage = 1000});
    level.RunSeconds(0.3f);
    // If there were no home, an unset target would equal it and the check below would pass for
    // nothing.
    ASSERT_TRUE(hunter.home);
    EXPECT_EQ(hunter.walk.target, hunter.home);
}

} // namespace
