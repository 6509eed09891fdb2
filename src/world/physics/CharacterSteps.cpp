/*
 * Moves a character or creature by one step and looks for another direction when the way is
 * barred. MoveTowardGoal first tries the desired yaw through StepInDirection, then ChooseWayRound,
 * which runs other yaws through the same function. That and WalkMove both end in StepMove, which
 * splits into FlyStep for what floats and WalkStep for what needs a floor. The entity carries the
 * state from one step to the next: position, desiredYaw, standingOn and the PartlyOnGround flag.
 * Linking touches triggers, which may free the entity, so isActive must be checked before going
 * on.
 */
#include "assets/map/MapFormat.h"
#include "entities/Character.h"
#include "foundation/GameMath.h"
#include "foundation/Numbers.h"
#include "foundation/RandomNumbers.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"
#include "world/navigation/NavigationGraph.h"
#include "world/physics/EntityMovement.h"
#include "world/physics/EntityPhysics.h"
#include "world/physics/Footing.h"

#include <algorithm>
#include <array>
#include <numbers>
#include <optional>

// The steps of characters and creatures, and how they find their way around obstacles.

namespace {

constexpr float StepHeight = 28;

// What lies a little above the lower side of the entity's box, were it at this place.
int32_t ContentsAbove(const Entity& entity, Vector3 place, float height) {
    return Collision().PointContents(place + Vector3{0, 0, entity.boundsMin.z + height});
}

// Links before touching triggers, so that the collision world already knows the new place. Callers
// that may still take the step back pass false and link later themselves.
void Relink(Entity& entity, bool relink) {
    if (!relink) return;
    Collision().LinkEntity(entity);
    World().TouchTriggers(entity);
}

// Usually 28, or 36 when the next node lies higher; an entity that stays level gets 1 or 9. Fully
// under liquid, a higher node gives just 1.
float StepHeightOf(const Entity& entity, const NavNode* node) {
    float height = entity.stateFlags & StateFlag::StaysLevel ? 1 : StepHeight;
    if (!node || node->position.z <= entity.position.z) return height;
    return entity.liquid.level == LiquidLevel::Under ? 1 : height + 8;
}

Vector3 AlongYaw(float yaw, float distance) {
    auto radians = static_cast<float>(yaw * std::numbers::pi * 2 / 360);
    return {std::cos(radians) * distance, std::sin(radians) * distance, 0};
}

// Fliers and swimmers draw level with what they go for.
float HeightCorrection(Character& entity) {
    constexpr float rate = 8;
    // Needs an enemy when there is no steerTarget yet, which FlyStep makes sure of; the enemy then
    // stays stored as the target.
    if (!entity.travel.steerTarget) entity.travel.steerTarget = entity.enemy;
    float above = entity.position.z - entity.travel.steerTarget->position.z;
    // Closes the gap by at most 8 a step: 20 above gives -8, 3 below gives +3. A player is instead
    // kept 30 to 40 below, the band in which nothing is corrected.
    if (!entity.travel.steerTarget->isPlayer) return -std::clamp(above, -rate, rate);
    if (above > 40) return -rate;
    bool staysBelowSurface = (entity.stateFlags & StateFlag::Swimming) && entity.liquid.level < LiquidLevel::Waist;
    return above < 30 && !staysBelowSurface ? rate : 0;
}

// A faster turn for characters in a fight or in a hurry.
float HastyTurnSpeed(Character& entity) {
    if (entity.enemy) return std::min(entity.gait.turnSpeed * 4, 80.0f);
    if (entity.currentMove.id == 0) return entity.gait.turnSpeed;
    float distance = entity.FirstFrame().distance;
    if (distance == 0) return entity.gait.turnSpeed;
    // A turn speed of 10 and a first frame of 32 units give 20; slower results are raised to 20
    // and faster ones cut to 60.
    return std::clamp(entity.gait.turnSpeed * std::fabs(distance) / 16, 20.0f, 60.0f);
}

void Turn(Character& entity, float speed) {
    float current = GameMath::AngleMod(entity.eulerAngles.y);
    float ideal = entity.gait.desiredYaw;
    if (current == ideal) return;
    // The shorter way round: from 350 to 10 the change is -340, which becomes +20 before the turn
    // speed limits it.
    float change = ideal - current;
    if (ideal > current && change >= 180) change -= 360;
    if (ideal <= current && change <= -180) change += 360;
    entity.eulerAngles.y = GameMath::AngleMod(current + std::clamp(change, -speed, speed));
}

void HopOffEdge(Entity& entity, Vector3 move) {
    Vector3 up = GameMath::AnglesToAxes(move).up; // leans forward the more the longer the step was
    EntityPhysics::ThrowOffEdge(entity, 140 * move + 100 * up);
}

// What lies under the place that the step leads to; a trace that meets nothing, when that is deeper than a step. None
// when the way there is barred.
std::optional<TraceResult> FindFloor(Entity& entity, Vector3 move, float height) {
    // The sweep runs from one step height above the new place to one below, so a single trace
    // finds stairs up as well as down. With 28 it covers 56 units.
    const Vector3 raised = entity.position + move + Vector3{0, 0, height};
    const Vector3 lowered = raised - Vector3{0, 0, 2 * height};
    TraceResult trace = Collision().Sweep(entity, raised, lowered, ContentMask::Walker);
    // Comes before the refusals below, so that the one in the way is asked to move even though
    // this step fails.
    if (Character* obstacle = trace.entity->AsActor(); obstacle && entity.IsAlive()) {
        obstacle->SteerClearOf(entity);
        if (Character* character = entity.AsCharacter()) character->SetMove(character->roleMoves[MoveRole::GoalWalk]);
    }
    if (trace.allSolid) return {};
    if (trace.startSolid) {
        // There is little room above: a low step, or none. A sweep that starts right on the floor gets nowhere.
        for (float lift : {8.0f, 0.1f}) {
            // Starts only `lift` above the present height instead of the full step: first 8, then
            // 0.1.
            trace = Collision().Sweep(entity, raised - Vector3{0, 0, height - lift}, lowered, ContentMask::Walker);
            if (!trace.startSolid) break;
        }
        if (trace.allSolid || trace.startSolid || trace.fraction == 0) return {};
    }
    if (trace.fraction < 1 && trace.entity->IsActor()) return {};
    constexpr int32_t harmful = ContentFlag::Lava | ContentFlag::Slime;
    // Applies only to those less than waist deep; one that is already in deeper may keep stepping
    // through it and so get out.
    if (entity.liquid.level < LiquidLevel::Waist && (ContentsAbove(entity, trace.endPosition, 16) & harmful)) return {};
    if (IsTooDeep(entity, trace.endPosition)) return {};
    return trace;
}

// After a step, which may have led it over an edge.
void StandOn(Entity& entity, Entity& ground, Vector3 move) {
    // Expects the position to be the new one already. An entity that hung over the edge before
    // keeps its flag and its old ground, and the step still counts.
    if (!IsBottomSupported(entity)) {
        if (entity.stateFlags & StateFlag::PartlyOnGround) return;
        if (entity.pushing.fitsGround) return HopOffEdge(entity, move);
    }
    entity.stateFlags &= ~StateFlag::PartlyOnGround;
    entity.StandOn(ground);
}

bool FlyStep(Entity& entity, Vector3 move, bool relink) {
    bool flies = entity.stateFlags & StateFlag::Flying;
    bool swims = entity.stateFlags & StateFlag::Swimming;
    Character* hunter = entity.AsCharacter();
    if (hunter && !hunter->enemy) hunter = nullptr;
    // With an enemy the step is tried twice, first with the height correction and then level,
    // since the correction alone may be what runs into something. Without one, both tries would be
    // the same.
    for (bool drawsLevel : {true, false}) {
        Vector3 target = entity.position + move;
        if (drawsLevel && hunter) target.z += HeightCorrection(*hunter);
        TraceResult trace = Collision().Sweep(entity, entity.position, target, ContentMask::Walker);
        bool inLiquid = ContentsAbove(entity, trace.endPosition, 1) & ContentFlag::Liquids;
        // A dry flier doesn't dip into liquid, and a swimmer doesn't leave it. Either case ends
        // the step without the level try.
        if (flies && entity.liquid.level == LiquidLevel::Dry && inLiquid) return false;
        if (swims && entity.liquid.level < LiquidLevel::Waist && !inLiquid) return false;
        // All or nothing: a sweep cut short leaves the position as it was.
        if (trace.fraction == 1) {
            entity.position = trace.endPosition;
            Relink(entity, relink);
            return true;
        }
        if (!hunter) return false;
    }
    return false;
}

// There is no floor within a step's reach. Characters only go down when what they are after lies below and a floor not
// far under it, or when they hang over the edge already, and never into water.
bool StepOffEdge(Entity& entity, Vector3 move, Vector3 below, const NavNode* node, bool relink) {
    constexpr float deepest = 2048;
    TraceResult bottom = Collision().Sweep(entity, below, below - Vector3{0, 0, deepest}, ContentMask::Walker);
    if (ContentsAbove(entity, bottom.endPosition, 16) & ContentFlag::Liquids) return false;
    // It hangs over the edge already, so it goes on whether or not its goal lies below.
    if (entity.stateFlags & StateFlag::PartlyOnGround) {
        entity.position += move;
        entity.standingOn = nullptr;
        Relink(entity, relink);
        return true;
    }

    // Negative when the node lies lower. A node that is level or higher doesn't count, and the
    // target's height decides instead.
    float drop = node ? node->position.z - entity.position.z : 0;
    const Character* character = entity.AsCharacter();
    if (drop >= 0 && character && character->travel.steerTarget)
        drop = character->travel.steerTarget->position.z - character->position.z;
    if (drop >= 0) return false;
    constexpr float margin = 48;
    // With a node 100 lower and a step of 28, `below` is 28 down and the sweep goes 148 further,
    // so a floor must be met within 176.
    if (Collision().Sweep(entity, below, below + Vector3{0, 0, drop - margin}, ContentMask::Walker).fraction == 1)
        return false;
    entity.position += move;
    entity.velocity = 5 * move;
    // With no ground under it and a push along the step, it now falls by itself.
    entity.standingOn = nullptr;
    return true;
}

bool WalkStep(Entity& entity, Vector3 move, bool relink) {
    const NavNode* node = Navigation().NextNodeOf(entity);
    const std::optional<TraceResult> floor = FindFloor(entity, move, StepHeightOf(entity, node));
    if (!floor) return false;
    if (floor->fraction == 1) return StepOffEdge(entity, move, floor->endPosition, node, relink);
    // Set before StandOn, which judges the support at the new place. Relinking comes last because
    // it may free the entity.
    entity.position = floor->endPosition;
    StandOn(entity, *floor->entity, move);
    Relink(entity, relink);
    return true;
}

// Tries the eight directions of the compass, those toward the goal first and the way back last.
void ChooseWayRound(Character& entity, const Entity& goal, float distance) {
    constexpr float nearEnough = 10;
    constexpr float none = -1;
    // Brought down to a multiple of 45, so that the comparisons with `back` are exact: 100 gives
    // 90, and 270 as the way back.
    float old = GameMath::AngleMod(45 * static_cast<float>(ToInt32(entity.gait.desiredYaw / 45)));
    float back = GameMath::AngleMod(old - 180);
    // True when there is nothing more to try: the step was made, or somebody it ran into ended this entity.
    auto tries = [&](float yaw) { return StepInDirection(entity, yaw, distance) || !entity.isActive; };
    auto triesForward = [&](float yaw) { return yaw != none && yaw != back && tries(yaw); };

    float dx = goal.position.x - entity.position.x;
    float dy = goal.position.y - entity.position.y;
    // An axis on which the goal is within 10 units is left out. A goal 100 along +x and 50 along
    // -y gives 0 and 270, with 315 as the diagonal.
    float first = std::fabs(dx) <= nearEnough ? none : dx > 0 ? 0 : 180;
    float second = std::fabs(dy) <= nearEnough ? none : dy > 0 ? 90 : 270;
    if (first != none && second != none) {
        float diagonal = dx > 0 ? (dy > 0 ? 45 : 315) : (dy > 0 ? 135 : 225);
        if (triesForward(diagonal)) return;
    }
    // The axis with the greater distance goes first when that is y; otherwise chance may still put
    // y first, so that the same obstacle isn't met in the same way each time.
    bool swaps = Random().RandomBits(3) & 1;
    if (swaps || std::fabs(dy) > std::fabs(dx)) std::swap(first, second);
    if (triesForward(first) || triesForward(second) || tries(old)) return;

    std::array<float, 8> round{0, 45, 90, 135, 180, 225, 270, 315};
    if (Random().RandomBits(1) == 0) std::ranges::reverse(round);
    if (std::ranges::any_of(round, triesForward) || tries(back)) return;

    // Each try has overwritten the desired yaw. The flag lets the next step lead over the edge if
    // the entity hangs on one.
    entity.gait.desiredYaw = old;
    if (!IsBottomSupported(entity)) entity.stateFlags |= StateFlag::PartlyOnGround;
}

} // namespace

bool StepMove(Entity& entity, Vector3 move, bool relink) {
    const bool floats = entity.stateFlags & (StateFlag::Flying | StateFlag::Swimming);
    return floats ? FlyStep(entity, move, relink) : WalkStep(entity, move, relink);
}

bool WalkMove(Entity& entity, float yaw, float distance) {
    // Actors never go further in one step than the 28 units of a stair.
    if (entity.IsActor()) distance = std::min(distance, StepHeight);
    bool floats = entity.stateFlags & (StateFlag::Flying | StateFlag::Swimming);
    // Walkers in the air can't push themselves along.
    if (!entity.standingOn && !floats) return false;
    return StepMove(entity, AlongYaw(yaw, distance), true);
}

// Still returns true when the step was taken back for want of turning, so that the caller lets it
// turn on instead of seeking another way.
bool StepInDirection(Character& entity, float yaw, float distance) {
    entity.gait.desiredYaw = yaw;
    TurnToDesiredYaw(entity);
    Vector3 oldPosition = entity.position;
    bool stepped = StepMove(entity, AlongYaw(yaw, distance), false);
    if (stepped) {
        float turnLeft = entity.eulerAngles.y - entity.gait.desiredYaw;
        // The upper bound allows for the wrap at 360: yaw 350 with 10 desired differs by 340,
        // which is really 20.
        if (turnLeft > 45 && turnLeft < 315) entity.position = oldPosition;
    }
    // Done after a failed step too, so even a false result may leave the entity freed.
    Relink(entity, true);
    return stepped;
}

void TurnToDesiredYaw(Character& entity) {
    Turn(entity, HastyTurnSpeed(entity));
}

void TurnCalmly(Character& entity) {
    Turn(entity, entity.gait.turnSpeed);
}

void MoveTowardGoal(Character& entity, float distance) {
    bool floats = entity.stateFlags & (StateFlag::Flying | StateFlag::Swimming);
    if (!entity.standingOn && !floats) return;
    if (entity.enemy && IsCloseToGoal(entity, *entity.enemy, distance)) return;
    // By chance it leaves out the straight step, even when the way is free, and goes right to the
    // other directions.
    bool looksAround = Random().RandomBits(3) == 1;
    if (!looksAround && StepInDirection(entity, entity.gait.desiredYaw, distance)) return;
    if (entity.isActive && entity.travel.steerTarget) ChooseWayRound(entity, *entity.travel.steerTarget, distance);
}

bool IsCloseToGoal(const Entity& entity, const Entity& goal, float distance) {
    // The box grows by the distance on all sides, and touching counts: with a high x of 16 and a
    // distance of 10, a goal that begins at 26 is close.
    Vector3 reach{distance, distance, distance};
    Vector3 low = entity.absBoundsMin - reach;
    Vector3 high = entity.absBoundsMax + reach;
    Vector3 goalLow = goal.absBoundsMin;
    Vector3 goalHigh = goal.absBoundsMax;
    return goalLow.x <= high.x && goalHigh.x >= low.x && goalLow.y <= high.y && goalHigh.y >= low.y &&
           goalLow.z <= high.z && goalHigh.z >= low.z;
}
