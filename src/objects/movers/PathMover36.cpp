/*
 * Sends a brush from point to point along a chain of labels, where targetLabel names the point to
 * come and targetEntity is the one it heads for. A think runs FindFirstPoint; later GoToNextPoint
 * picks a point and Resume hands the leg to StartMove. Arrival comes back through MoveFinished to
 * PointReached, which goes on, waits or halts. Use enters the same loop from outside and goes by
 * the Running bit.
 */
#include "objects/movers/PathMover36.h"

#include "assets/ModelCache.h"
#include "audio/SoundEventCatalogue.h"
#include "entities/EntitySearch.h"
#include "entities/EntityWorld.h"
#include "entities/GameState.h"
#include "entities/SavedFields.h"
#include "entities/SpawnKeys.h"
#include "game/flow/GameFlowController.h"
#include "game/MapDescriptor.h"
#include "objects/movers/SlidingMover33.h"
#include "world/collision/CollisionWorld.h"

#include <cmath>
#include <utility>

namespace {

namespace LiftOption {
constexpr int32_t Running = 1; // from the start, and then whenever it is under way
constexpr int32_t Toggle = 2;  // a use stops it
constexpr int32_t Harmless = 4;
} // namespace LiftOption

bool IsTeleportPoint(const Entity& point) {
    return (point.spawnOptions & 1) != 0;
}

} // namespace

PathMover36::PathMover36(int32_t kind, const PairListMap& keys, SpawnKeyScratch& scratch) : Mover(keys, scratch) {
    kindId = kind;
    moveKind = MoveKind::Push;
    eulerAngles = ZeroVector;
    blockedHandler = BlockedId::PathMover36Blocked;
    if (spawnOptions & LiftOption::Harmless) damage = 0;
    else if (damage == 0) damage = 100;
    collisionKind = CollisionKind::Brush;
    Models().SetEntityInlineModel(*this, modelName);
    if (kind == Kind && !scratch.argumentText.empty())
        moveState.soundEvents[1] = SoundEventCatalogue::FindEvent(scratch.argumentText);
    if (moveSpeed == 0) moveSpeed = 100;
    moveState.speed = moveState.acceleration = moveState.deceleration = moveSpeed;
    useHandler = UseId::PathMover36Use;
    Collision().LinkEntity(*this);
    if (!targetLabel.empty()) ScheduleThink(ThinkId::PathMover36FindFirstPoint, StepSeconds);
}

void PathMover36::FindFirstPoint() {
    Entity* point = TakeNextPoint(true);
    if (!point) return;
    PlaceAt(*point);
    MeasureRiders();
    if (label.empty()) spawnOptions |= LiftOption::Running;
    if (spawnOptions & LiftOption::Running) {
        ScheduleThink(ThinkId::PathMover36GoToNextPoint, StepSeconds);
        firedBy = this;
    }
    // targetEntity stays empty here, so the first Use of a waiting lift goes through GoToNextPoint
    // and not Resume, which needs a target.
    steerTarget = point;
}

void PathMover36::MeasureRiders() {
    // An empty label has to stop here, or it would match the switches that have none. Otherwise a
    // switch at height 148 on a lift at 100 gets a rideHeight of 48, which
    // SlidingMover33::FollowLift later adds to the lift's height.
    if (altLabel.empty()) return;
    for (Entity* button : EntitiesOfKind(SlidingMover33::Kind))
        if (button->altLabel == altLabel)
            button->rideHeight = static_cast<int32_t>(std::lround(button->position.z - position.z));
}

// One of those that the current point names; from then on it names the next.
Entity* PathMover36::TakeNextPoint(bool isFirst) {
    Entity* point = World().PickRandomByLabel(targetLabel);
    if (!point) return nullptr;
    targetLabel = point->targetLabel;
    PlanLeg(*point, isFirst);
    return point;
}

void PathMover36::PlaceAt(const Entity& point) {
    position = PlaceFor(point);
    Collision().LinkEntity(*this);
}

void PathMover36::GoToNextPoint() {
    Entity* point = TakeNextPoint();
    if (point && IsTeleportPoint(*point)) {
        PlaceAt(*point);
        previousPosition = renderSnapshot.origin = position; // nobody sees it on the way
        // From A by way of a teleport point B to C, it jumps to B and then travels to C. Were C
        // such a point too, the lift would rest at B, with targetLabel already naming the one
        // after C.
        point = TakeNextPoint();
        if (point && IsTeleportPoint(*point)) point = nullptr; // one jump is all
    }
    if (!point) {
        RestAtPoint();
        return PlayMovingSound({});
    }
    moveState.wait = point->waitTime;
    targetEntity = point;
    steerTarget = point;
    PlayMovingSound(moveState.soundEvents[1]);
    Resume();
}

// targetEntity must not be null. The leg starts wherever the lift stands, so after a halt it
// covers what is left.
void PathMover36::Resume() {
    moveState.state = 0;
    moveState.startPosition = position;
    moveState.endPosition = PlaceFor(*targetEntity);
    spawnOptions |= LiftOption::Running;
    StartMove(moveState.endPosition, FinishAction::PathPoint);
}

void PathMover36::PlayMovingSound(const SoundEventId& event) {
    if (!IsTeamFollower()) SetLoopSound(event);
}

void PathMover36::MoveFinished() {
    if (GetFinishAction() == FinishAction::PathPoint) PointReached();
}

void PathMover36::PointReached() {
    // None after a load, when the point had been removed.
    if (Entity* point = targetEntity; point && !point->pathLabel.empty()) {
        // UseTargets goes by targetLabel, so the point lends it pathLabel for the call. With
        // target p2 and path door1 it uses door1 and then names p2 again; without the swap back,
        // the next lap would take door1 for a point.
        std::string nextLabel = std::exchange(point->targetLabel, point->pathLabel);
        World().UseTargets(*point, firedBy);
        point->targetLabel = std::move(nextLabel);
        if (!isActive) return;
    }
    const float wait = moveState.wait;
    if (wait == 0) return GoToNextPoint();
    RestAtPoint();
    if (wait > 0) {
        ScheduleThink(ThinkId::PathMover36GoToNextPoint, wait);
    } else if (spawnOptions & LiftOption::Toggle) {
        // GoToNextPoint picks the target and Halt then cancels the movement, so the lift waits
        // with its next leg ready for Resume.
        GoToNextPoint();
        Halt();
    }
    PlayMovingSound({});
}

void PathMover36::Halt() {
    spawnOptions &= ~LiftOption::Running;
    velocity = ZeroVector;
    thinkDueTime = 0;
}

void PathMover36::Use(Entity*, Entity* activator) {
    firedBy = activator;
    // Under way, a use stops a lift that has Toggle and otherwise changes just firedBy.
    if (spawnOptions & LiftOption::Running) {
        if (spawnOptions & LiftOption::Toggle) Halt();
    } else if (targetEntity) {
        Resume();
    } else {
        GoToNextPoint();
    }
}

void PathMover36::Blocked(Entity* other) {
    constexpr float hurtPause = 0.5f;
    if (CrushObject(*other)) return;
    const float now = Level().levelTime;
    if (now < debounceUntil || damage == 0) return;
    debounceUntil = now + hurtPause;
    HurtBlocker(*other);
}

// A lift that waits for its use stands one point further on when the player comes back.
void PathMover36::ResumeAtLevelStart() {
    if (kindId != Kind) return;
    const bool staysHere = Flow().GetCurrentUnit() == 3 && Flow().GetCurrentMapIndex() == 2;
    if (staysHere || !(spawnOptions & LiftOption::Toggle) || GetFinishAction() != FinishAction::PathPoint) return;
    // Called for the destination it sets; the lift is then put there without the journey.
    // MoveFinished runs the arrival, with the point's targets, and so has to come after the
    // position is set.
    GoToNextPoint();
    position = moveState.startPosition = moveState.endPosition = destination;
    velocity = ZeroVector;
    MoveFinished();
    Collision().LinkEntity(*this);
}

void PathMover36::ListSaved(SavedFields& saved) {
    Mover::ListSaved(saved);
    saved.Record(Kind, spawnOptions, targetEntity, steerTarget, debounceUntil, targetLabel, velocity, previousPosition);
}

void PathMover36::RestoreLinks(const SaveRecordGroup& group) {
    Mover::RestoreLinks(group);
    MeasureRiders();
}
