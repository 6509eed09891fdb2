#pragma once

#include "player/PlayerEntity.h"
#include "support/BoxLevel.h"
#include "wayfinder/NavGraphBuilder.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"
#include "world/navigation/NavigationGraph.h"

#include <utility>
#include <vector>

// A level of a few boxes with all its entities, ways for characters, and the player at the beginning of a game.
class WalkedLevel : public BoxLevel {
public:
    WalkedLevel(const MapSource& source, std::vector<NavNode> ways, Vector3 playerPlace)
        : BoxLevel(source), nodes(std::move(ways)) {
        Begin(playerPlace);
    }
    // With the ways that lead on from `start`.
    WalkedLevel(const MapSource& source, Vector3 start, Vector3 playerPlace)
        : BoxLevel(source), nodes(BuildNavGraph({start})) {
        Begin(playerPlace);
    }
    ~WalkedLevel() { Navigation().SetNodes(nullptr); }

private:
    void Begin(Vector3 playerPlace) {
        Navigation().SetNodes(&nodes);
        World().SpawnMapEntities(map.entityText);
        Navigation().RelinkNodes();
        PlayerEntity& player = Player();
        player.ResetForNewGame();
        player.BeginLevel();
        player.position = playerPlace;
        Collision().LinkEntity(player);
    }

    NavNodeSet nodes;
};
