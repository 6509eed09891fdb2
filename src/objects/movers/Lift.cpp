/*
 * Carries a platform along a chain of markers, with the label of the marker to come kept in
 * labels.target. FindFirstPoint puts it on the first one; GoToNextPoint picks the next, stores it
 * as the goal and has Resume start the leg. On arrival Mover calls MoveFinished, and PointReached
 * uses the marker's targets, then goes on, waits or halts. Use goes by the Running bit in
 * spawnOptions, which Resume sets and Halt clears.
 */
#include "objects/movers/Lift.h"

#include "assets/sounds/SoundEventCatalogue.h"
#include "characters/markers/RoutePoint.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "entities/MapKeys.h"
#include "entities/SavedFields.h"
#include "foundation/GameMath.h"
#include "objects/movers/WallSwitch.h"
#include "objects/triggers/MapMarkers.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityModels.h"
#include "world/EntitySearch.h"
#include "world/EntityWorld.h"
#include "world/sound/LoopSound.h"

namespace {

bool IsTeleportPoint(const Marker& point) {
    return (point.spawnOptions & MarkerOption::ReachedAtOnce) != 0;
}

} // namespace

Lift::Lift(int32_t kind, const MapKeys& keys) : Mover(keys) {
    kindId = kind;
    moveKind = MoveKind::Push;
    eulerAngles = ZeroVector;
    if (spawnOptions & LiftOption::Harmless) damage = 0;
    else if (damage == 0) damage = 100;
    collisionKind = CollisionKind::Brush;
    SetBrushModel(*this, model.name);
    if (const auto sound = keys.Text("sound"); kind == Kind && !sound.empty())
        movePlan.movingSound = SoundEventCatalogue::FindEvent(sound);
    PlanSpeed(keys, 100, 0);
    // Replaces what PlanSpeed read for these two: with speed 100 and a written acceleration of 20,
    // all three end up as 100, and StartMove takes its constant-speed branch.
    movePlan.acceleration = movePlan.deceleration = movePlan.speed;
    answersUse = true;
    Collision().LinkEntity(*this);
    // Left to a think, because calls to PlaceFor and PlanLeg from this constructor would not reach
    // the overrides of a derived class.
    if (!labels.target.empty()) ScheduleThink<&Lift::FindFirstPoint>(StepSeconds);
}

Marker* Lift::Goal() const {
    return dynamic_cast<Marker*>(goal.Get()); // a damaged save may name anything
}

// With a point at x = 100 and boundsMin.x = -32 the position becomes x = 132, which puts the lower
// side of the brush at 100.
Vector3 Lift::PlaceFor(const Marker& point) const {
    return point.position - boundsMin;
}

void Lift::FindFirstPoint() {
    const Marker* point = TakeNextPoint(true);
    if (!point) return;
    PlaceAt(*point);
    // Comes after PlaceAt, since the switches' heights are measured against the lift where it
    // starts, not where the map drew it.
    MeasureRiders();
    if (label.empty()) spawnOptions |= LiftOption::Running;
    if (spawnOptions & LiftOption::Running) {
        ScheduleThink<&Lift::GoToNextPoint>(StepSeconds);
        firedBy = this;
    }
}

void Lift::MeasureRiders() {
    if (labels.second.empty()) return;
    for (Entity* button : EntitiesOfKind(WallSwitch::Kind))
        if (button->labels.second == labels.second) static_cast<WallSwitch*>(button)->MeasureHeightAbove(*this);
}

void Lift::BringAlong() {
    if (kindId != Kind || labels.second.empty()) return;
    for (Entity* button : EntitiesOfKind(WallSwitch::Kind))
        if (button->labels.second == labels.second) static_cast<WallSwitch*>(button)->RideOn(*this);
}

// One of those that the current point names; from then on it names the next.
Marker* Lift::TakeNextPoint(bool isFirst) {
    auto* point = dynamic_cast<Marker*>(World().PickRandomByLabel(labels.target));
    if (!point) return nullptr;
    // Moves the chain on by one, so a second call yields the point after this one.
    labels.target = point->labels.target;
    PlanLeg(*point, isFirst);
    return point;
}

void Lift::PlaceAt(const Marker& point) {
    position = PlaceFor(point);
    Collision().LinkEntity(*this);
}

void Lift::GoToNextPoint() {
    Marker* point = TakeNextPoint();
    if (point && IsTeleportPoint(*point)) {
        PlaceAt(*point);
        previousPosition = renderSnapshot.origin = position; // nobody sees it on the way
        point = TakeNextPoint();
        if (point && IsTeleportPoint(*point)) point = nullptr; // one jump is all
    }
    if (!point) {
        RestAtPoint();
        return PlayMovingSound({});
    }
    movePlan.wait = point->waitTime;
    goal = point;
    Resume();
}

// Needs a goal that is still a marker. The start is wherever the lift stands, so one halted
// halfway covers just the rest of its leg.
void Lift::Resume() {
    movePlan.startPosition = position;
    movePlan.endPosition = PlaceFor(*Goal());
    spawnOptions |= LiftOption::Running;
    PlayMovingSound(movePlan.movingSound);
    StartLeg();
}

void Lift::StartLeg() {
    StartMove(movePlan.endPosition, FinishAction::PathPoint);
}

void Lift::PlayMovingSound(const SoundEventId& event) {
    if (!IsTeamFollower()) SetLoopSound(*this, event);
}

void Lift::MoveFinished() {
    if (movePlan.finishAction == FinishAction::PathPoint) PointReached();
}

void Lift::PointReached() {
    // None after a load, when the point had been removed.
    if (Marker* point = Goal(); point && !point->labels.path.empty()) {
        UsePathTargets(*point, firedBy);
        if (!isActive) return;
    }
    // Zero goes on at once and 3 rests for three seconds. With -1 and Toggle the next leg is begun
    // and then halted, which leaves the goal set, so the next Use goes straight to Resume.
    const float wait = movePlan.wait;
    if (wait == 0) return GoToNextPoint();
    RestAtPoint();
    if (wait > 0) {
        ScheduleThink<&Lift::GoToNextPoint>(wait);
    } else if (spawnOptions & LiftOption::Toggle) {
        GoToNextPoint();
        Halt();
    }
    PlayMovingSound({});
}

void Lift::Halt() {
    spawnOptions &= ~LiftOption::Running;
    velocity = ZeroVector;
    thinkDueTime = 0;
}

void Lift::Use(Entity*, Entity* activator) {
    constexpr float together = 1; // two who press at once want the same
    // Counted from the use that last started the lift. Started at 10.0, it ignores a use at 10.4,
    // while one at 11.5 stops it if Toggle is set. A negative span, when the level clock has gone
    // back, counts as meant.
    const float sinceUse = Level().levelTime - usedTime;
    firedBy = activator;
    if (spawnOptions & LiftOption::Running) {
        const bool isMeant = sinceUse < 0 || sinceUse > together;
        if (!(spawnOptions & LiftOption::Toggle) || !isMeant) return;
        Halt();
        return PlayMovingSound({});
    }
    usedTime = Level().levelTime;
    if (Goal()) Resume();
    else GoToNextPoint();
}

void Lift::Blocked(Entity* other) {
    constexpr float hurtPause = 0.5f;
    if (CrushObject(*other)) return;
    if (!labels.second.empty() && velocity.z != 0) PushIn(*other);
    const float now = Level().levelTime;
    if (now < nextHurtTime || damage == 0) return;
    nextHurtTime = now + hurtPause;
    HurtBlocker(*other);
}

// Whoever leans into a cage from beside, or out of it, would hold it up. Who stands under it walks away.
void Lift::PushIn(Entity& leaning) const {
    constexpr float speed = 160;
    const bool isUnderIt = leaning.absBoundsMin.z < absBoundsMin.z;
    if (!leaning.isPlayer || isUnderIt) return;
    Vector3 way = Middle() - leaning.position;
    way.z = 0;
    GameMath::NormalizeInPlace(way);
    leaning.velocity.x = way.x * speed;
    leaning.velocity.y = way.y * speed;
}

// Where somebody sent it, it has arrived when the player comes back.
void Lift::ResumeAtLevelStart() {
    // A lift waiting at a point can also have the Running bit and a pending think, so the
    // comparison with destination is what tells travel from rest.
    const bool isUnderWay = (spawnOptions & LiftOption::Running) && thinkDueTime != 0 &&
                            movePlan.finishAction == FinishAction::PathPoint && position != destination;
    if (kindId != Kind || !(spawnOptions & LiftOption::Toggle) || !isUnderWay) return;
    thinkDueTime = 0;
    FinishMove();
}

void Lift::ListSaved(SavedFields& saved) {
    Mover::ListSaved(saved);
    EntityRef onceSaved;
    saved.Record(Kind, spawnOptions, goal, onceSaved, nextHurtTime, labels.target, velocity, previousPosition);
}

void Lift::RestoreLinks(const SaveRecordGroup& group) {
    Mover::RestoreLinks(group);
    MeasureRiders();
    // Tests the velocity that Mover::RestoreLinks may just have set from the pending think, so
    // that call has to come first.
    if (velocity != ZeroVector) PlayMovingSound(movePlan.movingSound);
}
