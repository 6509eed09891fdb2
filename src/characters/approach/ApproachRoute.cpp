#include "assets/map/MapFormat.h"
#include "characters/approach/ApproachStep.h"
#include "characters/decisions/NavigationGoals.h"
#include "characters/decisions/StepToward.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/Sides.h"
#include "foundation/GameMath.h"
#include "world/collision/CollisionWorld.h"
#include "world/collision/MapVisibility.h"
#include "world/EntityWorld.h"
#include "world/navigation/NavigationGraph.h"
#include "world/physics/EntityMovement.h"
#include "world/physics/Footing.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"

#include <algorithm>
#include <cmath>

// One step on the way to the target: straight at it, to the next node, or over what separates two nodes.

namespace {

// Forward and up, off the ground.
void Leap(Character& character, float speed) {
    character.velocity = GameMath::AnglesToAxes(character.eulerAngles).forward * speed;
    character.velocity.z = speed;
    character.standingOn = nullptr;
}

} // namespace

// Who has a post and no way to his enemy awaits him there.
bool ApproachStep::MakeStep() {
    ChooseSpeed();
    if (!ChooseRoute()) return false;
    if (way == RouteResult::None && code == TargetCode::Enemy && character.post) {
        if (IsAtPost(character)) {
            ++character.travel.noRouteCount;
            HoldGround();
            Pause(3);
            return false;
        }
        SetTarget(character.post, TargetCode::Post, stopDistance);
        if (!ChooseRoute()) return false;
    }
    if (way == RouteResult::None) {
        if (!GropeAbout()) return false;
    } else {
        character.travel.noRouteCount = 0;
        if (!(way == RouteResult::Direct ? StepDirectly() : StepToNode())) return false;
    }
    if (!CanGoOn(character) || StandUp()) return false;
    return !nodeReached || UseNode();
}

void ApproachStep::ChooseSpeed() {
    constexpr float haste = 2.5f;
    bool isWounded = character.side == Side::Player && character.health <= character.maxHealth / 2;
    bool isUrgent = target->isPlayer || target->IsActor() || (target->stateFlags & StateFlag::IsUrgent);
    if (!isWounded && isUrgent)
        for (bool hurries : {character.gait.hurries, character.gait.sprints})
            if (hurries) distance = std::min(distance * haste, LongestStep);
    distance = std::min(distance, LongestStep);
}

// A way once chosen is followed node by node.
bool ApproachStep::ChooseRoute() {
    NavNodeSet* nodes = Navigation().GetNodes();
    node = nodes ? nodes->At(character.routeState.nextNode - 1) : nullptr;
    if (node) {
        way = RouteResult::Graph;
        return true;
    }
    NavNextHop hop;
    way = Navigation().RouteToEntity(character, *target, hop);
    character.routeState.nextNode = static_cast<int16_t>(hop.nextNode + 1);
    if (way == RouteResult::Direct) character.travel.routeUntil = now + 3.5f;
    if (way != RouteResult::Graph) return true;
    node = nodes->At(hop.nextNode);
    if (node->IsLow() && character.boundsMax.z > CrouchedHeight) {
        StartRole(character, MoveRole::CrouchDown);
        SetCrouched(character, true);
        return false;
    }
    character.travel.routeUntil = now + 5;
    return true;
}

// There is no way. After a while the character gives up, sooner where the player would see it run against a wall; a
// fighter stays where he is then, and waits for his enemy.
bool ApproachStep::GropeAbout() {
    constexpr int32_t patience = 50;
    constexpr int32_t patienceInView = 5;
    constexpr float timeInCover = 6;
    const Character* player = Player();
    const bool isInView = player && Collision().Visibility().IsInVisibleSet(player->position, character.position);
    const bool givesUp = character.travel.noRouteCount++ > (isInView ? patienceInView : patience);
    if (givesUp && character.enemy) {
        character.hunt.place = nullptr;
        const bool isExposed = CanSee(*character.enemy, character);
        if (isExposed && HideFrom(character, character.enemy)) {
            // Or he would come out at once, find no way again, and hide again.
            if (Entity* cover = character.hunt.place) cover->thinkDueTime = now + timeInCover;
            return false;
        }
        HoldGround();
        Pause(3);
        return false;
    }
    bool hasBlade = HasBlade(character);
    if (code == TargetCode::Enemy && hasBlade && !character.travel.ignoresWays) {
        if (!HideFrom(character, character.enemy)) {
            HoldGround();
            return false;
        }
    } else {
        character.travel.steerTarget = target;
        MoveTowardGoal(character, distance);
        if (!CanGoOn(character)) return false;
    }
    if (!givesUp) return true;
    if (character.hunt.place && code == TargetCode::NavGoal) {
        character.hunt.place = nullptr;
    } else {
        Pause(2);
        RestartRole(character, MoveRole::Stand);
    }
    return false;
}

bool ApproachStep::StepDirectly() {
    distance = std::min(distance, Distance(character.position, target->position));
    character.travel.steerTarget = target;
    MoveTowardEntity(character, *target, distance);
    return !HasForgotten(character, code);
}

bool ApproachStep::StepToNode() {
    constexpr float overshoot = 1.2f;
    constexpr float closeBy = 64;
    Vector3 level{node->position.x, node->position.y, character.position.z};
    float nodeDistance = Distance(character.position, level);
    nodeReached = distance * overshoot >= nodeDistance;
    if (nodeReached) distance = nodeDistance;
    if (nodeReached && (node->flags & NavNodeFlag::Jump)) {
        const NavNode* landing = Navigation().GetNodes()->At(node->leapNode);
        if (landing && LeadsOverLink(*node)) return Jump(*landing);
    }
    if (!nodeReached && nodeDistance < closeBy && IsUnderOpenDoor(node->position)) nodeReached = true;
    else WalkToNode(distance);
    return true;
}

// The leaf of a door that has swung open stands on the node: whoever is near enough goes on to the next one.
bool ApproachStep::IsUnderOpenDoor(Vector3 place) const {
    const TraceResult leaf =
        Collision().Trace(place, character.boundsMin, character.boundsMax, place, &character, ContentMask::Player);
    return leaf.startSolid && leaf.entity->IsDoor() && leaf.entity->IsAtFarEnd();
}

// Whether the way to the target goes by the jump or the lift of the node.
bool ApproachStep::LeadsOverLink(const NavNode& from) {
    NavNextHop hop;
    return Navigation().RouteFromNodeToEntity(from, *target, hop) == RouteResult::Graph &&
           hop.nextNode == from.leapNode;
}

// To what the node leads to: across, or up to where only people get. False when it stays where it is.
bool ApproachStep::Jump(const NavNode& landing) {
    constexpr float highestLeap = 54;
    if (IsTooDeep(character, landing.position)) {
        Navigation().NoticeBarrier(character, landing);
        return StayBeforeJump(character.enemy);
    }
    const bool climbs = landing.position.z - node->position.z > highestLeap;
    const bool canClimb = character.voice.set != VoiceSet::None && BoxFitsAt(node->position);
    if (!HasRole(character, MoveRole::Airborne) || (climbs && !canClimb)) return StayBeforeJump(false);
    if (climbs) ClimbUp();
    else JumpAcross(landing);
    character.routeState.nextNode = static_cast<int16_t>(node->leapNode + 1);
    nodeReached = false;
    return true;
}

bool ApproachStep::StayBeforeJump(bool awaitsEnemy) {
    if (awaitsEnemy) {
        HoldGround();
        Pause(3);
    } else {
        StartRole(character, MoveRole::Stand);
        Pause(1);
        character.routeState.nextNode = 0;
    }
    return false;
}

// Straight up; the next step of its movement pulls it to the node above.
void ApproachStep::ClimbUp() {
    character.position = node->position;
    character.gait.desiredYaw = character.eulerAngles.y = node->leapYaw;
    character.velocity.z = 200;
    character.travel.routeUntil = character.travel.stepUntil = now + 1;
    character.stateFlags |= StateFlag::Flying;
    character.travel.climbsToNode = true;
    StartRole(character, MoveRole::PathJump);
}

// From the very edge. The node may say how fast the leap has to be.
void ApproachStep::JumpAcross(const NavNode& landing) {
    constexpr float usualSpeed = 200;
    constexpr float leastForward = 20;
    if (BoxFitsAt(node->position)) character.position = node->position;
    character.stateFlags &= ~StateFlag::Flying;
    character.eulerAngles.y = GameMath::YawToward(node->position, landing.position);
    Leap(character, usualSpeed);
    Vector3 wanted = node->leapVelocity;
    if (Length(wanted) > 250) {
        float forward = Length(Vector3{wanted.x, wanted.y, 0});
        Vector3 direction{character.velocity.x, character.velocity.y, 0};
        GameMath::NormalizeInPlace(direction);
        if (forward >= leastForward) character.velocity = direction * forward;
        character.velocity.z = wanted.z > 200 ? 300 : std::max(wanted.z, 180.0f);
    }
    Vector3 raised = character.position + Vector3{0, 0, 1};
    if (BoxFitsAt(raised)) character.position = raised;
    StartRole(character, MoveRole::Airborne);
    Collision().LinkEntity(character);
}

void ApproachStep::WalkToNode(float length) {
    Vector3 place = node->position;
    EntityRef point = PointAt(place);
    if (MoveTowardEntity(character, *point, length)) {
        character.travel.stepUntil = now + 0.4f;
        return;
    }
    if (!CanGoOn(character) || character.gait.pauseUntil > now) return;
    if (now <= character.travel.stepUntil && now <= character.travel.routeUntil && BoxFitsAt(place))
        return ClimbOver(place);
    node->busyUntil = now + 3;
    Navigation().NoticeBarrier(character, *node);
    LoseRoute(character);
    character.travel.stepUntil = now + 0.7f;
    character.travel.routeUntil = now + 3;
    nodeReached = false;
}

// Onto something waist-high, if there is air above it.
void ApproachStep::ClimbOver(Vector3 place) {
    constexpr float leastHeight = 16;
    constexpr float steep = 0.1f;
    constexpr Vector3 armLength{0, 0, 32};
    if (place.z - character.position.z <= leastHeight || !HasRole(character, MoveRole::Airborne)) return;
    Vector3 ahead = character.position + GameMath::AnglesToAxes(character.eulerAngles).forward * 32;
    TraceResult wall = Collision().Trace(character.position, character.boundsMin + Vector3{0, 0, 8},
                                         character.boundsMax, ahead, &character, ContentMask::Player);
    if (wall.fraction == 1 || wall.entity->IsActor() || std::fabs(wall.plane.normal.z) >= steep) return;
    TraceResult above =
        Collision().Trace(character.position + armLength, ahead + armLength, &character, ContentMask::Solid);
    if (above.fraction != 1) return;
    Leap(character, 150);
    character.velocity.z += 100;
    StartRole(character, MoveRole::Airborne);
}

// Behind a low passage. True when the move for it plays now.
bool ApproachStep::StandUp() {
    if (!PlaysRole(character, MoveRole::CrouchRun)) return false;
    bool isThrough = way == RouteResult::Direct || (node && !node->IsLow());
    if (!IsCrouched(character) || !isThrough || !HasRoomToStand(character)) return false;
    Vector3 ahead = way == RouteResult::Direct ? target->position : node->position;
    if (!NavigationGraph::IsWayFree(character.position, ahead, NavHull::Body, false)) return false;
    SetCrouched(character, false);
    if (!HasRole(character, MoveRole::StandUp)) {
        StartRole(character, MoveRole::Run);
        return false;
    }
    RestartRole(character, MoveRole::StandUp);
    return true;
}
