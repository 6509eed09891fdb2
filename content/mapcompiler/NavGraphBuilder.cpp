/*
 * Builds the navigation graph of a level by trying with box traces where a body can stand and
 * walk. BuildNavGraph has NavGraphBuilder spread spots from the starts, thin them out to nodes,
 * then links nodes that can be walked between and searches the shortest ways from each goal
 * backwards. Spots refer to each other by their index in one vector that only grows, so a parent
 * always comes before the spots found from it. All traces go to Collision(), which must know the
 * level by then.
 */
#include "mapcompiler/NavGraphBuilder.h"

#include "characters/decisions/Pose.h"
#include "characters/navigation/WalkTests.h"
#include "game/Services.h"
#include "world/collision/CollisionWorld.h"

#include <algorithm>
#include <map>
#include <optional>
#include <queue>
#include <set>
#include <stdexcept>
#include <tuple>

namespace {

constexpr float StepLength = 32;    // between the spots that are looked at
constexpr float LowStepLength = 16; // in low passages, which are narrow
constexpr float NodeHeight = 24.5f; // above the floor
constexpr float NeighbourReach = 208;
constexpr int32_t BodyHull = 1;
constexpr int32_t FinestStep = 4;

// A place where a body can stand, or crouch.
struct Spot {
    Vector3 position;
    int32_t liquidLevel = 0;
    int parent = -1; // the spot it was found from
    bool isLow = false;
    int room = 0; // the first spot on this side of all low passages
    bool isUseful = false;
};

TraceResult Sweep(Vector3 from, Vector3 mins, Vector3 maxs, Vector3 to, int32_t mask) {
    return Collision().Trace(from, mins, maxs, to, nullptr, mask);
}

// Tells about one direction only, so callers that need the way back ask twice. A low spot at
// either end makes the body crouch all the way. The single sweep comes first and rules out blocked
// ways before the walk is tested in detail.
bool CanWalk(const Spot& from, const Spot& to) {
    bool crouches = from.isLow || to.isLow;
    WalkTest::Box box = WalkTest::HullBox(BodyHull, crouches);
    TraceResult way = Sweep(from.position, box.mins, box.maxs, to.position, WalkTest::BodyMask);
    return !way.startSolid && way.fraction == 1 &&
           WalkTest::CanWalkBetween(Sweep, from.position, to.position, from.liquidLevel, to.liquidLevel, crouches,
                                    FinestStep);
}

bool HasRoomToStand(const Spot& spot) {
    WalkTest::Box box = WalkTest::HullBox(BodyHull, false);
    // A sweep without length: it only tells whether an upright body would be stuck at the spot.
    return !Sweep(spot.position, box.mins, box.maxs, spot.position, WalkTest::BodyMask).startSolid;
}

// FindSpots has to run first. ChooseNodes leaves the spots unchanged, so it can be called again
// with a wider spacing.
class NavGraphBuilder {
public:
    void FindSpots(const std::vector<Vector3>& starts);
    // As few nodes as will do when each spot may lie that far from the next one.
    std::vector<NavNode> ChooseNodes(float spacing) const;

private:
    bool AreJoined(int a, int b) const;
    void FindSpotsAround(int spot, bool low);
    void AddSpot(Vector3 above, int parent, bool low);
    void MarkUseful();

    std::vector<Spot> spots;
    std::map<std::tuple<int, int, int, bool>, int> known; // the spot in each cell
    std::vector<std::pair<int, int>> meetings;            // neighbouring spots that were found from different sides
};

// Lets a body down onto the floor below.
void NavGraphBuilder::AddSpot(Vector3 above, int parent, bool low) {
    constexpr Vector3 mins{-16, -16, -24};
    const Vector3 maxs{16, 16, low ? CrouchedHeight : 48};
    TraceResult fall = Sweep(above, mins, maxs, above - Vector3{0, 0, 96}, WalkTest::FloorMask);
    // Refuses a start inside something solid, a fall of 96 units without landing, and floors
    // steeper than about 45 degrees, where the normal's z falls below 0.7.
    if (fall.startSolid || fall.fraction == 1 || fall.plane.normal.z < 0.7f) return;
    const bool comesFromLow = parent >= 0 && spots[parent].isLow;
    // A new room begins at a start and wherever a body stands up out of a low passage; all other
    // spots take their parent's room. Its number is the index this spot gets if it is kept.
    const int room = parent < 0 || (comesFromLow && !low) ? static_cast<int>(spots.size()) : spots[parent].room;
    Spot spot{.position = fall.endPosition, .parent = parent, .isLow = low, .room = room};
    // On level floor the box comes to rest with its origin 24 units up; 24.5 - 24 lifts the spot
    // by another half unit.
    spot.position.z += NodeHeight + mins.z;

    // Spots in the same cell count as one. An upright spot at x = 70 falls into cell 2 (70 / 32 is
    // about 2.2), a low one into cell 4 (70 / 16 is about 4.4).
    auto cell = [](float x, float size) { return static_cast<int>(std::lround(x / size)); };
    const float size = low ? LowStepLength : StepLength;
    std::tuple place{cell(spot.position.x, size), cell(spot.position.y, size), cell(spot.position.z, 48), low};
    if (auto spotThere = known.find(place); spotThere != known.end()) {
        int other = spotThere->second;
        // Reaching a known upright spot is worth noting when two branches of the search meet
        // there. Asking for `parent > other` notes the pair from one side only, and it also keeps
        // out starts, whose parent is -1, before spots[parent] is read.
        bool isNews = parent > other && spots[parent].parent != other && !low && !spots[parent].isLow;
        if (isNews && CanWalk(spots[parent], spots[other]) && CanWalk(spots[other], spots[parent]))
            meetings.push_back({parent, other});
        return;
    }
    // On level floor these points are 4.5, 32.5 and 60.5 units above it, so the level runs from 0
    // to 3. Water 40 units deep gives 2. Lava or slime at any of them rules the spot out.
    for (float height : {-20.0f, 8.0f, 36.0f}) {
        int32_t contents = Collision().PointContents(spot.position + Vector3{0, 0, height});
        if (contents & (ContentFlag::Lava | ContentFlag::Slime)) return;
        spot.liquidLevel += (contents & ContentFlag::Water) != 0;
    }
    // Crouching goes on only where a body can't stand, or the low search would cover all open
    // rooms again. Low spots found from upright ones are let through, since passages are entered
    // from there.
    if (comesFromLow && low && HasRoomToStand(spot)) return;
    if (parent >= 0 && !CanWalk(spots[parent], spot)) return;
    // The cell is taken only now, so a spot that was refused can still be found from another
    // parent.
    known[place] = static_cast<int>(spots.size());
    spots.push_back(spot);
}

// A low passage is worth its nodes when it leads to new ground that can't be walked to. Looked at that closely, some
// narrow places turn out to let an upright body through.
void NavGraphBuilder::MarkUseful() {
    constexpr int leastGround = 4;
    constexpr float nearby = 48;
    struct Room {
        int newGround = 0;
        std::optional<std::pair<int, int>> door;
    };
    std::map<int, Room> rooms;
    for (int spot = 0; spot < static_cast<int>(spots.size()); ++spot) {
        const Spot& here = spots[spot];
        if (here.isLow) continue;
        Room& room = rooms[here.room];
        // Ground is new unless an upright spot of an earlier room is close by and can be walked to
        // and back. The first such pair becomes the room's door, which shows that the low passage
        // isn't the only way in.
        auto neighbour = std::ranges::find_if(spots, [&](const Spot& other) {
            return !other.isLow && other.room < here.room && Distance(other.position, here.position) < nearby &&
                   CanWalk(other, here) && CanWalk(here, other);
        });
        if (neighbour == spots.end()) ++room.newGround;
        else if (!room.door) room.door = {static_cast<int>(neighbour - spots.begin()), spot};
    }
    for (Spot& spot : spots) {
        // Rooms with fewer than four new spots get no nodes, and neither does the passage that
        // leads to them.
        if (spot.isLow || rooms[spot.room].newGround < leastGround) continue;
        spot.isUseful = true;
        if (rooms[spot.room].door) continue;
        // Without a door the passage is needed: follows the parents of the room's first spot back
        // to ground that is marked already. Parents have lower indices, so useful upright spots
        // before the passage were marked earlier in this loop. A start's parent, -1, ends the walk
        // too.
        for (int way = spots[spot.room].parent; way >= 0 && !spots[way].isUseful; way = spots[way].parent)
            spots[way].isUseful = true;
    }
    // Doors count as meetings, so that ChooseNodes links the nodes on both sides.
    for (const auto& [number, room] : rooms)
        if (room.door) meetings.push_back(*room.door);
}

void NavGraphBuilder::FindSpotsAround(int spot, bool low) {
    constexpr float stairHeight = 18;
    const float step = low ? LowStepLength : StepLength;
    // The try in the middle isn't wasted: it lets a body duck or stand up on the spot. Starting a
    // little above the floor lets the others get onto steps.
    for (float x : {-step, 0.0f, step}) {
        for (float y : {-step, 0.0f, step})
            AddSpot(spots[spot].position + Vector3{x, y, low ? 4 : stairHeight}, spot, low);
    }
}

// Upright as far as that goes, then ducked from everywhere.
void NavGraphBuilder::FindSpots(const std::vector<Vector3>& starts) {
    size_t next = 0, nextLow = 0;
    for (Vector3 start : starts) {
        AddSpot(start, -1, false); // all but the first are usually known by then
        // Both indices run through the same growing vector, so each spot is looked around once
        // upright and once ducked. A spot found while ducking brings the upright search back
        // first. The indices live on across starts, so a later start adds only what is new.
        while (nextLow < spots.size()) {
            if (next < spots.size()) FindSpotsAround(static_cast<int>(next++), false);
            else FindSpotsAround(static_cast<int>(nextLow++), true);
        }
    }
    MarkUseful();
}

bool NavGraphBuilder::AreJoined(int a, int b) const {
    return Distance(spots[a].position, spots[b].position) < NeighbourReach && CanWalk(spots[a], spots[b]) &&
           CanWalk(spots[b], spots[a]);
}

std::vector<NavNode> NavGraphBuilder::ChooseNodes(float spacing) const {
    std::vector<int> chosen;
    std::vector<int> nodeOf(spots.size(), -1); // the one that stands for each spot
    auto choose = [&](int spot) {
        // A chosen spot stands for itself, so choosing it again adds no second node.
        if (nodeOf[spot] != spot) chosen.push_back(spot);
        nodeOf[spot] = spot;
    };
    auto isJoinedToAny = [&](int spot) {
        return std::any_of(chosen.begin(), chosen.end(), [&](int node) { return AreJoined(spot, node); });
    };
    for (int spot = 0; spot < static_cast<int>(spots.size()); ++spot) {
        if (nodeOf[spot] == spot || !spots[spot].isUseful) continue;
        // A spot is covered by the first chosen node of its own kind, low or upright, that is near
        // enough and can be walked to and from.
        auto near = std::find_if(chosen.begin(), chosen.end(), [&](int node) {
            return spots[node].isLow == spots[spot].isLow &&
                   Distance(spots[node].position, spots[spot].position) < spacing && AreJoined(node, spot);
        });
        if (near != chosen.end()) {
            nodeOf[spot] = *near;
            continue;
        }
        // Around a corner the spot before it is needed too, or the graph falls apart.
        if (spots[spot].parent >= 0 && !isJoinedToAny(spot)) choose(spots[spot].parent);
        choose(spot);
    }
    // Where ways from two sides met, the nodes on both sides must know of each other.
    std::set<std::pair<int, int>> seen;
    for (auto [spot, other] : meetings) {
        int a = nodeOf[spot], b = nodeOf[other];
        // Spots that weren't useful and weren't chosen have no node to link.
        if (a < 0 || b < 0) continue;
        if (a == b || !seen.insert({a, b}).second || AreJoined(a, b)) continue;
        // A node that both can reach already links the two sides in two steps.
        bool haveCommon = std::any_of(chosen.begin(), chosen.end(),
                                      [&](int node) { return AreJoined(a, node) && AreJoined(node, b); });
        if (haveCommon) continue;
        // The two spots can be walked between, as was tested when they were noted, so as nodes
        // they bridge the gap.
        choose(spot);
        choose(other);
    }

    std::vector<NavNode> nodes(chosen.size());
    for (size_t i = 0; i < nodes.size(); ++i) {
        // The index equals the place in the vector; the neighbour lists and the search for ways
        // rely on that.
        nodes[i].index = static_cast<int16_t>(i);
        nodes[i].position = spots[chosen[i]].position;
        nodes[i].liquidLevel = spots[chosen[i]].liquidLevel;
        if (spots[chosen[i]].isLow) nodes[i].flags |= NavNodeFlag::Low;
    }
    return nodes;
}

void FindNeighbours(std::vector<NavNode>& nodes) {
    auto spotOf = [](const NavNode& node) {
        // Fills in just the three fields that CanWalk reads.
        return Spot{.position = node.position, .liquidLevel = node.liquidLevel, .isLow = node.IsLow()};
    };
    for (NavNode& node : nodes) {
        std::vector<std::pair<float, int16_t>> near;
        for (const NavNode& other : nodes) {
            float distance = Distance(node.position, other.position);
            if (&other != &node && distance < NeighbourReach) near.push_back({distance, other.index});
        }
        // Nearest first, so that when the slots run out it is the far nodes that are left out;
        // equal distances go by index.
        std::sort(near.begin(), near.end());
        for (auto [distance, index] : near) {
            if (node.neighbourCount == NavNode::NeighbourLimit) break;
            // Tested in one direction, so a node above a drop may list the one below without being
            // listed there.
            if (CanWalk(spotOf(node), spotOf(nodes[index]))) node.neighbours[node.neighbourCount++] = index;
        }
    }
}

// The shortest way from everywhere to one node, found from its end.
void FindWaysTo(int16_t goal, std::vector<NavNode>& nodes, const std::vector<std::vector<int16_t>>& comingFrom) {
    // Dijkstra's search, run from the goal against the links. If B is 100 from the goal and A is
    // 60 from B, A gets the length 160 and B as its next node; a direct link of 150 from A would
    // win. Nodes that can't reach the goal keep their nextHop entry untouched.
    std::vector<float> lengths(nodes.size(), 1e9f);
    std::priority_queue<std::pair<float, int16_t>, std::vector<std::pair<float, int16_t>>, std::greater<>> open;
    lengths[goal] = 0;
    open.push({0, goal});
    while (!open.empty()) {
        auto [length, index] = open.top();
        open.pop();
        // Entries in the queue aren't changed when a shorter way turns up, so the outdated ones
        // are skipped here.
        if (length > lengths[index]) continue;
        for (int16_t before : comingFrom[index]) {
            float longer = length + Distance(nodes[before].position, nodes[index].position);
            if (longer >= lengths[before]) continue;
            lengths[before] = longer;
            nodes[before].nextHop[goal].nextNode = index;
            open.push({longer, before});
        }
    }
}

} // namespace

std::vector<NavNode> BuildNavGraph(const std::vector<Vector3>& starts) {
    NavGraphBuilder builder;
    builder.FindSpots(starts);
    std::vector<NavNode> nodes;
    // Tries 96, 120 and 144 units, as a wider spacing tends to need fewer nodes; at 168 it gives
    // up.
    for (float spacing = 96; nodes.empty() || nodes.size() > NavNodeSet::Limit; spacing += 24) {
        if (spacing > 160) throw std::runtime_error("the level is too large for its navigation graph");
        nodes = builder.ChooseNodes(spacing);
        // No useful spots means an empty graph and no error. Without this return the loop would go
        // on until it throws.
        if (nodes.empty()) return nodes;
    }
    FindNeighbours(nodes);

    // Turns the neighbour lists round, so FindNeighbours must be done. The nextHop tables get an
    // entry for each goal before the searches write to them.
    std::vector<std::vector<int16_t>> comingFrom(nodes.size());
    for (NavNode& node : nodes) {
        node.nextHop.resize(nodes.size());
        for (int32_t slot = 0; slot < node.neighbourCount; ++slot)
            comingFrom[node.neighbours[slot]].push_back(node.index);
    }
    for (size_t goal = 0; goal < nodes.size(); ++goal)
        FindWaysTo(static_cast<int16_t>(goal), nodes, comingFrom);
    return nodes;
}
