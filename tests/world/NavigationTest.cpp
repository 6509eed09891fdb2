/*
 * Builds waypoint graphs by hand and from small brush levels and checks that they lead where
 * somebody can walk. Row supplies the hand-made nodes for NavNodeSet, which adds the distances,
 * and for the round trip through the graph file. The other tests put up a level first, because
 * BuildNavGraph gets only starting points and surveys the level in place. Its nodes are then given
 * to the shared Navigation(), followed hop by hop, or walked by a real pursuer.
 */
#include "assets/map/MapFormat.h"
#include "characters/quarrels/CharacterQuarrels.h"
#include "entities/Character.h"
#include "entities/Kinds.h"
#include "entities/LevelRecord.h"
#include "foundation/ByteReader.h"
#include "player/PlayerEntity.h"
#include "support/WalkedLevel.h"
#include "wayfinder/NavGraphBuilder.h"
#include "world/collision/CollisionWorld.h"
#include "world/navigation/GraphFile.h"
#include "world/navigation/NavigationGraph.h"

#include <algorithm>
#include <gtest/gtest.h>

namespace {

// A row of nodes 100 apart, each joined to the next one in both directions.
std::vector<NavNode> Row(int16_t count) {
    std::vector<NavNode> nodes(count);
    for (int16_t i = 0; i < count; ++i) {
        nodes[i].index = i;
        nodes[i].position = {static_cast<float>(i) * 100, 0, 24};
        if (i > 0) nodes[i].neighbours[nodes[i].neighbourCount++] = static_cast<int16_t>(i - 1);
        if (i + 1 < count) nodes[i].neighbours[nodes[i].neighbourCount++] = static_cast<int16_t>(i + 1);
        // nextHop is indexed by the goal. In a row the way to a goal starts with the neighbour on
        // its side, so node 1 goes to goal 3 through node 2. The entry of a node for itself stays
        // at its default.
        nodes[i].nextHop.resize(count);
        for (int16_t goal = 0; goal < count; ++goal) {
            if (goal != i) nodes[i].nextHop[goal].nextNode = static_cast<int16_t>(goal > i ? i + 1 : i - 1);
        }
    }
    return nodes;
}

TEST(NavNodeSet, KnowsTheLengthOfEveryWay) {
    NavNodeSet set(Row(5));
    // Row gives no distances; the set adds up the hops, here four of 100.
    EXPECT_EQ(set.At(0)->nextHop[4].distance, 400);
    EXPECT_EQ(set.At(3)->nextHop[1].distance, 200);
    EXPECT_EQ(set.At(5), nullptr);
    EXPECT_EQ(set.At(-1), nullptr);
}

TEST(NavNodeSet, WaysInACircleLeadNowhere) {
    std::vector<NavNode> nodes = Row(4);
    // Nodes 0 and 1 would pass somebody bound for 3 back and forth for ever, so both lose that
    // entry to -1. Node 2 goes straight to 3 and keeps its way.
    nodes[1].nextHop[3].nextNode = 0; // and node 0 sends whoever wants there back to 1
    NavNodeSet set(std::move(nodes));
    EXPECT_EQ(set.At(0)->nextHop[3].nextNode, -1);
    EXPECT_EQ(set.At(1)->nextHop[3].nextNode, -1);
    EXPECT_EQ(set.At(2)->nextHop[3].distance, 100);
}

TEST(NavNodeSet, CellsReachOverTheirBorders) {
    // Cells run from 0 to 31 with coordinate 0 in cell 16, and what lies beyond the grid falls
    // into the outermost cell.
    for (auto [coordinate, cell] : {std::pair{-9000.0f, 0}, {-5000.0f, 0}, {0.0f, 16}, {4990.0f, 31}, {9000.0f, 31}})
        EXPECT_EQ(NavNodeSet::CellOf(coordinate), cell) << coordinate;
    NavNodeSet set(Row(30));
    for (const NavNode& node : set.nodes) {
        // A place 156 away along x, y or both may be in another cell than the node, and the list
        // found there must name the node all the same.
        for (Vector3 offset : {Vector3{156, 0, 0}, Vector3{-156, 156, 0}, Vector3{0, -156, 0}}) {
            const std::vector<int16_t>& near = set.Near(node.position + offset);
            EXPECT_NE(std::find(near.begin(), near.end(), node.index), near.end()) << node.index;
        }
    }
}

TEST(NavGraphFile, ComesBackAndRefusesDamage) {
    std::vector<NavNode> nodes = Row(3); // an odd number leaves half a byte unused
    nodes[1].flags = NavNodeFlag::Low;
    nodes[1].leapYaw = -90;
    std::vector<std::byte> file = WriteNavGraph(nodes);
    // After 6 bytes for the whole file, each node takes 68 bytes and half a byte for each goal.
    // Three goals need 1.5 bytes, rounded up to 2, which makes 216 in all.
    EXPECT_EQ(file.size(), 6u + 3 * (68 + 2));
    std::vector<NavNode> read = ReadNavGraph(file);
    ASSERT_EQ(read.size(), 3u);
    EXPECT_EQ(read[0].nextHop[2].nextNode, 1);
    EXPECT_EQ(read[1].nextHop[1].nextNode, -1);
    EXPECT_TRUE(read[1].IsLow());
    EXPECT_EQ(read[1].leapYaw, -90);

    EXPECT_THROW(ReadNavGraph(std::span(file).first(file.size() - 1)), DamagedFile);
    file[6 + 36] = std::byte{9}; // a neighbour that isn't there
    EXPECT_THROW(ReadNavGraph(file), DamagedFile);
}

// Two rooms with a doorway at the end of the wall between them, and a pit of lava in the second one, too wide to leap.
MapSource RoomsWithALavaPit() {
    MapSource source;
    source.AddRoom({0, 0, -64}, {1040, 512, 160}, "wall");
    source.AddBox({0, 0, -64}, {600, 512, 0}, "floor");
    source.AddBox({600, 0, -64}, {860, 400, -20}, "lava", ContentFlag::Lava);
    source.AddBox({600, 400, -64}, {860, 512, 0}, "floor");
    source.AddBox({860, 0, -64}, {1040, 512, 0}, "floor");
    // The wall leaves a doorway from y = 0 to 96, while the strip of floor beside the lava starts
    // at y = 400. Whoever crosses from corner to corner has to go down to the one and back up to
    // the other.
    source.AddBox({512, 96, 0}, {528, 512, 160}, "wall");
    return source;
}

TEST(Navigation, CharactersGoAroundWallsAndLava) {
    BoxLevel level(RoomsWithALavaPit());
    NavNodeSet nodes(BuildNavGraph({{64, 448, 40}}));
    ASSERT_GT(nodes.Count(), 5);
    Navigation().SetNodes(&nodes);
    Level().levelTime = 10;

    Entity& walker = level.AddBox({64, 448, 24.1f});
    Entity& target = level.AddBox({980, 64, 24.1f});
    walker.worldFlags |= WorldFlag::Actor;
    float walked = 0;
    NavNextHop hop;
    for (int i = 0; i < 40; ++i) {
        Level().levelTime += 1;
        RouteResult result = Navigation().RouteToEntity(walker, target, hop);
        ASSERT_NE(result, RouteResult::None);
        if (result == RouteResult::Direct) break;
        Vector3 next = nodes.At(hop.nextNode)->position;
        ASSERT_TRUE(next.x < 600 || next.x > 860 || next.y > 400) << "through the lava";
        walked += Distance(walker.position, next);
        walker.position = next;
    }
    EXPECT_LT(Distance(walker.position, target.position), 384);
    EXPECT_GT(walker.position.x, 800);
    // By the doorway and the strip it is roughly 1700 units to the target, so this leaves room for
    // small detours only.
    EXPECT_LT(walked, 1900);
    // The set lives on this test's stack, so the shared navigation has to let go of it before it
    // is destroyed.
    Navigation().SetNodes(nullptr);
}

// Two rooms; a hole in the wall is high enough for somebody who ducks, and a crate stands in the first one's middle.
TEST(Navigation, WaysLeadRoundFurnitureAndThroughLowPassages) {
    MapSource source;
    source.AddRoom({0, 0, 0}, {800, 400, 160}, "wall");
    source.AddBox({400, 0, 0}, {416, 176, 160}, "wall");
    source.AddBox({400, 224, 0}, {416, 400, 160}, "wall");
    source.AddBox({400, 176, 56}, {416, 224, 160}, "wall");
    BoxLevel level(source);
    // The crate is right on the line from the start at y = 200 to the hole, which is 48 wide and
    // 56 high, so the graph has to bend round it.
    const Entity& crate = level.AddBox({200, 200, 24.1f});
    NavNodeSet nodes(BuildNavGraph({{64, 200, 40}}));
    bool isLow = false;
    const NavNode* node = nodes.At(0);
    const auto farRoom = std::ranges::find_if(nodes.nodes, [](const NavNode& other) { return other.position.x > 600; });
    ASSERT_NE(farRoom, nodes.nodes.end());
    for (const NavNode* next = nullptr; node != &*farRoom; node = next) {
        next = nodes.NextToward(*node, *farRoom);
        ASSERT_TRUE(next) << "no way leads through";
        isLow |= next->IsLow();
        // A flat box, 30 wide and 4 high, is swept along each hop to show that none cuts through
        // the crate.
        TraceResult way = Collision().Trace(node->position, {-15, -15, 0}, {15, 15, 4}, next->position, nullptr,
                                            ContentMask::AllClips);
        EXPECT_NE(way.entity, &crate);
    }
    EXPECT_TRUE(isLow);
}

TEST(Navigation, WaysLeadUprightThroughARoomThatJustHoldsABody) {
    MapSource source;
    source.AddRoom({0, 0, 0}, {800, 400, 78}, "wall");
    BoxLevel level(source);
    const NavNodeSet nodes(BuildNavGraph({{64, 200, 26}}));
    EXPECT_TRUE(std::ranges::any_of(nodes.nodes, [](const NavNode& node) { return node.position.x > 700; }));
    EXPECT_TRUE(std::ranges::none_of(nodes.nodes, &NavNode::IsLow));
}

// Behind bars, whose buttons hang beside them. One that does more, or stays pressed, is the player's.
TEST(Navigation, PursuersPressTheButtonOfAShutDoor) {
    struct Case {
        const char* wait;
        const char* hintUntil;
        bool comesIn;
    };
    for (const Case& each : {Case{"2", "somebody", true}, {"2", "somebody bars", false}, {"-1", "somebody", false}}) {
        SCOPED_TRACE(std::string(each.wait) + each.hintUntil);
        MapSource source;
        source.AddRoom({0, 0, 0}, {800, 400, 160}, "wall");
        source.AddBox({400, 0, 0}, {416, 160, 160}, "wall");
        source.AddBox({400, 240, 0}, {416, 400, 160}, "wall");
        const auto add = [&](const char* kind, std::vector<std::pair<std::string, std::string>> keys,
                             SourceBrush brush) {
            SourceEntity& entity = source.AddEntity(kind, {});
            entity.keys.insert(entity.keys.end(), keys.begin(), keys.end());
            entity.brushes.push_back(std::move(brush));
        };
        const SideLook look{"plate"};
        add("sliding_door", {{"label", "bars"}, {"angle", "90"}, {"wait", "-1"}},
            SourceBrush::Box({404, 160, 0}, {412, 240, 160}, look));
        // The button is on the thug's side of the wall, which starts at x = 400, and beside the
        // gap that the bars fill from y = 160 to 240.
        add("wall_switch", {{"target", "bars"}, {"wait", each.wait}},
            SourceBrush::Box({392, 250, 40}, {400, 262, 60}, look));
        source.AddEntity("hint", {20, 20, 60}).keys.push_back({"until", each.hintUntil});
        source.AddEntity("thug", {100, 200, 30}).keys.push_back({"side", "2"});
        std::vector<NavNode> ways;
        {
            // Door and button are spawned before the survey, so that the graph is built with them
            // in place. The block ends this level before WalkedLevel puts up its own from the same
            // source.
            BoxLevel surveyed(source);
            World().SpawnMapEntities(surveyed.map.entityText);
            ways = BuildNavGraph({{100, 200, 30}});
        }
        WalkedLevel level(source, std::move(ways), {450, 40, 25}); // around the corner
        Character& pursuer = *level.FindCharacter(Kinds::Thug);
        BoxLevel::RunSeconds(1);
        MakeHostile(pursuer, level.Player());
        pursuer.enemy = &level.Player();
        // The wall ends at x = 416, so past 430 the thug has come through. Where that isn't
        // expected, the full 12 seconds have to pass without it.
        const auto isInside = [&] { return pursuer.position.x > 430; };
        EXPECT_EQ(BoxLevel::PlayUntil(12, isInside), each.comesIn);
    }
}

TEST(Navigation, WithoutNodesNothingIsFound) {
    BoxLevel level;
    Character& walker = level.AddCharacter({0, 0, 24.1f});
    NavNextHop hop;
    EXPECT_EQ(Navigation().FindNearestNode(walker), nullptr);
    EXPECT_FALSE(Navigation().FindStepOffNode(walker, {-9, -9}, {9, 9}));
    NavNode goal;
    EXPECT_EQ(Navigation().RouteToNode(walker, goal, hop), RouteResult::None);
}

} // namespace
