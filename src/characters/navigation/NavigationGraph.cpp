/*
 * Looks up the node that an entity's route leads to next, in a node set that the graph points to
 * but doesn't own.
 */
#include "characters/navigation/NavigationGraph.h"

#include "entities/Entity.h"
#include "foundation/Unbuilt.h"

std::unique_ptr<NavNodeSet> NavigationGraph::Load(std::string_view) {
    return Unbuilt<std::unique_ptr<NavNodeSet>>("NavigationGraph::Load");
}
const NavNode* NavigationGraph::FindNearestNode(Entity&, bool) {
    return Unbuilt<const NavNode*>("NavigationGraph::FindNearestNode");
}

// Routes count nodes from 1.
const NavNode* NavigationGraph::NextNodeOf(const Entity& entity) const {
    // A nextNode of 1 is index 0, while 0 becomes -1, for which At gives none.
    return nodes ? nodes->At(entity.routeState.nextNode - 1) : nullptr;
}

void NavigationGraph::RelinkNodes() {
    Unbuilt("NavigationGraph::RelinkNodes");
}
