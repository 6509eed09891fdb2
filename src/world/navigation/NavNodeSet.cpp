#include "world/navigation/NavNodeSet.h"

#include <algorithm>

namespace {

constexpr float AreaSize = 5000; // the grid reaches so far from the middle of the map
constexpr int32_t LongestWay = 60000;

float UnroundedCell(float coordinate) {
    return coordinate / AreaSize * 16 + 16;
}

// The cell itself, and the one on the side that the coordinate leans to; -1 beyond the border.
std::array<int32_t, 2> CellsOf(float coordinate, int32_t count) {
    int32_t cell = NavNodeSet::CellOf(coordinate);
    int32_t other = UnroundedCell(coordinate) > static_cast<float>(cell) ? cell + 1 : cell - 1;
    return {cell, other < count ? other : -1};
}

} // namespace

NavNodeSet::NavNodeSet(std::vector<NavNode> newNodes) : nodes(std::move(newNodes)) {
    for (const NavNode& node : nodes)
        BuildGrid(node);
    ComputeRouteDistances();
}

int32_t NavNodeSet::CellOf(float coordinate) {
    float inside = coordinate <= -AreaSize ? -AreaSize + 1 : coordinate >= AreaSize ? AreaSize - 1 : coordinate;
    return std::min(static_cast<int32_t>(std::floor(UnroundedCell(inside) + 0.5f)), GridSize - 1);
}

void NavNodeSet::BuildGrid(const NavNode& node) {
    std::array<int32_t, 2> x = CellsOf(node.position.x, GridSize), y = CellsOf(node.position.y, GridSize);
    grid[x[0]][y[0]].push_back(node.index);
    if (x[1] >= 0) grid[x[1]][y[0]].push_back(node.index);
    if (y[1] >= 0) grid[x[0]][y[1]].push_back(node.index);
    if (x[1] >= 0 && y[1] >= 0) grid[x[1]][y[1]].push_back(node.index);
}

// Follows every chain of next hops to its end. Chains that never arrive lead nowhere.
void NavNodeSet::ComputeRouteDistances() {
    for (NavNode& node : nodes) {
        for (int32_t slot = 0; slot < node.neighbourCount; ++slot) {
            const NavNode& next = nodes[node.neighbours[slot]];
            auto length = static_cast<uint16_t>(static_cast<int32_t>(Distance(node.position, next.position)));
            node.nextHop[next.index] = {next.index, std::max<uint16_t>(1, length)};
        }
    }
    std::vector<NavNode*> chain;
    for (NavNode& start : nodes) {
        for (int32_t goal = 0; goal < Count(); ++goal) {
            if (goal == start.index || start.neighbourCount == 0) continue;
            // Down to the first node whose distance is known, then back with the sum.
            chain.clear();
            NavNode* node = &start;
            while (node->nextHop[goal].distance == 0 && node->nextHop[goal].nextNode >= 0 &&
                   chain.size() <= nodes.size()) {
                chain.push_back(node);
                node = &nodes[node->nextHop[goal].nextNode];
            }
            int32_t length = node->nextHop[goal].distance;
            for (auto i = chain.rbegin(); i != chain.rend(); ++i) {
                NavNextHop& hop = (*i)->nextHop[goal];
                if (length == 0) {
                    hop = {};
                } else {
                    length = std::min(length, LongestWay) + (*i)->nextHop[hop.nextNode].distance;
                    hop.distance = static_cast<uint16_t>(length);
                    length = hop.distance;
                }
            }
        }
    }
}
