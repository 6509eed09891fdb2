#include "engine/Resources.h"
#include "support/BuiltLevel.h"
#include "support/ShippedGame.h"
#include "world/navigation/GraphFile.h"

#include <gtest/gtest.h>

namespace {

constexpr const char* Trial = "trial_"; // one has to do more there than to walk

int NodeAt(const NavNodeSet& nodes, Vector3 place) {
    constexpr float reach = 200;
    float best = reach;
    int found = -1;
    for (const NavNode& node : nodes.nodes) {
        float distance = Distance(node.position, place);
        if (distance >= best) continue;
        best = distance;
        found = node.index;
    }
    return found;
}

} // namespace

// From each start of a level one gets to all its exits, with a leap here and there: no furniture built of brushes and
// no wall bars the way.
TEST(Reach, EveryExitFromEveryStart) {
    engine::Resources::SetContentFolder(BuiltLevel::Folder);
    if (!ShippedGame::IsBuilt()) GTEST_SKIP() << "`ninja playable` builds the levels";
    for (const std::string& name : BuiltLevel::Names()) {
        const auto file = engine::Resources::ReadFile("maps/graph/" + name + ".bytes");
        if (!file || name.starts_with(Trial)) continue;
        const NavNodeSet nodes(ReadNavGraph(*file));
        std::vector<int> starts, exits;
        for (const SourceEntity& entity : BuiltLevel::ReadSource(name).entities) {
            const std::string& kind = *entity.Find("classname");
            const bool isOnFerry = name == "opening_0"; // whose play goes ashore
            const std::string* label = entity.Find("label");
            const bool isAfterFilm = label && *label == "after_supper"; // a film takes him there, and the next one away
            if (kind.starts_with("player_start") && !isOnFerry && !isAfterFilm)
                starts.push_back(NodeAt(nodes, entity.origin));
            if (!kind.starts_with("map_exit")) continue;
            const bool isForArrival = entity.Find("map")->starts_with(Trial);
            if (!isForArrival) exits.push_back(NodeAt(nodes, entity.origin));
        }
        for (int start : starts) {
            for (int exit : exits) {
                ASSERT_TRUE(start >= 0 && exit >= 0) << name;
                EXPECT_TRUE(start == exit || nodes.At(start)->nextHop[exit].nextNode >= 0)
                    << name << ": no way from node " << start << " to the exit at node " << exit;
            }
        }
    }
}
