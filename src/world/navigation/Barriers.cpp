#include "world/navigation/Barriers.h"

#include "entities/Entity.h"
#include "world/physics/Footing.h"

#include <algorithm>
#include <queue>

bool NavBarriers::Barrier::Stands() const {
    return thing && thing->isActive && thing->linkCount == linkCount;
}

void NavBarriers::Add(Entity& thing, std::vector<Way> ways) {
    std::erase_if(barriers, [](const Barrier& barrier) { return !barrier.Stands(); });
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
    for (int32_t i = 0; node != &goal && i < nodes.Count(); ++i) {
        const NavNode* next = nodes.NextToward(*node, goal);
        if (!next || IsShut({node->index, next->index})) return false;
        if (keepsDry && IsTooDeep(*keepsDry, next->position)) return false;
        node = next;
    }
    return true;
}

const NavNode* NavBarriers::NextToward(const NavNodeSet& nodes, const NavNode& from, const NavNode& goal,
                                       const Entity& walker) const {
    const Entity* keepsDry = IsTooDeep(walker, goal.position) ? nullptr : &walker;
    const NavNode* next = nodes.NextToward(from, goal);
    if (!next || IsWayOpen(nodes, from, goal, keepsDry)) return next;

    struct Step {
        float length;
        int16_t node, first; // where it has got to, and how it began
        bool operator>(const Step& other) const { return length > other.length; }
    };
    std::vector<bool> isKnown(nodes.nodes.size());
    std::priority_queue<Step, std::vector<Step>, std::greater<>> open;
    open.push({0, from.index, -1});
    while (!open.empty()) {
        const Step step = open.top();
        open.pop();
        if (step.node == goal.index) return nodes.At(step.first);
        if (isKnown[step.node]) continue;
        isKnown[step.node] = true;
        const NavNode& here = nodes.nodes[step.node];
        const bool hasLeft = step.first >= 0;
        if (keepsDry && hasLeft && IsTooDeep(*keepsDry, here.position)) continue;
        for (int32_t slot = 0; slot < here.neighbourCount; ++slot) {
            const NavNode& there = nodes.nodes[here.neighbours[slot]];
            const bool isOnFoot = !(there.flags & NavNodeFlag::Lift) && there.index != here.leapNode;
            if (!isOnFoot || isKnown[there.index] || IsShut({here.index, there.index})) continue;
            const int16_t first = hasLeft ? step.first : there.index;
            open.push({step.length + Distance(here.position, there.position), there.index, first});
        }
    }
    return nullptr;
}
