#include "entities/Character.h"
#include "entities/LevelRecord.h"
#include "entities/Sides.h"
#include "world/collision/CollisionWorld.h"
#include "world/navigation/NavigationGraph.h"
#include "world/navigation/WalkTests.h"
#include "world/Senses.h"

#include <algorithm>

// Places to go that lie near a character.

bool NavigationGraph::CanEnter(const Entity& entity, const NavNode& node) {
    return entity.isPlayer || node.busyUntil < Level().levelTime;
}

bool NavigationGraph::CanStepTo(const Entity& entity, const NavNode& node, int32_t step) {
    return (!entity.IsActor() || TraceStep(entity, node.position, nullptr)) &&
           CanWalkBetween(entity, node, node.IsLow(), step);
}

std::optional<Vector3> NavigationGraph::FindSteerDirection(Character& character, const Entity& other) {
    if (!nodes) return {};
    Vector3 toOther = Normalized(other.position - character.position);
    std::optional<Vector3> direction;
    float best = 0;
    for (int16_t index : nodes->Near(character.position)) {
        const NavNode& node = nodes->nodes[index];
        if (!CanEnter(character, node)) continue;
        Vector3 toNode = Normalized(node.position - character.position);
        float agreement = Dot(toNode, toOther);
        if (agreement < -0.2f || !CanStepTo(character, node, 16) || (direction && agreement < best)) continue;
        best = agreement;
        direction = toNode;
    }
    return direction;
}

std::optional<Vector3> NavigationGraph::FindStepOffNode(Character& character, Vector2 mins, Vector2 maxs) {
    if (!nodes) return {};
    RouteState& state = character.routeState;
    const NavNode* chosen = nodes->At(state.node);
    if (chosen && state.nodeTime > Level().levelTime - 0.5f) return chosen->position;
    auto isInside = [&](Vector3 p) { return mins.x < p.x && p.x < maxs.x && mins.y < p.y && p.y < maxs.y; };
    for (int16_t index : nodes->Near(character.position)) {
        const NavNode& node = nodes->nodes[index];
        if (!CanEnter(character, node) || isInside(node.position) || !CanStepTo(character, node, 4)) continue;
        state.node = node.index;
        state.nodeTime = Level().levelTime;
        return node.position;
    }
    return {};
}

// With a blade it has to get on to the enemy.
bool NavigationGraph::CanFightFrom(const Character& character, const NavNode& node, const Entity& enemy,
                                   bool hasBlade) {
    constexpr float charge = 256;
    if (!HasClearShotFrom(character, node.position, enemy) ||
        !IsBoxFree(node.position, character.boundsMin, character.boundsMax, &character, WalkTest::BodyMask))
        return false;
    return !hasBlade || (Distance(node.position, enemy.position) <= charge &&
                         IsWayFree(node.position, enemy.position, NavHull::Point, node.IsLow()) &&
                         HasFloorBetween({node.position, character.liquid.level}, enemy, node.IsLow(), 32));
}

std::optional<Vector3> NavigationGraph::FindOutlookNode(Character& character, Entity* enemy, bool hasBlade) {
    constexpr float unreachableHeight = 256;
    constexpr float goodEnough = 256;
    constexpr float longestWay = 640; // he may as well go up to the enemy
    float now = Level().levelTime;
    if (!enemy || !nodes || nodes->lastOutlookSearchTime == now) return {};
    nodes->lastOutlookSearchTime = now;
    character.travel.navQueryTime = now;
    if (hasBlade) {
        NavNextHop hop;
        if (Distance(character.position, enemy->position) > 256) return {};
        if (RouteToEntity(character, *enemy, hop) == RouteResult::None || hop.distance > 512) return {};
    }

    character.hunt.whom = enemy;
    std::optional<Vector3> place;
    float bestCost = longestWay;
    for (int16_t index : nodes->Near(character.position)) {
        const NavNode& node = nodes->nodes[index];
        bool isForeign = node.side != Side::None && node.side != character.side;
        if (node.flags & NavNodeFlag::Lift) continue; // it may be away
        if (!CanEnter(character, node) || (isForeign && (character.side != Side::Player || !character.leader)))
            continue;
        float cost = Distance(node.position, character.position);
        if (cost > bestCost) continue;
        bool isTooLow = node.position.z - enemy->position.z < -unreachableHeight;
        if (character.travel.leavesHeights && isTooLow) continue;

        NavNextHop hop;
        if (!CanFightFrom(character, node, *enemy, hasBlade) || RouteToNode(character, node, hop) == RouteResult::None)
            continue;
        cost = std::max(cost, static_cast<float>(hop.distance));
        if (cost > bestCost || !LeadsToEnemy(character, *enemy, *nodes->At(hop.nextNode), node)) continue;
        place = node.position;
        bestCost = cost;
        if (cost < goodEnough) break;
    }
    return place;
}

// The way comes near the enemy, passes him, or turns a corner.
bool NavigationGraph::LeadsToEnemy(const Character& character, const Entity& enemy, const NavNode& first,
                                   const NavNode& goal) const {
    Vector3 start = character.position, toEnemy = Normalized(enemy.position - start);
    float near = std::max(Distance(start, enemy.position) * 0.5f, 128.0f);
    Vector3 previous = start;
    const NavNode* node = &first;
    for (int32_t i = 0; node && i < nodes->Count(); ++i, node = nodes->NextToward(*node, goal)) {
        Vector3 place = node->position;
        bool isClose = Distance(place, enemy.position) < 200 || Distance(previous, enemy.position) < 200;
        if (isClose && Dot(Normalized(place - previous), toEnemy) > 0.5f) return true;
        if (i > 0 && Dot(Normalized(enemy.position - place), toEnemy) < -0.5f) return true;
        if (Distance(place, enemy.position) < near) return true;
        TraceResult leg = Collision().Trace(previous, place, &character, WalkTest::BodyMask);
        if (leg.startSolid || leg.fraction != 1) return true;
        previous = place;
    }
    return false;
}
