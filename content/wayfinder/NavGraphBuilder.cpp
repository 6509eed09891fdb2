/*
 * Turns the spots that were found by exploring the level into navigation nodes, and works out for
 * each pair the next node on the shortest way. BuildNavGraph tries wider and wider spacings until
 * the nodes fit into a node set. For each it first makes a graph for walking alone, which shows
 * what leaps are worth, and then a second one with nodes at the ends of leaps, lifts and doors.
 * NodeChoice decides which spots become nodes; the free functions link them. The ways come last,
 * as they depend on all links.
 */
#include "wayfinder/NavGraphBuilder.h"

#include "wayfinder/NavDoors.h"
#include "wayfinder/NavLifts.h"
#include "wayfinder/NavSpots.h"

#include "entities/Entity.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntitySearch.h"

#include <algorithm>
#include <numeric>
#include <queue>
#include <set>
#include <stdexcept>

namespace {

// The longest link for walking. It stays above the widest spacing, as a spot also has to pass
// AreJoined to be left to a node.
constexpr float NeighbourReach = 208;

// Some of the spots become nodes, and stand for the others.
class NodeChoice {
public:
    // It keeps a reference, so `found` must outlive the choice. In nodeOf, -1 means that no node
    // stands for the spot.
    explicit NodeChoice(const NavSpots& found) : spots(found.spots), nodeOf(spots.size(), -1) {}

    void Choose(int spot);
    // As few as will do when each spot may lie that far from its node.
    void ChooseAll(float spacing);
    void JoinParts();
    void JoinMeetings(const std::vector<std::pair<int, int>>& meetings);
    std::vector<NavNode> MakeNodes() const;
    // The number of the node that stands for a spot.
    int NumberOf(int spot) const { return static_cast<int>(std::ranges::find(chosen, nodeOf[spot]) - chosen.begin()); }

private:
    bool AreJoined(int a, int b) const {
        return Distance(spots[a].position, spots[b].position) < NeighbourReach && CanWalk(spots[a], spots[b]) &&
               CanWalk(spots[b], spots[a]);
    }

    const std::vector<NavSpot>& spots;
    std::vector<int> chosen;
    std::vector<int> nodeOf; // the spot that is the node for each one
};

void NodeChoice::Choose(int spot) {
    // Choosing a spot twice does no harm. One that another node stood for breaks away from it and
    // becomes a node itself.
    if (nodeOf[spot] != spot) chosen.push_back(spot);
    nodeOf[spot] = spot;
}

void NodeChoice::ChooseAll(float spacing) {
    for (int spot = 0; spot < static_cast<int>(spots.size()); ++spot) {
        if (nodeOf[spot] == spot || !spots[spot].isUseful) continue;
        // The first node that fits is taken, not the nearest. Low and upright spots don't stand
        // for each other, because a node takes its posture from its own spot.
        auto near = std::ranges::find_if(chosen, [&](int node) {
            return spots[node].isLow == spots[spot].isLow &&
                   Distance(spots[node].position, spots[spot].position) < spacing && AreJoined(node, spot);
        });
        if (near == chosen.end()) Choose(spot);
        else nodeOf[spot] = *near;
    }
    JoinParts();
}

// Around corners nodes may not know of each other. Where a step leads from one part of the graph to another, both its
// ends are needed.
void NodeChoice::JoinParts() {
    // Each set of nodes that are joined, directly or through others, is a part, and is known by
    // one of its spots. Following the chain to that spot also shortens it for the next time.
    std::vector<int> partOf(spots.size());
    std::iota(partOf.begin(), partOf.end(), 0);
    auto find = [&](int spot) {
        while (partOf[spot] != spot)
            spot = partOf[spot] = partOf[partOf[spot]];
        return spot;
    };
    for (int a : chosen)
        for (int b : chosen)
            if (a < b && find(a) != find(b) && AreJoined(a, b)) partOf[find(a)] = find(b);

    // Each spot could be walked to from its parent. If the two belong to nodes of different parts,
    // that step is a proven way between them.
    for (int spot = 0; spot < static_cast<int>(spots.size()); ++spot) {
        int before = spots[spot].parent;
        if (before < 0 || nodeOf[spot] < 0 || nodeOf[before] < 0) continue;
        int part = find(nodeOf[spot]), other = find(nodeOf[before]);
        if (part == other) continue;
        // An end that wasn't a node so far is still a part by itself. It has to be merged as well,
        // or spots that look it up later would see a gap and choose needless nodes.
        for (int end : {before, spot}) {
            partOf[find(end)] = part;
            Choose(end);
        }
        partOf[other] = part;
    }
}

// Where ways from two sides met, the nodes on both sides must know of each other.
void NodeChoice::JoinMeetings(const std::vector<std::pair<int, int>>& meetings) {
    std::set<std::pair<int, int>> seen;
    for (auto [spot, other] : meetings) {
        int a = nodeOf[spot], b = nodeOf[other];
        // Many meetings along one border concern the same two nodes, so each ordered pair is
        // looked at once.
        if (a < 0 || b < 0 || a == b || !seen.insert({a, b}).second || AreJoined(a, b)) continue;
        bool haveCommon =
            std::ranges::any_of(chosen, [&](int node) { return AreJoined(a, node) && AreJoined(node, b); });
        // A way round by one node more is good enough.
        if (haveCommon) continue;
        Choose(spot);
        Choose(other);
    }
}

std::vector<NavNode> NodeChoice::MakeNodes() const {
    std::vector<NavNode> nodes(chosen.size());
    for (size_t i = 0; i < nodes.size(); ++i) {
        const NavSpot& spot = spots[chosen[i]];
        // The place in `chosen` becomes the index, which is what NumberOf relies on. Nodes may be
        // appended afterwards, but not moved.
        nodes[i].index = static_cast<int16_t>(i);
        nodes[i].position = spot.position;
        nodes[i].liquidLevel = spot.liquidLevel;
        if (spot.isLow) nodes[i].flags |= NavNodeFlag::Low;
    }
    return nodes;
}

void FindNeighbours(std::vector<NavNode>& nodes) {
    auto spotOf = [](const NavNode& node) {
        return NavSpot{.position = node.position, .liquidLevel = node.liquidLevel, .isLow = node.IsLow()};
    };
    for (NavNode& node : nodes) {
        std::vector<std::pair<float, int16_t>> near;
        for (const NavNode& other : nodes) {
            float distance = Distance(node.position, other.position);
            if (&other != &node && distance < NeighbourReach) near.push_back({distance, other.index});
        }
        // Nearest first, so that a crowded node drops the far ones. As each node fills its own
        // list, a link may exist in one direction only.
        std::ranges::sort(near);
        for (auto [distance, index] : near) {
            if (node.neighbourCount == NavNode::NeighbourLimit - 1) break; // the last one may be a leap away
            if (CanWalk(spotOf(node), spotOf(nodes[index]))) node.neighbours[node.neighbourCount++] = index;
        }
    }
}

// A lift is no bridge: it may be away.
bool CrossesShaft(const NavNode& before, const NavNode& platform, int16_t goal) {
    // A platform may be passed only with a ride to or from its other stop. From a landing over
    // platform 0 to another landing of the same floor is refused; over platform 0 and then 1 is
    // fine, since each has the other before or after it. The search runs from the goal, so the
    // platform's next hop is already known here.
    return (platform.flags & NavNodeFlag::Lift) && platform.index != goal && before.index != platform.leapNode &&
           platform.nextHop[goal].nextNode != platform.leapNode;
}

float LengthOfWay(const NavNode& from, const NavNode& to) {
    constexpr float waitForLift = 400;
    // The wait is counted as distance: a ride of 200 units costs 600, so stairs of 500 units are
    // preferred.
    const bool rides = (from.flags & to.flags & NavNodeFlag::Lift) && from.leapNode == to.index;
    return Distance(from.position, to.position) + (rides ? waitForLift : 0);
}

// The shortest way from everywhere to one node, found from its end.
void FindWaysTo(int16_t goal, std::vector<NavNode>& nodes, const std::vector<std::vector<int16_t>>& comingFrom) {
    // Dijkstra's search against the direction of the links. The node from which another is reached
    // is thus the next hop of that one. Nodes that can't get to the goal keep their empty hop.
    std::vector<float> lengths(nodes.size(), 1e9f);
    std::priority_queue<std::pair<float, int16_t>, std::vector<std::pair<float, int16_t>>, std::greater<>> open;
    lengths[goal] = 0;
    open.push({0, goal});
    while (!open.empty()) {
        auto [length, index] = open.top();
        open.pop();
        // A shorter way was found after this entry was queued; the better entry has been handled
        // already.
        if (length > lengths[index]) continue;
        for (int16_t before : comingFrom[index]) {
            float longer = length + LengthOfWay(nodes[before], nodes[index]);
            if (longer >= lengths[before] || CrossesShaft(nodes[before], nodes[index], goal)) continue;
            lengths[before] = longer;
            nodes[before].nextHop[goal].nextNode = index;
            open.push({longer, before});
        }
    }
}

void FindWays(std::vector<NavNode>& nodes) {
    std::vector<std::vector<int16_t>> comingFrom(nodes.size());
    for (NavNode& node : nodes) {
        // This also drops the hops of an earlier run, so links added since then are taken into
        // account.
        node.nextHop.assign(nodes.size(), {});
        for (int32_t slot = 0; slot < node.neighbourCount; ++slot)
            comingFrom[node.neighbours[slot]].push_back(node.index);
    }
    for (size_t goal = 0; goal < nodes.size(); ++goal)
        FindWaysTo(static_cast<int16_t>(goal), nodes, comingFrom);
}

// Those that save a long walk, and of many side by side only one.
std::vector<NavLeap> ChooseLeaps(const NavSpots& found, const NodeChoice& choice, const std::vector<NavNode>& nodes) {
    constexpr float worthIt = 400, sameLeap = 200;
    constexpr float noWay = 1e6f;
    // FindWaysTo fills in only the next nodes, so the distances are read from the node set.
    const NavNodeSet onFoot(nodes);
    std::vector<std::pair<float, NavLeap>> useful;
    for (const NavLeap& leap : found.leaps) {
        // Both ends have a node, because only leaps between useful spots are left and ChooseAll
        // gives each useful spot one.
        const int from = choice.NumberOf(leap.from), to = choice.NumberOf(leap.to);
        if (from == to) continue;
        const float walk = onFoot.nodes[from].nextHop[to].distance;
        // The nodes differ here, so a distance of 0 means that there is no way on foot, and such a
        // leap is always worth it. Otherwise a walk of 900 against 150 straight saves 750 and
        // counts; one of 500 saves 350 and doesn't.
        const float saved = (walk == 0 ? noWay : walk) - Distance(nodes[from].position, nodes[to].position);
        if (saved > worthIt) useful.push_back({saved, leap});
    }
    // The greatest saving comes first, so of similar leaps the best one is kept.
    std::ranges::stable_sort(useful, std::greater{}, &std::pair<float, NavLeap>::first);
    std::vector<NavLeap> leaps;
    for (const auto& [saved, leap] : useful) {
        auto isLikeIt = [&](const NavLeap& other) {
            auto way = [&](int from, int to) { return found.spots[to].position - found.spots[from].position; };
            // Two leaps across the same gap in opposite directions are both kept, as their dot
            // product is negative.
            return leap.from == other.from ||
                   (Length(way(leap.from, other.from)) < sameLeap && Length(way(leap.to, other.to)) < sameLeap &&
                    Dot(way(leap.from, leap.to), way(other.from, other.to)) > 0);
        };
        if (std::ranges::none_of(leaps, isLikeIt)) leaps.push_back(leap);
    }
    return leaps;
}

void AddNeighbour(NavNode& from, const NavNode& to) {
    const auto end = from.neighbours.begin() + from.neighbourCount;
    // A full list or a link that is already there leaves the node as it was.
    if (from.neighbourCount < NavNode::NeighbourLimit && std::find(from.neighbours.begin(), end, to.index) == end)
        from.neighbours[from.neighbourCount++] = to.index;
}

// Whoever finds it shut opens it from where a button is.
void AddDoor(NavNode& from, const NavNode& to, std::optional<int16_t> buttonYaw) {
    AddNeighbour(from, to);
    if (!buttonYaw) return;
    // A button uses the same fields as a leap: the node to get to, and here the yaw toward the
    // button instead of a velocity.
    from.flags |= NavNodeFlag::Device;
    from.leapNode = to.index;
    from.leapYaw = *buttonYaw;
}

void AddLeap(NavNode& from, const NavNode& to, Vector3 velocity) {
    // A node has room for one special way. If a door's button took it, the leap is left out.
    if (from.leapNode >= 0) return;
    from.flags |= NavNodeFlag::Jump;
    from.leapNode = to.index;
    from.leapVelocity = velocity;
    AddNeighbour(from, to);
}

// Two nodes more, each on the platform at one of the stops.
void AddLift(std::vector<NavNode>& nodes, const NavLift& lift, const std::array<std::vector<int>, 2>& landings,
             const NodeChoice& choice) {
    const auto first = static_cast<int16_t>(nodes.size());
    for (int16_t stop : {int16_t{0}, int16_t{1}}) {
        NavNode& platform = nodes.emplace_back();
        platform.index = static_cast<int16_t>(first + stop);
        platform.position = lift.stops[stop].platform.position;
        platform.flags = NavNodeFlag::Lift;
        // The other stop: first + 1 for stop 0, and first for stop 1.
        platform.leapNode = static_cast<int16_t>(first + 1 - stop);
    }
    // Links are made once both nodes exist, since emplace_back may move all nodes and leave
    // references dangling.
    AddNeighbour(nodes[first], nodes[first + 1]);
    AddNeighbour(nodes[first + 1], nodes[first]);
    for (int stop : {0, 1}) {
        for (int spot : landings[stop]) {
            NavNode& landing = nodes[choice.NumberOf(spot)];
            AddNeighbour(nodes[first + stop], landing);
            AddNeighbour(landing, nodes[first + stop]);
        }
    }
}

// Ways lead round the furniture, and past everything that walks about or opens.
void ClearWays() {
    for (Entity* entity : ActiveEntities())
        if (entity->IsActor() || entity->collisionKind == CollisionKind::Brush) Collision().UnlinkEntity(*entity);
}

} // namespace

std::vector<NavNode> BuildNavGraph(const std::vector<Vector3>& starts) {
    // This has to come first: the searches for lifts and doors link entities again where they need
    // them.
    ClearWays();
    // Lifts before doors: each lift is out of the way again when its examination ends, while the
    // doors found stay shut.
    const std::vector<NavLift> lifts = FindLifts();
    const std::vector<NavDoor> doors = FindDoors();
    const NavSpots found(starts, lifts, doors);
    // The spacings are 96, 120 and 144.
    for (float spacing = 96; spacing <= 160; spacing += 24) {
        NodeChoice onFoot(found);
        onFoot.ChooseAll(spacing);
        onFoot.JoinMeetings(found.meetings);
        std::vector<NavNode> nodes = onFoot.MakeNodes();
        // Nothing useful was found, and a wider spacing wouldn't change that.
        if (nodes.empty()) return nodes;
        if (nodes.size() > NavNodeSet::Limit) continue;
        FindNeighbours(nodes);
        FindWays(nodes);
        const std::vector<NavLeap> leaps = ChooseLeaps(found, onFoot, nodes);
        if (leaps.empty() && lifts.empty() && doors.empty()) return nodes;

        // Leaps, lifts and doors need nodes of their own, right at the edge.
        NodeChoice choice(found);
        for (const NavLeap& leap : leaps) {
            choice.Choose(leap.from);
            choice.Choose(leap.to);
        }
        for (const auto& stops : found.landings)
            for (const std::vector<int>& landings : stops)
                for (int landing : landings)
                    choice.Choose(landing);
        for (const auto& ends : found.thresholds)
            for (int end : ends)
                choice.Choose(end);
        // The ends were chosen before, so that other spots gather round them instead of getting
        // nodes of their own close by.
        choice.ChooseAll(spacing);
        choice.JoinMeetings(found.meetings);
        nodes = choice.MakeNodes();
        // Each lift adds two platforms later, which must fit as well.
        if (nodes.size() + 2 * lifts.size() > NavNodeSet::Limit) continue;
        FindNeighbours(nodes);
        for (size_t i = 0; i < doors.size(); ++i) {
            NavNode& before = nodes[choice.NumberOf(found.thresholds[i][0])];
            NavNode& behind = nodes[choice.NumberOf(found.thresholds[i][1])];
            // Doors go before leaps, so that a node which is both keeps its button.
            AddDoor(before, behind, doors[i].ends[0].buttonYaw);
            AddDoor(behind, before, doors[i].ends[1].buttonYaw);
        }
        for (const NavLeap& leap : leaps)
            AddLeap(nodes[choice.NumberOf(leap.from)], nodes[choice.NumberOf(leap.to)], leap.velocity);
        for (size_t i = 0; i < lifts.size(); ++i)
            AddLift(nodes, lifts[i], found.landings[i], choice);
        // Doors, leaps and lifts have added links since FindNeighbours, and the ways must know
        // them all.
        FindWays(nodes);
        return nodes;
    }
    throw std::runtime_error("the level is too large for its navigation graph");
}
