/*
 * Answers where to head next, as a straight walk or as a node, and reports it through the hop.
 * Somebody close who can be walked to is a direct goal; otherwise FindNearestNode turns mover and
 * target into nodes, the barriers yield the next nodes between them, and SkipAhead drops those
 * that a straight walk makes needless. FindNearestNode keeps its answer in the entity's
 * routeState, so asking for a route also changes the target. NoticeBarrier adds to the barriers
 * that later routes are asked from.
 */
#include "assets/map/MapFormat.h"
#include "entities/Entity.h"
#include "entities/LevelRecord.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"
#include "world/navigation/NavigationGraph.h"
#include "world/navigation/WalkTests.h"
#include "world/physics/Footing.h"

#include <cmath>
#include <limits>

// How to get from one place to another along the nodes.

namespace {

// Gets through where only the low nodes lead.
bool IsLow(const Entity& entity) {
    return entity.boundsMax.z < 30;
}

// The player's own way is tested only close by.
bool IsWithin(float distance, float limit, const Entity& entity) {
    // For the player the smaller of `limit` and 64 applies: with a limit of 384, a target 100
    // units away already needs the nodes.
    return distance < limit && (!entity.isPlayer || distance <= 64);
}

// A shut door is no barrier then: whoever comes up to it gets through. The leaf of an open one may be in the way.
bool OpensToAnybody(const Entity& thing) {
    return thing.IsDoor() && thing.interaction.lockCode == 0 && thing.label.empty() && !thing.IsAtFarEnd();
}

// The last answer counts for a while, also when no node was near; longest for what never moves.
bool IsStillNearest(const Entity& entity, const NavNode* last) {
    const float now = Level().levelTime;
    const float found = entity.routeState.nodeTime;
    // A fixed node is kept for good, but a miss is searched again after 3 seconds. Without `found
    // != 0`, an entity never searched for would count as a fresh miss early on: at level time 2, 0
    // >= -1 holds.
    if (entity.routeState.flags & RouteFlag::FixedNode) return last || (found != 0 && found >= now - 3);
    // A found node lasts half a second and a miss 0.2 seconds, except for the player, whose misses
    // are searched again at once.
    return last ? found > now - 0.5f : !entity.isPlayer && found > now - 0.2f;
}

NavNextHop DirectHop(float distance) {
    return {-1, static_cast<uint16_t>(static_cast<int32_t>(distance))};
}

} // namespace

// Routes count nodes from 1.
const NavNode* NavigationGraph::NextNodeOf(const Entity& entity) const {
    // A nextNode of 1 means node 0, and 0 becomes -1, for which At gives none.
    return nodes ? nodes->At(entity.routeState.nextNode - 1) : nullptr;
}

NavNode* NavigationGraph::FindNearestNode(Entity& entity, bool freshSearch) {
    if (!nodes) return nullptr;
    RouteState& state = entity.routeState;
    // A time of 0 means that nothing was searched yet, so `state.node` says nothing unless the
    // node is fixed.
    const bool hasAnswer = state.nodeTime != 0 || (state.flags & RouteFlag::FixedNode);
    NavNode* last = hasAnswer ? nodes->At(state.node) : nullptr;
    if (!freshSearch && IsStillNearest(entity, last)) return last;

    NavNode* nearest = FindLiftStop(entity);
    if (!nearest) nearest = FindNodeAround(entity);
    if (!nearest && !entity.IsActor()) nearest = FindNodeBelow(entity);
    // A miss is stored as well, with -1, so that IsStillNearest can hold off the next search.
    state.nodeTime = Level().levelTime;
    state.node = nearest ? nearest->index : int16_t{-1};
    return nearest;
}

// The nodes of a lift are for those who stand on it: for everybody else it may be away.
NavNode* NavigationGraph::FindLiftStop(const Entity& entity) {
    constexpr float sameFloor = 32;
    if (!entity.standingOn) return nullptr;
    for (int16_t index : nodes->Near(entity.position)) {
        NavNode& node = nodes->nodes[index];
        bool isOfLift = (node.flags & NavNodeFlag::Lift) && node.device == entity.standingOn;
        // The stops of one lift share it as their device, so the height tells them apart: a stop
        // 100 units further up doesn't match.
        if (isOfLift && std::fabs(node.position.z - entity.position.z) < sameFloor) return &node;
    }
    return nullptr;
}

// One that somebody couldn't get to just now only counts when there is no other.
NavNode* NavigationGraph::FindNodeAround(const Entity& entity) {
    constexpr float goodEnough = 64;
    constexpr float lastResort = 1000;
    NavNode* best = nullptr;
    float bestDistance = std::numeric_limits<float>::infinity();
    const int32_t step = GetWalkTestStep(entity);
    for (int16_t index : nodes->Near(entity.position)) {
        NavNode& node = nodes->nodes[index];
        // A busy node 50 units away counts as 1050, so it loses to a free one at 300 and can't end
        // the search early.
        const float distance = Distance(node.position, entity.position) + (CanEnter(entity, node) ? 0 : lastResort);
        if ((node.flags & NavNodeFlag::Lift) || distance > bestDistance) continue;
        if (!CanStepTo(entity, node, step)) continue;
        best = &node;
        bestDistance = distance;
        if (distance < goodEnough) break;
    }
    return best;
}

// Where somebody who stands on a crate would come down, or how to get to a place on which somebody stands.
NavNode* NavigationGraph::FindNodeBelow(const Entity& entity) {
    constexpr Vector3 overEdges{0, 0, 24};
    NavNode* best = nullptr;
    float bestDistance = 208;
    for (int16_t index : nodes->Near(entity.position)) {
        NavNode& node = nodes->nodes[index];
        float distance = Distance(node.position, entity.position);
        if (distance > bestDistance || node.position.z > entity.position.z) continue;
        if (node.flags & NavNodeFlag::Lift) continue;
        // Sight is enough here, since the way down from a crate would fail a walk test. Both ends
        // are raised so that the edge doesn't block the line.
        TraceResult sight =
            Collision().Trace(entity.position + overEdges, node.position + overEdges, &entity, ContentMask::Solid);
        if (sight.fraction < 1) continue;
        best = &node;
        bestDistance = distance;
    }
    return best;
}

const NavNode* NavigationGraph::SkipAhead(const Entity& mover, const NavNode* first,
                                          std::span<const NavNode* const> ahead) {
    const NavNode* best = first;
    for (const NavNode* node : ahead) {
        if (!node || (node->flags & NavNodeFlag::Lift)) break; // it may have to be called from the node before
        // A node that can't be walked to doesn't end the search: if the first fails and the second
        // passes, the second is taken. `first` itself is not tested.
        if (CanWalkBetween(mover, *node, IsLow(mover), GetWalkTestStep(mover))) best = node;
    }
    return best;
}

// On a crate, say. From afar the way up looks like a slope, but only who heads for a node climbs.
bool NavigationGraph::IsOnNodeAbove(const Entity& mover, Entity& place) {
    constexpr float stair = 24;
    if (place.AsCharacter() || place.position.z - mover.position.z <= stair) return false;
    const NavNode* node = FindNearestNode(place);
    return node && node->position == place.position;
}

RouteResult NavigationGraph::RouteToEntity(Entity& mover, Entity& target, NavNextHop& hop, const NavNode* start) {
    float distance = Distance(mover.position, target.position);
    // The cheap distance check comes first, and the walk test with its many sweeps last.
    if (IsWithin(distance, target.isPlayer ? 1024 : 384, mover) && !IsOnNodeAbove(mover, target) &&
        (!mover.IsActor() || TraceStep(mover, target.position, &target)) &&
        CanWalkBetween(mover, target, IsLow(mover), GetWalkTestStep(mover))) {
        hop = DirectHop(distance);
        return RouteResult::Direct;
    }

    hop.nextNode = -1;
    const NavNode* goal = FindNearestNode(target);
    if (!goal) return RouteResult::None;
    const NavNode* best = start ? start : FindNearestNode(mover);
    if (!best) return RouteResult::None;
    // Both share a node, so the graph can't bring them closer; it is a direct walk even though the
    // tests above failed.
    if (best == goal) {
        hop = DirectHop(distance);
        return RouteResult::Direct;
    }
    const NavBarriers::WayAhead way = barriers.FindWay(*nodes, *best, *goal, mover);
    const std::span ahead(way);
    if (!ahead.front()) return RouteResult::None;
    // With `start` the mover is already there, so the first node ahead is the least it gets and
    // two more are tried. Otherwise it may not have reached its own node yet, which stays the
    // fallback.
    best = start ? SkipAhead(mover, ahead.front(), ahead.subspan(1, 2)) : SkipAhead(mover, best, ahead.first(2));
    // The length counts from the chosen node on, without the stretch from the mover to it.
    hop = {best->index, best->nextHop[goal->index].distance};
    return RouteResult::Graph;
}

RouteResult NavigationGraph::RouteToNode(Entity& mover, const NavNode& goal, NavNextHop& hop) {
    hop.nextNode = -1;
    const NavNode* start = FindNearestNode(mover);
    if (!start || IsTooDeep(mover, goal.position)) return RouteResult::None;
    const NavBarriers::WayAhead way = barriers.FindWay(*nodes, *start, goal, mover);
    if (!way.front()) return RouteResult::None;
    const NavNode* next = SkipAhead(mover, start, way);
    hop = {next->index, next->nextHop[goal.index].distance};
    return RouteResult::Graph;
}

RouteResult NavigationGraph::RouteFromNodeToEntity(const NavNode& node, Entity& entity, NavNextHop& hop) {
    float distance = Distance(node.position, entity.position);
    if (distance <= 400 && (!entity.isPlayer || distance <= 64) &&
        CanWalkBetween(node, entity, node.IsLow(), GetWalkTestStep(entity))) {
        hop = DirectHop(distance);
        return RouteResult::Direct;
    }

    hop.nextNode = -1;
    const NavNode* target = FindNearestNode(entity, entity.isPlayer);
    if (!target) return RouteResult::None;
    // Compares addresses, so `node` must be the one in the set and not a copy.
    if (target == &node) {
        hop = DirectHop(distance);
        return RouteResult::Direct;
    }
    // This follows the node's own table, without asking the barriers.
    if (node.nextHop[target->index].nextNode < 0) return RouteResult::None;
    hop = node.nextHop[target->index];
    return RouteResult::Graph;
}

bool NavigationGraph::NoticeBarrier(const Entity& mover, const NavNode& node) {
    // The lambda holds `stops` by reference, so after the change to water below, the ways are also
    // tested with the mask that found the thing.
    int32_t stops = WalkTest::FloorMask;
    const auto thingBetween = [&](Vector3 from, Vector3 to, bool crouch) -> Entity* {
        const WalkTest::Box box = WalkTest::HullBox(NavHull::Body, crouch);
        const TraceResult way = Collision().Trace(from, box.mins, box.maxs, to, &mover, stops);
        return way.fraction < 1 || way.startSolid ? way.entity : nullptr;
    };
    Entity* thing = thingBetween(mover.position, node.position, node.IsLow());
    if (!thing) { // or water that can run off
        stops = ContentFlag::Water;
        thing = thingBetween(mover.position, node.position, node.IsLow());
    }
    const bool stands = thing && thing->collisionKind == CollisionKind::Brush && thing->velocity == ZeroVector &&
                        thing->angularVelocity == ZeroVector && !OpensToAnybody(*thing);
    // The world itself is no barrier to remember, nor is what the mover stands on.
    if (!stands || thing == World().GetWorldEntity() || thing == mover.standingOn || barriers.IsKnown(*thing))
        return false;

    std::vector<NavBarriers::Way> ways;
    for (const NavNode& from : nodes->nodes) {
        constexpr float longestWay = 208;
        // Skips nodes too far off to matter before any sweep. A box of 24 by 32 by 96 has a
        // diagonal of 104, so nodes more than 312 units from its middle are left out.
        if (Distance(from.position, thing->Middle()) > longestWay + Length(thing->absBoundsMax - thing->absBoundsMin))
            continue;
        for (int32_t slot = 0; slot < from.neighbourCount; ++slot) {
            const NavNode& to = nodes->nodes[from.neighbours[slot]];
            // The way stays open where a switch can be used at its beginning.
            const bool hasButton = (from.flags & NavNodeFlag::Device) && from.leapNode == to.index;
            if (hasButton) continue;
            // Each direction is a way of its own, and it counts only if this thing is the first in
            // it.
            if (thingBetween(from.position, to.position, from.IsLow() || to.IsLow()) == thing)
                ways.push_back({from.index, to.index});
        }
    }
    barriers.Add(*thing, std::move(ways));
    return true;
}
