/*
 * Remembers things that block ways of the graph and leads walkers round them. A barrier keeps the
 * link count its thing had when it was added; it counts only while the thing is active and has
 * that same number. FindWay follows the graph's ready-made hops if they are all open, and
 * otherwise leaves it to a shortest-path search over the ways on foot. Either gives the first
 * nodes after the start, not the start itself.
 */
#include "world/navigation/Barriers.h"

#include "entities/Entity.h"
#include "world/physics/Footing.h"

#include <algorithm>
#include <queue>

bool NavBarriers::Barrier::Stands() const {
    return thing && thing->isActive && thing->linkCount == linkCount;
}

void NavBarriers::Add(Entity& thing, std::vector<Way> ways) {
    // Outdated barriers are thrown out only here, so the queries have to ask each one whether it
    // still stands.
    std::erase_if(barriers, [](const Barrier& barrier) { return !barrier.Stands(); });
    // IsShut looks the way up by binary search, which needs this order.
    std::ranges::sort(ways);
    barriers.push_back({EntityRef(&thing), thing.linkCount, std::move(ways)});
}

bool NavBarriers::IsKnown(const Entity& thing) const {
    return std::ranges::any_of(barriers,
                               [&](const Barrier& barrier) { return barrier.thing == &thing && barrier.Stands(); });
}

bool NavBarriers::IsShut(Way way) const {
    return std::ranges::any_of(barriers, [&](const Barrier& barrier) {
        return std::ranges::binary_search(barrier.ways, way) && barrier.Stands();
    });
}

bool NavBarriers::IsWayOpen(const NavNodeSet& nodes, const NavNode& from, const NavNode& goal,
                            const Entity* keepsDry) const {
    const NavNode* node = &from;
    // The number of nodes bounds the loop in case the hops run in a circle.
    for (int32_t i = 0; node != &goal && i < nodes.Count(); ++i) {
        const NavNode* next = nodes.NextToward(*node, goal);
        if (!next || IsShut({node->index, next->index})) return false;
        if (keepsDry && IsTooDeep(*keepsDry, next->position)) return false;
        node = next;
    }
    return true;
}

NavBarriers::WayAhead NavBarriers::FindWay(const NavNodeSet& nodes, const NavNode& from, const NavNode& goal,
                                           const Entity& walker) const {
    WayAhead way{};
    if (!nodes.NextToward(from, goal)) return way;
    // Null turns the depth test off for the whole way, not just for its end.
    const Entity* keepsDry = IsTooDeep(walker, goal.position) ? nullptr : &walker;
    if (!IsWayOpen(nodes, from, goal, keepsDry)) return FindDetour(nodes, from, goal, keepsDry);
    const NavNode* node = &from;
    for (auto next = way.begin(); node && next != way.end(); ++next)
        *next = node = nodes.NextToward(*node, goal);
    return way;
}

NavBarriers::WayAhead NavBarriers::FindDetour(const NavNodeSet& nodes, const NavNode& from, const NavNode& goal,
                                              const Entity* keepsDry) const {
    constexpr int16_t unknown = -1;
    struct Step {
        float length;
        int16_t node, before; // where it has got to, and from where
        bool operator>(const Step& other) const { return length > other.length; }
    };
    // Also marks which nodes are settled; the start becomes its own predecessor.
    std::vector<int16_t> nodeBefore(nodes.nodes.size(), unknown);
    std::priority_queue<Step, std::vector<Step>, std::greater<>> open;
    open.push({0, from.index, from.index});
    while (!open.empty() && nodeBefore[goal.index] == unknown) {
        const Step step = open.top();
        open.pop();
        // A node may be queued more than once. If it waits with 300 and with 250, the 250 comes
        // out first and the 300 is skipped here.
        if (nodeBefore[step.node] != unknown) continue;
        nodeBefore[step.node] = step.before;
        const NavNode& here = nodes.nodes[step.node];
        // A node too deep is settled but leads nowhere, so no way passes through it. The start is
        // exempt, as the walker is there already.
        if (keepsDry && &here != &from && IsTooDeep(*keepsDry, here.position)) continue;
        for (int32_t slot = 0; slot < here.neighbourCount; ++slot) {
            const NavNode& there = nodes.nodes[here.neighbours[slot]];
            // Only the leap itself is left out; the other neighbours of a jump node can still be
            // walked to.
            const bool leaps = (here.flags & NavNodeFlag::Jump) && there.index == here.leapNode;
            const bool isOnFoot = !(there.flags & NavNodeFlag::Lift) && !leaps;
            if (!isOnFoot || nodeBefore[there.index] != unknown || IsShut({here.index, there.index})) continue;
            open.push({step.length + Distance(here.position, there.position), there.index, here.index});
        }
    }

    WayAhead way{};
    if (nodeBefore[goal.index] == unknown) return way;
    std::vector<const NavNode*> wayBack;
    // Runs from the goal back to the start: 3 to 5 to 9 is gathered as 9, 5 and copied in reverse.
    for (const NavNode* node = &goal; node != &from; node = nodes.At(nodeBefore[node->index]))
        wayBack.push_back(node);
    std::copy_n(wayBack.rbegin(), std::min(wayBack.size(), way.size()), way.begin());
    return way;
}
