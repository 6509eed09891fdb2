/*
 * Picks where a character should head from the nodes listed for its grid cell. Both searches drop
 * nodes that CanEnter finds busy or CanStepTo can't reach. FindSteerDirection then compares
 * directions, while FindStepOffNode takes the first node that fits and remembers it in routeState,
 * which FindNearestNode uses too.
 */
#include "entities/Character.h"
#include "entities/LevelRecord.h"
#include "world/navigation/NavigationGraph.h"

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
        // Both vectors have length 1, so -0.2 allows up to about 101 degrees away from the other.
        // Asking for `direction` lets a first node with -0.1 in, although `best` starts at 0.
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
    // For half a second the same node is given again, so the goal doesn't change with each call.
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
