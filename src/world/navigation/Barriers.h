#pragma once

#include "world/navigation/NavNodeSet.h"

#include <array>
#include <cstdint>
#include <utility>
#include <vector>

// Gates, engines and the like that stand on ways which the graph takes for open. Somebody has run into them; they count
// until they move.
class NavBarriers {
public:
    using Way = std::pair<int16_t, int16_t>; // from a node to its neighbour

    void Clear() { barriers.clear(); }
    void Add(Entity& thing, std::vector<Way> ways);
    bool IsKnown(const Entity& thing) const;
    // The next nodes on a way, with nothing behind its end.
    using WayAhead = std::array<const NavNode*, 5>;
    // The walker's way, round what is shut or too deep for him; he comes down to the water for who is in it. Empty when
    // there is none on foot.
    WayAhead FindWay(const NavNodeSet& nodes, const NavNode& from, const NavNode& goal, const Entity& walker) const;

private:
    struct Barrier {
        EntityRef thing;
        int32_t linkCount;
        std::vector<Way> ways;

        bool Stands() const;
    };

    bool IsShut(Way way) const;
    bool IsWayOpen(const NavNodeSet& nodes, const NavNode& from, const NavNode& goal, const Entity* keepsDry) const;
    WayAhead FindDetour(const NavNodeSet& nodes, const NavNode& from, const NavNode& goal,
                        const Entity* keepsDry) const;

    std::vector<Barrier> barriers;
};
