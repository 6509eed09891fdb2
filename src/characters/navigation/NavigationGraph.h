#pragma once

#include <memory>
#include <string_view>

// The navigation nodes of one level.
class NavNodeSet {};

// Finds ways through the current level.
class NavigationGraph {
public:
    // Empty for maps without navigation.
    std::unique_ptr<NavNodeSet> Load(std::string_view mapName);
    void SetNodes(NavNodeSet* newNodes) { nodes = newNodes; }
    // After the entities of a save have taken the place of those the nodes knew.
    void RelinkNodes();

private:
    NavNodeSet* nodes = nullptr;
};
