#pragma once

#include "foundation/Vector.h"

#include <cstddef>
#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

class Entity;

// A place that characters know the way to.
struct NavNode {
    Vector3 position;
};

// The navigation nodes of one level.
class NavNodeSet {
public:
    // None for a number that no node has.
    const NavNode* At(int32_t index) const {
        return index >= 0 && static_cast<size_t>(index) < nodes.size() ? &nodes[index] : nullptr;
    }

    std::vector<NavNode> nodes;
};

// Finds ways through the current level.
class NavigationGraph {
public:
    // Empty for maps without navigation.
    std::unique_ptr<NavNodeSet> Load(std::string_view mapName);
    void SetNodes(NavNodeSet* newNodes) { nodes = newNodes; }
    // A fresh search doesn't trust the node that the entity was near last.
    const NavNode* FindNearestNode(Entity& entity, bool freshSearch);
    // Where the entity's route leads next, none when it has no route.
    const NavNode* NextNodeOf(const Entity& entity) const;
    // After the entities of a save have taken the place of those the nodes knew.
    void RelinkNodes();

private:
    NavNodeSet* nodes = nullptr;
};
