/*
 * Searches the nodes near a character for one from which it can fight its enemy, and accepts only
 * ways that bring it closer to him or round a corner. Straight distance sorts out candidates
 * before the dearer tests of shot, route and way, and each accepted node lowers the limit for the
 * rest. A search marks the node set for this level time, which stops a second one in the same step
 * and FindWayRound too.
 */
#include "characters/places/FightingPlaces.h"

#include "entities/Character.h"
#include "entities/LevelRecord.h"
#include "entities/Sides.h"
#include "world/collision/CollisionWorld.h"
#include "world/navigation/NavigationGraph.h"
#include "world/navigation/WalkTests.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"

#include <algorithm>

namespace {

// With a blade it has to get on to the enemy.
bool CanFightFrom(const Character& character, const NavNode& node, const Entity& enemy) {
    constexpr float charge = 256;
    if (!HasClearShotFrom(character, node.position, enemy) ||
        !IsBoxFree(node.position, character.boundsMin, character.boundsMax, &character, WalkTest::BodyMask))
        return false;
    // Without a blade, a clear shot and room for the body are enough. With one, the enemy must
    // also be within 256, with a free way and a floor between.
    return !HasBlade(character) ||
           (Distance(node.position, enemy.position) <= charge &&
            NavigationGraph::IsWayFree(node.position, enemy.position, NavHull::Point, node.IsLow()) &&
            NavigationGraph::HasFloorBetween({node.position, character.liquid.level}, enemy, node.IsLow(), 32));
}

// The way comes near the enemy, passes him, or turns a corner.
bool LeadsToEnemy(const Character& character, const Entity& enemy, const NavNodeSet& nodes, const NavNode& first,
                  const NavNode& goal) {
    Vector3 start = character.position, toEnemy = Normalized(enemy.position - start);
    // Half the distance, but at least 128: an enemy 200 away gives 128, one 400 away gives 200.
    float near = std::max(Distance(start, enemy.position) * 0.5f, 128.0f);
    Vector3 previous = start;
    const NavNode* node = &first;
    for (int32_t i = 0; node && i < nodes.Count(); ++i, node = nodes.NextToward(*node, goal)) {
        Vector3 place = node->position;
        bool isClose = Distance(place, enemy.position) < 200 || Distance(previous, enemy.position) < 200;
        if (isClose && Dot(Normalized(place - previous), toEnemy) > 0.5f) return true;
        if (i > 0 && Dot(Normalized(enemy.position - place), toEnemy) < -0.5f) return true;
        if (Distance(place, enemy.position) < near) return true;
        TraceResult leg = Collision().Trace(previous, place, &character, WalkTest::BodyMask);
        // The body can't go straight along this leg, which counts as a corner and so as a gain.
        if (leg.startSolid || leg.fraction != 1) return true;
        previous = place;
    }
    return false;
}

} // namespace

std::optional<Vector3> FindOutlookNode(Character& character, Entity& enemy) {
    constexpr float unreachableHeight = 256;
    constexpr float goodEnough = 256;
    constexpr float longestWay = 640; // he may as well go up to the enemy
    float now = Level().levelTime;
    NavNodeSet* const nodes = Navigation().GetNodes();
    if (!nodes || nodes->lastOutlookSearchTime == now) return {};
    nodes->lastOutlookSearchTime = now;
    character.travel.navQueryTime = now;
    // The set is marked already, so a blade bearer who is turned away here uses up the step's
    // search for the others as well.
    if (HasBlade(character)) {
        NavNextHop hop;
        if (Distance(character.position, enemy.position) > 256) return {};
        if (Navigation().RouteToEntity(character, enemy, hop) == RouteResult::None || hop.distance > 512) return {};
    }

    character.hunt.whom = &enemy;
    std::optional<Vector3> place;
    float bestCost = longestWay;
    for (int16_t index : nodes->Near(character.position)) {
        const NavNode& node = nodes->nodes[index];
        bool isForeign = node.side != Side::None && node.side != character.side;
        if (node.flags & NavNodeFlag::Lift) continue; // it may be away
        // Only the player's side may use another side's nodes, and only while the character has a
        // leader.
        if (!NavigationGraph::CanEnter(character, node) ||
            (isForeign && (character.side != Side::Player || !character.leader)))
            continue;
        float cost = Distance(node.position, character.position);
        if (cost > bestCost) continue;
        // With the enemy at height 300 a node at 0 lies 300 below him, which is too low.
        bool isTooLow = node.position.z - enemy.position.z < -unreachableHeight;
        if (character.travel.leavesHeights && isTooLow) continue;

        NavNextHop hop;
        if (!CanFightFrom(character, node, enemy) ||
            Navigation().RouteToNode(character, node, hop) == RouteResult::None)
            continue;
        // The longer measure counts: 200 in a straight line but 350 on foot costs 350, and so
        // doesn't end the search below. As the first node under 256 does end it, the result
        // needn't be the cheapest.
        cost = std::max(cost, static_cast<float>(hop.distance));
        if (cost > bestCost || !LeadsToEnemy(character, enemy, *nodes, *nodes->At(hop.nextNode), node)) continue;
        place = node.position;
        bestCost = cost;
        if (cost < goodEnough) break;
    }
    return place;
}
