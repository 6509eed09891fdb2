/*
 * Plays out the life of a companion: he follows the player between levels and through them, bears
 * some mistakes, turns on him for others, fights beside him and takes orders. CompanionTest starts
 * with one who has already joined, and its tests hurt, move or command him and let time run before
 * they look at his leader, enemy or place. The later tests build maps from boxes and use
 * ExpectToFollow, which surveys a map for its ways first and then lets the companion walk it.
 * Saving and loading comes up in between, since orders and places must survive it.
 */
#include "characters/decisions/NavigationGoals.h"
#include "characters/markers/PlacesToGo.h"
#include "characters/quarrels/CharacterQuarrels.h"
#include "characters/quarrels/Fighting.h"
#include "combat/damage/DamageSystem.h"
#include "combat/shots/ShotSystem.h"
#include "entities/Character.h"
#include "entities/CompanionRecord.h"
#include "entities/GameState.h"
#include "entities/HudEvent.h"
#include "entities/ItemIndex.h"
#include "entities/Kinds.h"
#include "entities/PlayerRecord.h"
#include "game/flow/PlayerPlacement.h"
#include "objects/movers/DoorMover.h"
#include "objects/movers/Lift.h"
#include "player/CommandWords.h"
#include "player/PlayerCommands.h"
#include "player/PlayerEntity.h"
#include "story/StoryTalk.h"
#include "support/KindLevel.h"
#include "support/WalkedLevel.h"
#include "wayfinder/NavGraphBuilder.h"
#include "world/CharacterRelations.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"
#include "world/navigation/NavigationGraph.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"
#include "world/speech/Occasions.h"

#include <gtest/gtest.h>

namespace {

// Somebody who follows the player.
struct CompanionTest : testing::Test {
    KindLevel level{{{.kind = Kinds::Bruiser,
                      .keys = {{"side", "1"}, {"wears", "3"}, {"angle", "180"}, {"runs_to", "bell"}},
                      .origin = {0, 0, 30}},
                     {.kind = Kinds::PlayerStart, .origin = {400, 0, 30}}}};
    PlayerEntity& player = level.Player();
    Character& companion = *level.FindCharacter(Kinds::Bruiser);

    // The player is placed and the level runs for half a second before he joins. Both JoinPlayer
    // and the leader are needed: further down, a leader alone doesn't make him travel along.
    CompanionTest() {
        level.PlacePlayer({0, -100, 25});
        level.RunSeconds(0.5f);
        JoinPlayer(companion);
        companion.leader = &player;
    }
};

TEST_F(CompanionTest, ComesAlongAndFollowsThePlayer) {
    companion.health = 55;
    auto companions = LeaveLevel(player, true);
    ASSERT_EQ(companions[0], &companion);
    // The record has to be taken before Free, since it is all that is left of him in the next
    // level. His health of 55 must come back out of it, not the full 200.
    CompanionRecord record(companion);
    World().Free(companion);
    EXPECT_FALSE(level.Find(Kinds::Bruiser));

    EnterLevel("", player, {MakeCompanion(record)});
    Character* arrived = level.FindCharacter(Kinds::Bruiser);
    ASSERT_TRUE(arrived);
    EXPECT_EQ(arrived->health, 55);
    EXPECT_EQ(arrived->maxHealth, 200);
    EXPECT_EQ(arrived->leader, &player);
    EXPECT_EQ(CountCompanions(), 1);
    const Relation* relation = Relations().FindRelation(*arrived, player);
    ASSERT_TRUE(relation);
    EXPECT_EQ(relation->state, RelationState::Allied);

    player.position = {-200, 0, 25};
    level.RunSeconds(5);
    EXPECT_LT(Distance(arrived->position, player.position), 250);

    KindLevel::SaveAndLoad();
    // He is looked up anew because the load has rebuilt the level. He was spawned to run to
    // "bell", and that must be forgotten after the journey.
    EXPECT_EQ(level.FindCharacter(Kinds::Bruiser)->plan.alarmLabel, ""); // the bell of this map is another one
}

TEST_F(CompanionTest, StaysOneHoweverFarTheyTravel) {
    // The second round starts from somebody who was himself made from a record, so anything lost
    // on the first journey shows up here.
    for (int travel = 0; travel < 2; ++travel) {
        Character* follower = LeaveLevel(player, true)[0];
        ASSERT_TRUE(follower);
        const CompanionRecord record(*follower);
        World().Free(*follower);
        EnterLevel("", player, {MakeCompanion(record)});
        EXPECT_EQ(CountCompanions(), 1);
    }
}

TEST_F(CompanionTest, StaysAtHomeWhenHeOnlySeesThePlayerOff) {
    // LeavePlayer ends the alliance, and setting the leader again leaves him walking behind the
    // player without belonging to him. LeaveLevel must then give an empty first place.
    LeavePlayer(companion);
    companion.leader = &player;
    EXPECT_FALSE(LeaveLevel(player, true)[0]);
}

TEST_F(CompanionTest, StillFollowsWhenThePlayerComesBack) {
    // With false he stays behind in the level instead of being handed over, so EnterLevel gets no
    // companions and must still count the one who is there.
    LeaveLevel(player, false); // to a trader, say
    EnterLevel("", player, {});
    EXPECT_EQ(CountCompanions(), 1);
}

TEST_F(CompanionTest, StaysWhereHeIsInCompany) {
    level.PlacePlayer({0, -100, 25}, ItemIndex::Pistol);
    // The player stands 100 units away and looks along y, straight at the companion, with a pistol
    // in his hand. That mustn't make him step back or walk about.
    player.Record().lookAngles.y = 90;
    const Vector3 before = companion.position;
    level.RunSeconds(4);
    EXPECT_LT(Distance(companion.position, before), 1);
}

// The second one turns it against him, and a heavy hit at once. But in a fight it only complains.
TEST_F(CompanionTest, BearsOneMistake) {
    // The 1.1 seconds keep two hits apart. Without them the second would belong to the same burst
    // and be forgiven with the first.
    const auto bears = [&](float damage) {
        companion.TakeHurt(&player, damage);
        level.RunSeconds(1.1f);
        return Follows(companion, player);
    };
    Relations().CreateRecord(companion, player); // they know each other
    Character& robber =
        *ToCharacter(level.Spawn({.kind = Kinds::Thug, .keys = {{"side", "2"}}, .origin = {300, 0, 30}}));
    // Three hits in a fight mustn't use up the one mistake he bears. That shows below, where the
    // first hit in peace is still forgiven and the next isn't.
    for (int hit = 0; hit < 3; ++hit) {
        // The enemy is set again before each hit, so that every one of them falls into a fight.
        companion.enemy = &robber;
        EXPECT_TRUE(bears(30));
    }
    World().Free(robber);
    companion.enemy = nullptr;
    EXPECT_TRUE(bears(30));
    EXPECT_FALSE(bears(30));
    EXPECT_EQ(companion.enemy, &player);
}

// The pellets of a shot and the bullets of a burst are one mistake, the next burst isn't.
TEST_F(CompanionTest, ForgivesOneBurst) {
    Relations().CreateRecord(companion, player); // they know each other
    // One burst is 16 bullets at 0.1 seconds apart with two hits each, so 32 hits in 1.6 seconds
    // count as one mistake. After the last bullet 1.1 seconds pass, and that is enough to make the
    // second round a new one.
    for (bool isForgiven : {true, false}) {
        for (int bullet = 0; bullet < 16; ++bullet) {
            for (int hit = 0; hit < 2; ++hit)
                companion.TakeHurt(&player, 4);
            level.RunSeconds(0.1f);
        }
        EXPECT_EQ(Follows(companion, player), isForgiven);
        level.RunSeconds(1);
    }
}

// The last of them has just fallen, and there may be others.
TEST_F(CompanionTest, ForgivesStrayBulletsUntilTheFightIsOver) {
    Relations().CreateRecord(companion, player);
    Character& robber =
        *ToCharacter(level.Spawn({.kind = Kinds::Thug, .keys = {{"side", "2"}}, .origin = {300, 0, 30}}));
    robber.enemy = &player;
    level.RunSeconds(0.1f);
    Damage().ApplyDamage(robber, {.inflictor = &player, .attacker = &player, .damage = 1000});
    // The first three hits come 0.5, 1 and 1.5 seconds after the robber's death and are forgiven.
    // The next three are almost 7 seconds apart, the first about 8 seconds after it, and they cost
    // the player his companion.
    for (const float pause : {1.5f, 20.0f}) {
        for (int bullet = 0; bullet < 3; ++bullet) {
            level.RunSeconds(pause / 3);
            // Takes away whatever enemy he has found meanwhile, so that the fight just past is the
            // reason to forgive and not one of his own.
            companion.enemy = nullptr;
            companion.TakeHurt(&player, 4);
        }
        EXPECT_EQ(Follows(companion, player), pause < 10) << pause;
    }
}

// With a cry, and without another word.
TEST_F(CompanionTest, DoesntComplainOfTheShotThatKillsIt) {
    // This small hit gives him something to complain of. No time runs before the deadly one, so a
    // complaint could only come out after his death, and category 0 shows that none did.
    companion.TakeHurt(&player, 4);
    Damage().ApplyDamage(companion, {.inflictor = &player, .attacker = &player, .damage = 1000});
    level.RunSeconds(1);
    EXPECT_EQ(companion.voice.lastLine.category, 0);
}

TEST_F(CompanionTest, IsMissed) {
    int fallen = 0;
    // Counts the news for the whole test. The stranger's death by the player's hand follows the
    // companion's, and it mustn't be reported as a second loss.
    Game().hudEvents.Add([&](const HudEvent& event) { fallen += std::holds_alternative<News::CompanionFell>(event); });
    Entity& stranger = *level.Spawn({.kind = Kinds::Thug, .keys = {{"side", "2"}}, .origin = {600, 100, 30}});
    Damage().ApplyDamage(companion, {.inflictor = &stranger, .attacker = &stranger, .damage = 1000});
    Damage().ApplyDamage(stranger, {.inflictor = &player, .attacker = &player, .damage = 1000});
    EXPECT_EQ(fallen, 1);
}

TEST_F(CompanionTest, DoesntMindWhomElseThePlayerShoots) {
    Entity& stranger = *level.Spawn({.kind = Kinds::Thug, .origin = {100, 100, 30}});
    level.RunSeconds(0.5f);
    Damage().ApplyDamage(stranger, {.inflictor = &player, .attacker = &player, .damage = 4});
    level.RunSeconds(0.5f);
    EXPECT_FALSE(companion.enemy);
}

// Also if that one went for him with his club.
TEST_F(CompanionTest, LeavesAMurderer) {
    Character& townsman =
        *ToCharacter(level.Spawn({.kind = Kinds::Thug, .options = {"club"}, .origin = {100, 100, 30}}));
    // He joins by way of the story talk here, and the tests of hits above do without it. A hit of
    // 4 on the townsman leaves him loyal, the killing doesn't.
    StoryTalk(companion, player).Join();
    level.RunSeconds(0.5f);
    MakeHostile(townsman, player);
    townsman.enemy = &player;
    Damage().ApplyDamage(townsman, {.inflictor = &player, .attacker = &player, .damage = 4});
    level.RunSeconds(0.5f);
    EXPECT_EQ(companion.leader, &player);
    EXPECT_FALSE(companion.enemy);
    Damage().ApplyDamage(townsman, {.inflictor = &player, .attacker = &player, .damage = 1000});
    // No time has run since the killing: he leaves within ApplyDamage, not when he next thinks.
    EXPECT_FALSE(companion.leader);
    EXPECT_EQ(CountCompanions(), 0);
}

// A townsman goes for the player with his club.
TEST_F(CompanionTest, StandsByWhoIsBeatenUnlessHeHasShotFirst) {
    Character& townsman = *ToCharacter(level.Spawn(
        {.kind = Kinds::Thug, .options = {"club"}, .keys = {{"temperament", "4"}}, .origin = {100, 0, 30}}));
    StoryTalk(companion, player).Join();
    level.RunSeconds(0.5f);
    MakeHostile(townsman, player);
    StartChase(townsman, player);
    // Out of 100 the health is also the percentage: at 90 the player manages by himself, at 50 he
    // needs help. EvaluatePair has to come first, since the choice of an enemy rests on the
    // relations it updates.
    const auto takesSidesAt = [&](float health) {
        player.maxHealth = 100;
        player.health = health;
        EvaluatePair(companion, townsman, 100);
        return ChooseEnemyFromRelations(companion);
    };
    EXPECT_FALSE(takesSidesAt(90));
    EXPECT_TRUE(takesSidesAt(50));
    // The flag goes on the townsman's relation to the player, not on the companion's. The
    // companion still has to take it as a sign that the player began it.
    Relations().FindRelation(townsman, player)->flags |= RelationFlag::SawCrime;
    EXPECT_TRUE(takesSidesAt(50)); // now it is his own fight
    // With his own enemy gone, nothing but the player's need could bring him into the fight. He
    // refuses that now and gives up his leader as well.
    companion.enemy = nullptr;
    EXPECT_FALSE(takesSidesAt(50));
    EXPECT_FALSE(companion.leader);
    EXPECT_FALSE(companion.enemy);
}

TEST_F(CompanionTest, ShootsPastThePlayerWithoutHurtingHim) {
    const Entity& behind = *level.Spawn({.kind = Kinds::Thug, .keys = {{"side", "2"}}, .origin = {0, -200, 30}});
    const Vector3 before = player.position, around = companion.position;
    // The three cases are the player in the line of fire, the player in the very same place as the
    // shooter, and the player as the target. In the first two the bullet has to go through him and
    // hit the one at y -200.
    for (const auto& [place, isMeant] : {std::pair{before, false}, {around, false}, {before, true}}) {
        player.position = place;
        // The position was set by hand, so the collision world has to hear of it before the shot.
        Collision().LinkEntity(player);
        companion.enemy = isMeant ? &player : nullptr;
        const float health = player.health, healthBehind = behind.health, own = companion.health;
        Shots().FireBullet(companion, companion.position + Vector3{0, -12, 10}, {0, -1, 0}, {.damage = 20});
        EXPECT_EQ(player.health < health, isMeant);
        EXPECT_EQ(behind.health < healthBehind, !isMeant);
        EXPECT_EQ(companion.health, own);
    }
}

TEST_F(CompanionTest, IsSparedByThePlayersWeaponInOnePlaceWithHim) {
    const Entity& ahead = *level.Spawn({.kind = Kinds::Thug, .keys = {{"side", "2"}}, .origin = {0, 70, 30}});
    // Up to 20 units apart the two count as being in one place, and bullet and blow pass on to the
    // one at y 70. At 40 the companion is a target like others and stops them, so the one behind
    // him stays unhurt.
    for (float apart : {0.0f, 20.0f, 40.0f}) {
        const float health = companion.health, healthAhead = ahead.health;
        player.position = companion.position - Vector3{0, apart, 0};
        Collision().LinkEntity(player);
        Shots().FireBullet(player, player.position + Vector3{0, 12, 10}, {0, 1, 0}, {.damage = 5});
        Shots().StrikeAhead(player, player.position + Vector3{0, 12, 10}, {0, 1, 0}, 5, 0, DamageCause::MeleeStrike);
        EXPECT_EQ(companion.health < health, apart == 40);
        EXPECT_EQ(ahead.health < healthAhead, apart < 40);
    }
}

TEST_F(CompanionTest, CriesLikeAnEnemyWhenItFightsThePlayer) {
    companion.leader = nullptr;
    // Enough health to live through up to 15 seconds of attack, so that the fight doesn't end
    // before the cry.
    player.health = 10000;
    MakeHostile(companion, player);
    StartChase(companion, player);
    // The voice remembers just its last line, so this is asked after each second and not once at
    // the end.
    const auto hasCried = [&] { return companion.voice.lastLine.category == Occasion::Attack.plain.category; };
    for (int second = 0; second < 15 && !hasCried(); ++second)
        level.RunSeconds(1);
    EXPECT_TRUE(hasCried());
}

TEST_F(CompanionTest, FightsOnAfterPeaceWithSomebodyElse) {
    Character& thug = *ToCharacter(level.Spawn({.kind = Kinds::Thug, .origin = {200, 0, 30}}));
    companion.enemy = &thug;
    // Peace concerns the player here, so an enemy who has no part in it must stay.
    MakePeace(companion, player);
    EXPECT_EQ(companion.enemy, &thug);
}

TEST_F(CompanionTest, LeavesItsPlaceToOthersWhenItTurnsOnThePlayer) {
    ASSERT_EQ(CountCompanions(), 1);
    // One heavy hit of 50 is enough, without a first warning. The place is free as soon as he
    // turns, and his death afterwards mustn't count a second time and bring the number below 0.
    companion.TakeHurt(&player, 50);
    EXPECT_EQ(companion.enemy, &player);
    EXPECT_EQ(CountCompanions(), 0);
    Damage().ApplyDamage(companion, {.inflictor = &player, .attacker = &player, .damage = 1000});
    EXPECT_EQ(CountCompanions(), 0);
}

// Even if it looks the other way, or could also be sent to a door.
TEST_F(CompanionTest, AttacksWhomThePlayerPointsAt) {
    const Entity& stranger = *level.Spawn({.kind = Kinds::Thug, .keys = {{"side", "2"}}, .origin = {350, -100, 30}});
    level.RunSeconds(0.5f);
    // Angles of zero look along x, where the stranger stands level with the player at y -100. The
    // companion was spawned with an angle of 180 and faces the other way.
    player.Record().viewState.viewAngles = {};

    // The pointer to a member lets one loop try both permissions. isForStory is taken back after
    // each round, so the second one shows that isToAttack is enough by itself.
    for (bool Orders::*order : {&Orders::isForStory, &Orders::isToAttack}) {
        companion.enemy = nullptr;
        for (Character* each : {&companion, static_cast<Character*>(&player)})
            each->orders.*order = true;
        UserCommand command;
        // The same key in a friendly tone mustn't send him off. The tone of the last order
        // decides, so it is set before each command.
        player.orders.last.tone = Tone::Friendly;
        Commands().Execute(player, command, CommandWord::Interact);
        EXPECT_FALSE(companion.enemy);
        player.orders.last.tone = Tone::Order;
        Commands().Execute(player, command, CommandWord::Interact);
        EXPECT_EQ(companion.enemy, &stranger);
        for (Character* each : {&companion, static_cast<Character*>(&player)})
            each->orders.isForStory = false;
    }
    player.position = {0, 300, 25}; // out of their line of fire
    Collision().LinkEntity(player);
    for (int seconds = 0; seconds < 60 && stranger.health >= 100; ++seconds) // not every shot hits
        level.RunSeconds(1);
    EXPECT_LT(stranger.health, 100);
}

TEST_F(CompanionTest, MakesWayForOthersAlsoWhereItWaits) {
    const Entity& passer = *level.Spawn({.kind = Kinds::Thug, .keys = {{"side", "1"}}, .origin = {-100, 0, 30}});
    level.RunSeconds(0.5f);
    const Vector3 before = companion.position;
    // In the second round he has been told to wait on exactly this spot. He still has to step more
    // than 24 units aside, although his marker calls him back.
    for (bool waits : {false, true}) {
        companion.position = before;
        Collision().LinkEntity(companion);
        companion.orders.isToWait = waits;
        companion.orders.waitMarker = World().Create<WaitMarker>();
        companion.orders.waitMarker->position = before;
        MakeWay(companion, passer);
        level.RunSeconds(1);
        EXPECT_GT(Distance(companion.position, before), 24);
        level.RunSeconds(3);
    }
}

// Else it would run into the next fight, and never come back.
TEST_F(CompanionTest, KnowsItsPlaceAfterALoad) {
    companion.orders.isToWait = true;
    companion.orders.waitMarker = World().Create<WaitMarker>();
    KindLevel::SaveAndLoad();
    // The load makes new entities, so both he and the marker are looked up again. It isn't enough
    // that he has some marker: it must be the one that stands in the world.
    const Entity* marker = level.FindCharacter(Kinds::Bruiser)->orders.waitMarker;
    ASSERT_TRUE(marker);
    EXPECT_EQ(marker, level.Find(WaitMarker::Kind));
}

TEST_F(CompanionTest, MakesWayOnItsRoundAndGoesOn) {
    const Entity& point =
        *level.Spawn({.kind = Kinds::PatrolPoint, .keys = {{"label", "round"}}, .origin = {300, -300, 30}});
    Character& guard = *ToCharacter(
        level.Spawn({.kind = Kinds::Thug, .keys = {{"side", "1"}, {"target", "round"}}, .origin = {-200, -300, 30}}));
    level.RunSeconds(4);
    // He is already on his way to the point when he is asked to step aside, else the last check
    // would say nothing about going on.
    ASSERT_EQ(guard.walk.target, &point);
    MakeWay(guard, companion);
    const Vector3 before = guard.position;
    level.RunSeconds(1);
    EXPECT_GT(Distance(guard.position, before), 24);
    level.RunSeconds(3);
    EXPECT_EQ(guard.walk.target, &point);
}

// Sergeant Holt lays his charge at a door while the player walks away.
TEST_F(CompanionTest, EndsItsWorkBeforeItFollows) {
    level.RunSeconds(0.5f);
    // The role starts before the player moves 600 units off. That distance would call him after
    // the player, but the role has to be over first.
    StartRole(companion, MoveRole::StoryCrouch);
    player.position = companion.position + Vector3{600, 0, 0};
    Collision().LinkEntity(player);
    level.RunSeconds(1);
    EXPECT_TRUE(PlaysRole(companion, MoveRole::StoryCrouch));
}

// A companion at one end of a level, and the player at the other.
void ExpectToFollow(MapSource source, Vector3 start, Vector3 goal) {
    source.AddEntity("bruiser", start).keys.push_back({"side", "1"});
    std::vector<NavNode> ways;
    {
        BoxLevel surveyed(source);
        World().SpawnMapEntities(surveyed.map.entityText);
        ways = BuildNavGraph({start});
    }
    WalkedLevel level(source, std::move(ways), goal);
    PlayerEntity& player = level.Player();
    Character& companion = *level.FindCharacter(Kinds::Bruiser);
    companion.leader = &player;
    // Fifteen seconds at 60 steps a second. He needn't reach the player, just come within 250
    // units, which none of the starts below is.
    BoxLevel::RunSteps(15 * 60);
    EXPECT_LT(Distance(companion.position, player.position), 250);
}

// Between two rooms. It opens by itself, and closes again.
MapSource RoomsWithADoor() {
    MapSource source;
    source.AddRoom({0, 0, 0}, {800, 400, 160}, "wall");
    // Two pieces of wall leave a doorway 80 units wide, from y 160 to 240, and the leaf of the
    // door fills it.
    source.AddBox({400, 0, 0}, {416, 160, 160}, "wall");
    source.AddBox({400, 240, 0}, {416, 400, 160}, "wall");
    SourceEntity& door = source.AddEntity("sliding_door", {});
    door.keys.push_back({"angle", "90"});
    door.brushes.push_back(SourceBrush::Box({404, 160, 0}, {412, 240, 160}, SideLook{"wall"}));
    return source;
}

TEST(Companion, FollowsThroughADoor) {
    // The goal is off to the side on purpose. A straight line to it meets the wall at x 400 with y
    // 140, short of the doorway that starts at 160, so he has to take the way round through the
    // door.
    ExpectToFollow(RoomsWithADoor(), {100, 200, 30}, {700, 80, 25});
}

TEST(Navigation, ADoorThatOpensIsNoBarrier) {
    MapSource source = RoomsWithADoor();
    source.AddEntity("bruiser", {200, 200, 30});
    WalkedLevel level(source, Vector3{200, 200, 30}, {700, 80, 25});
    Entity& walker = *World().FindByKind(Kinds::Bruiser);
    BoxLevel::RunSteps(30);
    NavNextHop hop;
    ASSERT_EQ(Navigation().RouteToEntity(walker, level.Player(), hop), RouteResult::Graph);
    NavNode behindTheDoor;
    behindTheDoor.position = {500, 200, 25};
    // Reports the far side of the door as blocked, as if he had just run against the leaf. The
    // route has to stay in the graph, since a closed door here will open for him.
    Navigation().NoticeBarrier(walker, behindTheDoor);
    EXPECT_EQ(Navigation().RouteToEntity(walker, level.Player(), hop), RouteResult::Graph);
}

TEST(Companion, WaitsUntilTheWaterRises) {
    // The same wait order is given twice. On dry ground he must stay in spite of his leader, and
    // with water 40 deep in his half of the room he must go.
    for (const float depth : {0.0f, 40.0f}) {
        MapSource source;
        source.AddRoom({0, 0, 0}, {1000, 400, 160}, "wall");
        if (depth > 0) source.AddBox({0, 0, 0}, {400, 400, depth}, "water", ContentFlag::Water);
        source.AddEntity("bruiser", {100, 200, 30}).keys.push_back({"side", "1"});
        WalkedLevel level(source, Vector3{100, 200, 30}, {900, 200, 25});
        PlayerEntity& player = level.Player();
        Character& companion = *level.FindCharacter(Kinds::Bruiser);
        companion.leader = &player;
        companion.orders.isToWait = true;
        BoxLevel::RunSteps(15 * 60);
        EXPECT_EQ(Distance(companion.position, player.position) < 250, depth > 0);
    }
}

// Gates look open to who makes the graph, and so does the place of an open door's leaf.
TEST(Companion, GoesRoundByTheOtherDoorwayWhenSomethingFillsTheFirst) {
    struct Obstacle {
        std::string kind, label, options;
        SourceBrush brush;
    };
    const SideLook wall{"wall"};
    // The lift is a leaf that nobody calls, and it shuts the doorway. The door starts along x
    // beside it. Both have a wait of -1.
    for (const Obstacle& each :
         {Obstacle{"lift", "gate", "0", SourceBrush::Box({404, 160, 0}, {412, 240, 160}, wall)},
          Obstacle{"turning_door", "", std::to_string(DoorOption::Forceful),
                   SourceBrush::Box({408, 156, 0}, {488, 164, 160}, wall)}}) { // opens into the doorway
        SCOPED_TRACE(each.kind);
        MapSource source;
        source.AddRoom({0, 0, 0}, {800, 900, 160}, "wall");
        source.AddBox({400, 0, 0}, {416, 160, 160}, "wall");
        // This wall ends at y 780 in a room that goes on to 900, and that leaves the second
        // doorway.
        source.AddBox({400, 240, 0}, {416, 780, 160}, "wall");
        SourceEntity& obstacle = source.AddEntity(each.kind, {408, 160, 0});
        obstacle.keys.insert(obstacle.keys.end(), {{"label", each.label}, {"options", each.options}, {"wait", "-1"}});
        obstacle.brushes.push_back(each.brush);
        ExpectToFollow(source, {100, 200, 30}, {700, 80, 25});
    }
}

TEST(Companion, LeapsOverAPit) {
    MapSource source;
    source.AddRoom({0, 0, -200}, {1000, 256, 200}, "wall");
    // Two floors at height 0 leave a gap 80 units wide, from x 450 to 530, over the whole breadth
    // of the room. Lava lies 150 units below, so there is no way round and none through.
    source.AddBox({0, 0, -200}, {450, 256, 0}, "floor");
    source.AddBox({450, 0, -200}, {530, 256, -150}, "lava", ContentFlag::Lava);
    source.AddBox({530, 0, -200}, {1000, 256, 0}, "floor");
    ExpectToFollow(source, {100, 128, 30}, {900, 128, 25});
}

// Two floors with a lift between them that runs by itself, or for whoever presses a button on his floor.
MapSource FloorsWithALift(bool hasButtons) {
    MapSource source;
    // Adds a point entity at the corner when no size is given. With a size it adds a box there,
    // and the entity's own position stays at zero.
    auto add = [&](const char* kind, std::vector<std::pair<std::string, std::string>> keys, Vector3 corner,
                   Vector3 size = {}) {
        SourceEntity& entity = source.AddEntity(kind, size == ZeroVector ? corner : Vector3{});
        entity.keys.insert(entity.keys.end(), keys.begin(), keys.end());
        if (size != ZeroVector) entity.brushes.push_back(SourceBrush::Box(corner, corner + size, SideLook{"plate"}));
    };
    source.AddRoom({0, 0, 0}, {800, 400, 400}, "wall");
    source.AddBox({400, 0, 160}, {800, 400, 176}, "floor");
    const char* wait = hasButtons ? "-1" : "2";
    const char* const name = hasButtons ? "lift" : "";
    // The markers are corners for the plate, not its top. It is 8 high, so at the upper marker's
    // 168 its top is at 176, level with the upper floor.
    add("lift", {{"label", name}, {"target", "low"}, {"options", std::to_string(hasButtons ? LiftOption::Toggle : 0)}},
        {300, 150, 1}, {96, 96, 8});
    add("marker", {{"label", "low"}, {"target", "high"}, {"wait", wait}}, {300, 150, 1});
    add("marker", {{"label", "high"}, {"target", "low"}, {"wait", wait}}, {300, 150, 168});
    if (!hasButtons) return source;
    // Both switches hang 40 units above the floor they belong to, 0 and 176, so that he can call
    // the lift from either side.
    for (Vector3 corner : {Vector3{320, 380, 40}, {440, 380, 216}})
        add("wall_switch", {{"target", name}, {"wait", "1"}}, corner, {16, 8, 16});
    return source;
}

TEST(Companion, RidesLiftsUpAndDown) {
    for (bool hasButtons : {false, true}) {
        SCOPED_TRACE(hasButtons ? "with buttons" : "runs by itself");
        // Heights follow the floors: 201 and 206 are the usual 25 and 30 above the upper floor at
        // 176.
        ExpectToFollow(FloorsWithALift(hasButtons), {100, 200, 30}, {700, 80, 201});
        ExpectToFollow(FloorsWithALift(hasButtons), {700, 80, 206}, {100, 200, 25});
    }
}

// He gets through soon, whoever it is.
TEST(People, WhoStandInADoorwayMakeWay) {
    struct Case {
        const char* kind;
        bool isCompanion, isLoaded;
    };
    for (const Case& each : {Case{"bruiser", false, false},
                             {"bystander", false, false},
                             {"bystander", false, true},
                             {"bruiser", true, false}}) {
        SCOPED_TRACE(testing::Message() << each.kind << " " << each.isCompanion);
        MapSource source;
        source.AddRoom({0, 0, 0}, {800, 400, 160}, "wall");
        source.AddBox({400, 0, 0}, {416, 168, 160}, "wall");
        // The doorway is 64 units wide, from y 168 to 232, and the person stands in its middle,
        // right in the player's path.
        source.AddBox({400, 232, 0}, {416, 400, 160}, "wall");
        source.AddEntity(each.kind, {408, 200, 30}).keys.push_back({"side", "1"});
        WalkedLevel level(source, Vector3{100, 200, 30}, {300, 200, 25});
        PlayerEntity& player = level.Player();
        BoxLevel::RunSteps(30);
        // He becomes the leader after the first half second, when the person has settled in the
        // doorway.
        if (each.isCompanion) level.FindCharacter(Kinds::Bruiser)->leader = &player;
        UserCommand ahead{.duration = 1.0f / 60, .forwardMove = 200};
        // Walks straight ahead for five seconds at most. Whoever doesn't make way holds him at the
        // door, and he falls short of 600.
        for (int i = 0; i < 5 * 60 && player.position.x < 600; ++i) {
            player.RunCommand(ahead);
            BoxLevel::RunSteps(1);
        }
        EXPECT_GE(player.position.x, 600);
        // A companion goes on after the player, so he has no place in the doorway to return to.
        if (each.isCompanion) continue;
        if (each.isLoaded) KindLevel::SaveAndLoad();
        BoxLevel::RunSteps(8 * 60);
        // Looked up after the load and by kind, because the person from before may have been
        // replaced by it.
        const Entity& doorkeeper =
            *World().FindByKind(each.kind == std::string_view("bruiser") ? Kinds::Bruiser : Kinds::Bystander);
        EXPECT_LT(Distance(doorkeeper.position, {408, 200, 24}), 20); // and goes back to his place, as he stood there
        EXPECT_LT(std::fabs(GameMath::AngleDelta(doorkeeper.eulerAngles.y, 0)), 30);
    }
}

} // namespace
