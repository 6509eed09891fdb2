#include "characters/navigation/NavigationGraph.h"

#include "foundation/Unbuilt.h"

std::unique_ptr<NavNodeSet> NavigationGraph::Load(std::string_view) {
    return Unbuilt<std::unique_ptr<NavNodeSet>>("NavigationGraph::Load");
}
void NavigationGraph::RelinkNodes() {
    Unbuilt("NavigationGraph::RelinkNodes");
}
