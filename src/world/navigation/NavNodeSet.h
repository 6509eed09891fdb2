#pragma once

#include "entities/EntityRef.h"
#include "entities/LiquidLevel.h"
#include "foundation/Vector.h"

#include <array>
#include <cstdint>
#include <vector>

namespace NavNodeFlag {
inline constexpr int32_t Jump = 0x1;    // its special link is a leap
inline constexpr int32_t Lift = 0x4;    // it stands where a lift stops
inline constexpr int32_t Device = 0x10; // a switch is used from here
inline constexpr int32_t Low = 0x20;    // one has to crouch here
} // namespace NavNodeFlag

// How to go on from one node toward another.
struct NavNextHop {
    int16_t nextNode = -1; // -1: no way leads there
    uint16_t distance = 0; // along the whole way
};

// A place that characters know the way to.
struct NavNode {
    static constexpr int32_t NeighbourLimit = 15;

    int16_t index = 0;
    int16_t flags = 0; // NavNodeFlag
    Vector3 position;
    Vector3 leapVelocity;  // with which a character sets out across the special link
    int16_t leapNode = -1; // where that link leads; -1: there is none
    int16_t leapYaw = 0;
    int32_t liquidLevel = LiquidLevel::Dry;
    int32_t side = 0; // whom it is kept for; 0: anybody
    std::array<int16_t, NeighbourLimit> neighbours{};
    int16_t neighbourCount = 0;
    std::vector<NavNextHop> nextHop; // for each node of the graph

    float busyUntil = 0; // somebody is on the way here
    EntityRef device;
    float sightTime = 0; // when `sightVisible` was found
    bool sightVisible = false;

    bool IsLow() const { return (flags & NavNodeFlag::Low) != 0; }
};

// The navigation nodes of one level.
class NavNodeSet {
public:
    static constexpr int32_t Limit = 700;
    static constexpr int32_t GridSize = 32; // cells along each side of the world

    NavNodeSet() = default;
    // Takes the nodes with their neighbours and next hops, and finds the length of every way.
    explicit NavNodeSet(std::vector<NavNode> nodes);

    int32_t Count() const { return static_cast<int32_t>(nodes.size()); }
    // None for a number that no node has.
    NavNode* At(int32_t index) { return index >= 0 && index < Count() ? &nodes[index] : nullptr; }
    const NavNode* At(int32_t index) const { return const_cast<NavNodeSet*>(this)->At(index); }
    // Where the way from one node to another goes on; none when there is no way.
    const NavNode* NextToward(const NavNode& from, const NavNode& to) const {
        return At(from.nextHop[to.index].nextNode);
    }
    // The nodes in the cell around a place: surely those within 156 units. Empty for a cell without any.
    const std::vector<int16_t>& Near(Vector3 place) const { return grid[CellOf(place.x)][CellOf(place.y)]; }
    const std::vector<int16_t>& InCell(int32_t x, int32_t y) const { return grid[x][y]; }
    static int32_t CellOf(float coordinate);

    std::vector<NavNode> nodes;
    float lastOutlookSearchTime = 0; // the two searches that run once a step for all characters
    float lastCoverSearchTime = 0;

private:
    void BuildGrid(const NavNode& node);
    void ComputeRouteDistances();

    std::array<std::array<std::vector<int16_t>, GridSize>, GridSize> grid;
};
