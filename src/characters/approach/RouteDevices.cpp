/*
 * Decides what a character does at a node of its route: press the button of a shut door, ride or
 * call a lift, or go on to the next node. UseNode tries door and lift first and asks the graph for
 * the way onward only when neither keeps the character busy. The functions count on node and
 * target being set, and they tell the rest of the route code what to do through the character's
 * next node, pause and awaited mover.
 */
#include "assets/map/MapFormat.h"
#include "characters/approach/ApproachStep.h"
#include "characters/decisions/NavigationGoals.h"
#include "entities/Character.h"
#include "entities/Kinds.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntitySearch.h"
#include "world/EntityWorld.h"
#include "world/navigation/NavigationGraph.h"
#include "world/physics/Pose.h"

#include <cmath>

// Switches and lifts on the way of a character.

namespace {

// Measured from the underside of the activator: one that begins at height 100 is in reach of a
// character at 60, but not of one at 30.
constexpr float SameFloor = 64;

bool IsOnFloorOf(const Entity& activator, const Character& character) {
    return std::fabs(activator.absBoundsMin.z - character.position.z) < SameFloor;
}

// The visitor answers false to end the search.
template <class Visit> void ForEachActivator(std::string_view label, const Visit& visit) {
    for (Entity* entity : EntitiesTargeting(label))
        if (!visit(*entity)) return;
}

} // namespace

// True when the character goes on to the node after this one.
bool ApproachStep::UseNode() {
    if (UseDevice() || UseLift() || HasForgotten(character, code)) return false;
    NavNextHop hop;
    RouteResult onward = Navigation().RouteToEntity(character, *target, hop, node);
    // Stored one higher than the index, as in the lift code below: node 4 is kept as 5.
    character.routeState.nextNode = static_cast<int16_t>(hop.nextNode + 1);
    if (onward != RouteResult::Graph) return true;
    if (CallLiftAhead()) return false;

    character.travel.routeUntil = now + 3;
    const NavNode* next = Navigation().NextNodeOf(character);
    // The character gets down before it sets out, so that it already fits when it comes to the low
    // node.
    if (next && next->IsLow() && IsUpright(character)) {
        StartRole(character, MoveRole::CrouchDown);
        SetCrouched(character, true);
    }
    return true;
}

// The button of a door that is shut on its way. Not again while what it did just now is still under way.
bool ApproachStep::UseDevice() {
    constexpr float patience = 4;
    EntityRef device = node->flags & NavNodeFlag::Device ? node->device : EntityRef();
    if (!device || !device->answersUse || device->WasUsedBy(character, now - patience)) return false;
    if (!LeadsOverLink(*node) || !IsShutBehind(*node)) return false;
    device->BeUsed(&character, &character);
    // Using the button may leave the character unable to go on; then it is given neither the pause
    // nor the walk back.
    if (!CanGoOn(character)) return true;
    Pause(2);
    StartRole(character, MoveRole::GoalWalkBack);
    character.gait.desiredYaw = node->leapYaw;
    return true;
}

// Sweeps the character's own box towards the node behind and looks at what stops it. A door that
// already slides or swings doesn't count as shut, so its button is left alone.
bool ApproachStep::IsShutBehind(const NavNode& threshold) const {
    const NavNode* behind = Navigation().GetNodes()->At(threshold.leapNode);
    if (!behind) return false;
    const Entity& thing = *Collision()
                               .Trace(threshold.position, character.boundsMin, character.boundsMax, behind->position,
                                      &character, ContentMask::Solid)
                               .entity;
    return thing.IsDoor() && thing.velocity == ZeroVector && thing.angularVelocity == ZeroVector;
}

bool ApproachStep::UseLift() {
    Entity* lift = node->flags & NavNodeFlag::Lift ? node->device.Get() : nullptr;
    if (!lift || character.standingOn != lift || lift->velocity != ZeroVector) return false;
    // With the lift at this stop, the ride leads to the linked node. If it rests elsewhere with
    // the character on it, it is used as well, but the next node stays as it was.
    if (IsLiftAt(*node)) {
        if (!LeadsOverLink(*node)) return false;
        character.routeState.nextNode = static_cast<int16_t>(node->leapNode + 1); // where it gets off
    }
    if (lift->label.empty()) lift->BeUsed(&character, &character);
    else UseActivators(*lift);
    return true;
}

// Looks up to two nodes ahead. True when the character waits for the lift here.
bool ApproachStep::CallLiftAhead() {
    constexpr int nodesAhead = 2;
    NavigationGraph& graph = Navigation();
    const NavNode* next = node;
    for (int i = 0; i < nodesAhead; ++i) {
        NavNextHop hop;
        // A hop that the graph doesn't provide ends the search, since no lift stop can then be
        // named.
        if (graph.RouteFromNodeToEntity(*next, *target, hop) != RouteResult::Graph) return false;
        next = graph.GetNodes()->At(hop.nextNode);
        if (next->flags & NavNodeFlag::Lift) break;
    }
    if (!(next->flags & NavNodeFlag::Lift)) return false;
    Entity* lift = next->device;
    // A stop without a lift entity is treated like a lift under way: the character waits and
    // presses nothing.
    bool isTravelling = !lift || lift->velocity != ZeroVector;
    if (!isTravelling) {
        // A lift that is already at its stop needs no call, so the character simply walks on.
        if (!LeadsOverLink(*next) || IsLiftAt(*next)) return false;
        if (!lift->label.empty()) UseActivators(*lift);
    }
    Pause(2);
    character.travel.awaitedMover = lift;
    StartRole(character, MoveRole::Stand);
    // Takes back the hop that UseNode has just stored, so the character comes to this node again
    // after the pause and looks anew.
    character.routeState.nextNode = static_cast<int16_t>(node->index + 1);
    return true;
}

bool ApproachStep::IsLiftAt(const NavNode& stop) const {
    constexpr Vector3 margin{0, 0, 1};
    // The box is moved from one unit above the stop to one below, for example from 65 to 63. The
    // lift has to be what it lands on, and a box stuck from the start doesn't count.
    TraceResult trace = Collision().Trace(stop.position + margin, character.boundsMin, character.boundsMax,
                                          stop.position - margin, &character, ContentMask::Solid);
    return !trace.startSolid && trace.fraction < 1 && trace.entity == stop.device;
}

// A relay between button and lift is used by its own button. Those on other floors are out of reach.
void ApproachStep::UseActivators(const Entity& lift) {
    ForEachActivator(lift.label, [&](Entity& activator) {
        if (activator.kindId == Kinds::Relay && !activator.label.empty()) {
            ForEachActivator(activator.label, [&](Entity& button) {
                if (!IsOnFloorOf(button, character)) return true;
                button.BeUsed(&character, &character);
                return false;
            });
            // Goes on even after a button was used, so several relays can each have one button
            // pressed. A brush used directly ends the whole search.
            return true;
        }
        if (activator.collisionKind != CollisionKind::Brush || !IsOnFloorOf(activator, character)) return true;
        activator.BeUsed(&character, &character);
        return false;
    });
}
