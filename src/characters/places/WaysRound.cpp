/*
 * Finds another way to a place with a clear shot when comrades block the usual one. It follows the
 * usual way first and gives up if that is free. Otherwise it collects the nodes within a permitted
 * detour, sorts them by the length of the way and takes the first that sees the enemy and is
 * reached past nobody. It heeds the mark that FindOutlookNode leaves on the node set, but sets
 * none itself.
 */
#include "characters/places/FightingPlaces.h"

#include "entities/Character.h"
#include "entities/LevelRecord.h"
#include "entities/Sides.h"
#include "world/EntitySearch.h"
#include "world/navigation/NavigationGraph.h"
#include "world/Senses.h"

#include <algorithm>
#include <vector>

// How somebody comes at his enemy from another side than those before him.

namespace {

// Where those who have gone before him fight the same enemy, or have fallen.
std::vector<Vector3> PlacesOfComrades(const Character& character, const Entity& enemy) {
    const float distance = Distance(character.position, enemy.position);
    std::vector<Vector3> places;
    for (const Entity* each : ActiveEntities()) {
        const Character* comrade = each->AsCharacter();
        if (!comrade || comrade == &character || comrade->side != character.side) continue;
        // Only those at least as near to the enemy can be in the way. The living count if they
        // fight the same enemy, the fallen whatever they fought.
        if (Distance(comrade->position, enemy.position) > distance) continue;
        if (!comrade->IsAlive() || comrade->enemy == &enemy) places.push_back(comrade->position);
    }
    return places;
}

// What the enemy can be seen and shot from. Nobody asks for a node twice.
class Outlooks {
public:
    // One answer for each node, found by its index. It keeps references to the character and the
    // enemy, so it must not outlast the search.
    Outlooks(const Character& character, const Entity& enemy, const NavNodeSet& nodes)
        : character(character), enemy(enemy), known(static_cast<size_t>(nodes.Count()), Answer::Unknown) {}

    bool Has(const NavNode& node) {
        Answer& answer = known[node.index];
        if (answer == Answer::Unknown)
            answer = HasClearShotFrom(character, node.position, enemy) ? Answer::Yes : Answer::No;
        return answer == Answer::Yes;
    }

private:
    enum class Answer : uint8_t { Unknown, No, Yes };

    const Character& character;
    const Entity& enemy;
    std::vector<Answer> known;
};

} // namespace

std::optional<Vector3> FindWayRound(Character& character, Entity& enemy) {
    constexpr float elbowRoom = 100, tooClose = 200;
    constexpr int32_t longestDetour = 800;
    const NavNodeSet* const nodes = Navigation().GetNodes();
    if (!nodes || nodes->lastOutlookSearchTime == Level().levelTime) return {};
    const NavNode* start = Navigation().FindNearestNode(character);
    const NavNode* goal = Navigation().FindNearestNode(enemy);
    if (!start || !goal || !nodes->NextToward(*start, *goal)) return {};

    Outlooks outlooks(character, enemy, *nodes);
    const std::vector<Vector3> comrades = PlacesOfComrades(character, enemy);
    const auto isCrowded = [&](const NavNode& node) {
        return std::ranges::any_of(comrades, [&](Vector3 other) { return Distance(other, node.position) < elbowRoom; });
    };
    // As far as the first node from which he sees his enemy; none when a comrade is in the way.
    const auto comesOutAt = [&](const NavNode& end) -> const NavNode* {
        const NavNode* node = start;
        for (int32_t i = 0; node && i < nodes->Count(); ++i, node = nodes->NextToward(*node, end)) {
            // Tested before the outlook, so a node that sees the enemy but has a comrade within
            // 100 counts as blocked.
            if (isCrowded(*node) || (node->flags & NavNodeFlag::Lift)) return nullptr;
            if (node == &end || outlooks.Has(*node)) break;
        }
        return node;
    };
    // With nobody ahead, or with the usual way open, there is nothing to go round.
    if (comrades.empty() || comesOutAt(*goal)) return {};

    std::vector<const NavNode*> ends;
    // If the usual way is 500 long, detours up to 1300 are considered.
    const int32_t longestWay = start->nextHop[goal->index].distance + longestDetour;
    for (const NavNode& node : nodes->nodes) {
        const NavNextHop& way = start->nextHop[node.index];
        const bool isForeign = node.side != Side::None && node.side != character.side;
        if (way.nextNode < 0 || way.distance > longestWay || isForeign || node.IsLow()) continue;
        if (NavigationGraph::CanEnter(character, node) && Distance(node.position, enemy.position) > tooClose)
            ends.push_back(&node);
    }
    // The shortest way comes first, so the search below can stop at the first match, and shots are
    // tested only as far as that.
    std::ranges::sort(ends, {}, [&](const NavNode* node) { return start->nextHop[node->index].distance; });
    const auto end = std::ranges::find_if(
        ends, [&](const NavNode* node) { return outlooks.Has(*node) && comesOutAt(*node) == node; });
    // The node must itself be the first on its way that sees the enemy. One that lies behind an
    // earlier outlook is passed over.
    NavNextHop hop;
    if (end == ends.end() || Navigation().RouteToNode(character, **end, hop) == RouteResult::None) return {};
    // Index 6 is stored as 7, since routes count from 1.
    character.routeState.nextNode = static_cast<int16_t>(hop.nextNode + 1);
    return (*end)->position;
}
