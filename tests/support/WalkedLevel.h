#pragma once

#include "support/BoxLevel.h"
#include "wayfinder/NavGraphBuilder.h"
#include "world/EntityWorld.h"
#include "world/navigation/NavigationGraph.h"

#include <utility>
#include <vector>

// A level of a few boxes with all its entities, ways for characters, and the player, whom they know.
class WalkedLevel : public BoxLevel {
public:
    WalkedLevel(const MapSource& source, std::vector<NavNode> ways, Vector3 playerPlace, int32_t weapon = 0)
        : BoxLevel(source), nodes(std::move(ways)) {
        Begin(playerPlace, weapon);
    }
    // With the ways that lead on from `start`.
    WalkedLevel(const MapSource& source, Vector3 start, Vector3 playerPlace, int32_t weapon = 0)
        : BoxLevel(source), nodes(BuildNavGraph({start})) {
        Begin(playerPlace, weapon);
    }
    ~WalkedLevel() { Navigation().SetNodes(nullptr); }

private:
    void Begin(Vector3 playerPlace, int32_t weapon) {
        Navigation().SetNodes(&nodes);
        World().SpawnMapEntities(map.entityText);
        Navigation().RelinkNodes();
        PlacePlayer(playerPlace, weapon);
    }

    NavNodeSet nodes;
};
