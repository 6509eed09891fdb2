#include "objects/movers/Mover.h"

#include "combat/damage/DamageSystem.h"
#include "combat/damage/Debris.h"
#include "entities/GameState.h"
#include "entities/SavedFields.h"
#include "foundation/GameMath.h"
#include "world/collision/CollisionWorld.h"

#include <cmath>

static constexpr float ThinkSeconds = 0.1f;
static constexpr int32_t MoverRecord = 300, PoseRecord = 303;

bool Mover::IsRunningNow() const {
    const Entity* runner = IsTeamFollower() ? teamLeader.Get() : this;
    return runner && runner == Game().currentEntity;
}

void Mover::TakeMoveValues() {
    moveState.speed = moveSpeed;
    moveState.acceleration = moveAcceleration;
    moveState.deceleration = moveDeceleration;
    moveState.wait = waitTime;
}

void Mover::SetEndsByDepth(int32_t inset) {
    const Vector3 d = moveDirection;
    const float depth = std::fabs(d.x) * size.x + std::fabs(d.y) * size.y + std::fabs(d.z) * size.z;
    moveState.distance = depth - static_cast<float>(inset);
    firstEnd = position;
    secondEnd = firstEnd + d * moveState.distance;
}

void Mover::StartMove(Vector3 target, FinishAction action) {
    MoverPoseRecord& move = moveState;
    const bool hasMoved = !(move.direction == ZeroVector);
    velocity = ZeroVector;
    move.direction = target - position;
    move.remainingDistance = GameMath::NormalizeInPlace(move.direction);
    move.finishAction = static_cast<int32_t>(action);
    destination = target;

    if (move.speed == move.acceleration && move.speed == move.deceleration) {
        if (IsRunningNow()) BeginConstantMove();
        else ScheduleThink<&Mover::BeginConstantMove>(ThinkSeconds);
        return;
    }
    // The first move begins from rest: its first think plans it.
    move.currentSpeed = hasMoved ? move.speed / 10 : 0;
    if (hasMoved) PlanAcceleratedMove();
    ScheduleThink<&Mover::AccelStepThink>(ThinkSeconds);
}

void Mover::BeginConstantMove() {
    if (moveState.speed * ThinkSeconds >= moveState.remainingDistance) return CalcMove();
    velocity = moveState.direction * moveState.speed;
    ScheduleThink<&Mover::CalcMove>(moveState.remainingDistance / moveState.speed);
}

// Glides the rest of the way, so that whoever rides along arrives too.
void Mover::CalcMove() {
    // A leg without length that begins on arrival takes a think all the same: the legs after it may have none either.
    if (position == destination && !isArriving) return FinishMove();
    velocity = FinalVelocity();
    ScheduleThink<&Mover::FinishMove>(ThinkSeconds);
}

void Mover::FinishMove() {
    velocity = ZeroVector;
    position = destination;
    Collision().LinkEntity(*this);
    isArriving = true;
    MoveFinished();
    isArriving = false;
}

void Mover::AccelStepThink() {
    MoverPoseRecord& move = moveState;
    move.remainingDistance -= move.currentSpeed * 10 * ThinkSeconds;
    const bool isOneStep = move.currentSpeed == 0 && PlanAcceleratedMove();
    if (!isOneStep) AdjustStepSpeed();
    if (move.currentSpeed >= move.remainingDistance) return CalcMove();
    velocity = move.direction * (move.currentSpeed * 10);
    ScheduleThink<&Mover::AccelStepThink>(ThinkSeconds);
}

// Where to brake, and how fast the mover gets on a way too short for its full speed. True when the whole way is a
// single step.
bool Mover::PlanAcceleratedMove() {
    MoverPoseRecord& move = moveState;
    if (move.acceleration > move.remainingDistance) {
        move.currentSpeed = move.remainingDistance;
        return true;
    }
    const float speedUp = RampDistance(move.speed, move.acceleration);
    float brake = RampDistance(move.speed, move.deceleration);
    if (move.remainingDistance - speedUp - brake < 0) {
        const float f = (move.acceleration + move.deceleration) / (move.acceleration * move.deceleration);
        move.moveSpeedNow = (-2 + std::sqrt(4 - 4 * f * (-2 * move.remainingDistance))) / (2 * f);
        brake = RampDistance(move.moveSpeedNow, move.deceleration);
    }
    move.decelerationDistance = brake;
    return false;
}

void Mover::AdjustStepSpeed() {
    MoverPoseRecord& move = moveState;
    const float rest = move.remainingDistance;
    const float brake = move.decelerationDistance;
    const float cruise = move.moveSpeedNow;
    if (brake >= rest) {
        if (brake > rest) {
            if (move.nextSpeed != 0) {
                move.currentSpeed = move.nextSpeed;
                move.nextSpeed = 0;
            } else if (move.currentSpeed > move.deceleration) {
                move.currentSpeed -= move.deceleration * ThinkSeconds;
            }
        }
    } else if (move.currentSpeed == cruise && brake > rest - move.currentSpeed * 10) {
        // Braking begins within this step.
        const float before = rest - brake;
        const float after = cruise * (1 - before / cruise);
        move.currentSpeed = cruise;
        move.nextSpeed = cruise - move.deceleration * (after / (before + after));
    } else if (move.speed > move.currentSpeed * 10) {
        const float old = move.currentSpeed;
        move.currentSpeed = Mathf::Min(old + move.acceleration * ThinkSeconds, move.speed);
        if (rest - move.currentSpeed < brake) {
            const float before = rest - brake;
            const float middle = (old + cruise) / 2;
            const float after = cruise * (1 - before / middle);
            const float total = before + after;
            move.currentSpeed = middle * (before / total) + cruise * (after / total);
            move.nextSpeed = cruise - move.deceleration * (after / total);
        }
    }
    // Very uneven rates lead the formulas astray, to below zero or to no number at all.
    if (!(move.currentSpeed > 0)) move.currentSpeed = move.speed / 10;
}

bool Mover::CrushObject(Entity& other) {
    if (other.IsActor() || other.isPlayer) return false;
    Damage().ApplyDamage(other, {.inflictor = this,
                                 .attacker = this,
                                 .point = other.position,
                                 .damage = 100000,
                                 .knockback = 1,
                                 .cause = DamageCause::Crush});
    if (other.isActive) ExplodeAndFree(other);
    return true;
}

void Mover::HurtBlocker(Entity& other) {
    constexpr float hurtingDiagonal = 200; // smaller ones only push
    if (!(Distance(absBoundsMin, absBoundsMax) > hurtingDiagonal)) return;
    Damage().ApplyDamage(other, {.inflictor = this,
                                 .attacker = this,
                                 .point = other.position,
                                 .damage = static_cast<float>(damage),
                                 .knockback = 1,
                                 .cause = DamageCause::Crush});
}

void Mover::ListSaved(SavedFields& saved) {
    saved.Record(MoverRecord, frame, think, effectFlags, firedBy, interactFlags, thinkDueTime, destination);
    // The sounds come from the map again.
    saved.Record(PoseRecord, moveState.state, moveState.finishAction, moveState.acceleration, moveState.speed,
                 moveState.deceleration, moveState.distance, moveState.wait, moveState.currentSpeed,
                 moveState.nextSpeed, moveState.remainingDistance, moveState.decelerationDistance,
                 moveState.startPosition, moveState.startAngles, moveState.endPosition, moveState.endAngles,
                 moveState.direction);
}

void Mover::RestoreLinks(const SaveRecordGroup& group) {
    Entity::RestoreLinks(group);
    if (thinkDueTime == 0) return;
    // Saves hold no velocity; a mover that was under way goes on by its pending think.
    if (WillRun<&Mover::CalcMove>()) velocity = moveState.direction * moveState.speed;
    if (WillRun<&Mover::AccelStepThink>()) velocity = moveState.direction * (moveState.currentSpeed * 10);
    if (WillRun<&Mover::FinishMove>()) velocity = FinalVelocity();
}
