/*
 * Carries a brush to a target by giving it a velocity that thinks keep up. StartMove stores
 * direction, distance and destination, then goes by BeginConstantMove or, where the three speed
 * values differ, by repeated AccelStepThink. Both lead to CalcMove, which glides over the last
 * gap, and FinishMove, which sets the exact position and calls the derived MoveFinished. The
 * pending think shows which phase a move is in, and RestoreLinks relies on that to rebuild the
 * velocity after a load.
 */
#include "objects/movers/Mover.h"

#include "combat/damage/DamageSystem.h"
#include "combat/damage/Debris.h"
#include "entities/GameState.h"
#include "entities/MapKeys.h"
#include "entities/PlayerRecord.h"
#include "entities/SavedFields.h"
#include "entities/SaveRecords.h"
#include "foundation/GameMath.h"
#include "objects/props/ExplosiveProps.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"

#include <algorithm>
#include <cmath>

static constexpr float ThinkSeconds = 0.1f;

bool Mover::IsRunningNow() const {
    const Entity* runner = IsTeamFollower() ? team.leader.Get() : this;
    return runner && runner == Game().currentEntity;
}

// A value of zero gives way to the usual one, and acceleration and deceleration fall back on the
// speed just found. A map that sets just speed 200 thus gets 200 three times, and with it
// StartMove's constant-speed branch.
void Mover::PlanSpeed(const MapKeys& keys, float usualSpeed, float usualWait) {
    const auto read = [&keys](std::string_view key, float usual) {
        const float written = keys.Float(key);
        return written == 0 ? usual : written;
    };
    movePlan.speed = read("speed", usualSpeed);
    movePlan.acceleration = read("acceleration", movePlan.speed);
    movePlan.deceleration = read("deceleration", movePlan.speed);
    if (waitTime == 0) waitTime = usualWait;
    movePlan.wait = waitTime;
}

void Mover::SetEndsByDepth(Vector3 d, int32_t inset) {
    // Absolute values keep the depth positive for a negative direction. Along -x, with size.x 64
    // and inset 4, the far end lies 60 units lower in x.
    const float depth = std::fabs(d.x) * size.x + std::fabs(d.y) * size.y + std::fabs(d.z) * size.z;
    movePlan.distance = depth - static_cast<float>(inset);
    movePlan.startPosition = position;
    movePlan.endPosition = position + d * movePlan.distance;
}

void Mover::StartMove(Vector3 target, FinishAction action) {
    MovePlan& move = movePlan;
    // Read before the direction is overwritten below; it is zero until a first move has given it a
    // value.
    const bool hasMoved = move.direction != ZeroVector;
    velocity = ZeroVector;
    move.direction = target - position;
    move.remainingDistance = GameMath::NormalizeInPlace(move.direction);
    move.finishAction = action;
    destination = target;

    if (move.speed == move.acceleration && move.speed == move.deceleration) {
        if (IsRunningNow()) BeginConstantMove();
        else ScheduleThink<&Mover::BeginConstantMove>(ThinkSeconds);
        return;
    }
    move.speedNow = hasMoved ? move.speed : 0; // the first move begins from rest
    ScheduleThink<&Mover::AccelStepThink>(ThinkSeconds);
}

void Mover::BeginConstantMove() {
    // At speed 100 one think covers 10 units: a leg of 8 goes to CalcMove at once, one of 250 runs
    // for 2.5 seconds first.
    if (movePlan.speed * ThinkSeconds >= movePlan.remainingDistance) return CalcMove();
    velocity = movePlan.direction * movePlan.speed;
    ScheduleThink<&Mover::CalcMove>(movePlan.remainingDistance / movePlan.speed);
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
    // Set around MoveFinished, which may start the next leg at once. Without it a chain of legs
    // without length would call FinishMove from within itself, deeper with each leg.
    isArriving = true;
    MoveFinished();
    isArriving = false;
}

// It never goes faster than it can brake on the rest of the way.
void Mover::AccelStepThink() {
    MovePlan& move = movePlan;
    move.remainingDistance -= move.speedNow * ThinkSeconds;
    // The speed from which it can stop in the distance left, sqrt(2 * a * s), with the
    // deceleration per think turned into one per second. A deceleration of 10 and 50 units to go
    // give sqrt(2 * 100 * 50) = 100.
    const float brakesInTime = std::sqrt(2 * move.deceleration / ThinkSeconds * move.remainingDistance);
    move.speedNow = std::min({move.speedNow + move.acceleration, move.speed, brakesInTime});
    if (move.speedNow * ThinkSeconds >= move.remainingDistance) return CalcMove();
    velocity = move.direction * move.speedNow;
    ScheduleThink<&Mover::AccelStepThink>(ThinkSeconds);
}

bool Mover::CrushObject(Entity& other) {
    if (other.IsActor() || other.isPlayer) return false;
    Damage().ApplyDamage(other, {.inflictor = this,
                                 .attacker = this,
                                 .point = other.position,
                                 .damage = 100000,
                                 .knockback = 1,
                                 .cause = DamageCause::Crush});
    // The damage may already have removed it, and then nothing is left to drop or free.
    if (!other.isActive) return true;
    DropHeldItem(other); // or it would be lost
    const bool isPiece = other.damageMode == DamageMode::None && !dynamic_cast<HeavyProp*>(&other);
    if (isPiece) World().Free(other); // mostly many at once
    else ExplodeAndFree(other);
    return true;
}

void Mover::HurtBlocker(Entity& other) {
    constexpr float hurtingDiagonal = 200;         // smaller ones only push
    if (other.isPlayer && IsFilmRunning()) return; // his body stands where the picture is taken from
    // A cube of 100 units has a diagonal of about 173 and does no harm; one of 128 has about 222
    // and does.
    if (Distance(absBoundsMin, absBoundsMax) <= hurtingDiagonal) return;
    Damage().ApplyDamage(other, {.inflictor = this,
                                 .attacker = this,
                                 .point = other.position,
                                 .damage = static_cast<float>(damage),
                                 .knockback = 1,
                                 .cause = DamageCause::Crush});
}

void Mover::ListSaved(SavedFields& saved) {
    saved.Record(SavedRecord::Mover, frame, think, drawn.faded, firedBy, interaction.flags, thinkDueTime, destination);
    // The sounds come from the map again.
    float unused = 0;
    // The zero between speedNow and remainingDistance holds a place, so that the fields after it
    // keep theirs in the record.
    saved.Record(SavedRecord::MovePlan, movePlan.state, movePlan.finishAction, movePlan.acceleration, movePlan.speed,
                 movePlan.deceleration, movePlan.distance, movePlan.wait, movePlan.speedNow, unused,
                 movePlan.remainingDistance, movePlan.startPosition, movePlan.startAngles, movePlan.endPosition,
                 movePlan.endAngles, movePlan.direction);
}

void Mover::RestoreLinks(const SaveRecordGroup& group) {
    Entity::RestoreLinks(group);
    if (thinkDueTime == 0) return;
    // Saves hold no velocity; a mover that was under way goes on by its pending think.
    if (WillRun<&Mover::CalcMove>()) velocity = movePlan.direction * movePlan.speed;
    if (WillRun<&Mover::AccelStepThink>()) velocity = movePlan.direction * movePlan.speedNow;
    if (WillRun<&Mover::FinishMove>()) velocity = FinalVelocity();
}
