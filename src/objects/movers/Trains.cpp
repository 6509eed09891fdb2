/*
 * Moves two kinds of path-following mover on top of Lift and keeps their sound going. Both trains
 * use a point's settings one leg late: PlanLeg applies what its previous call stored and then
 * stores what the new point says, so the calls must follow the order of travel and begin with one
 * where isFirst is true. The turning train gets its speed and turn rate from the length of the
 * leg, and StartLeg depends on the timeToTurn that PlanLeg left. A sound emitter polls its mover
 * every tenth of a second and frees itself once that is gone or inactive.
 */
#include "objects/movers/Trains.h"

#include "assets/sounds/SoundEventCatalogue.h"
#include "combat/damage/DamageSystem.h"
#include "entities/Kinds.h"
#include "entities/LevelRecord.h"
#include "entities/MapKeys.h"
#include "entities/SavedFields.h"
#include "foundation/GameMath.h"
#include "objects/triggers/MapMarkers.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"
#include "world/sound/SoundInstance.h"
#include "world/sound/SoundSystem.h"

namespace {

constexpr int32_t Deadly = 666; // damage that also kills whoever touches it

// Without a "sound" key no emitter is made. A key of "tram" looks up "tram_loop.snd". The mover
// keeps no pointer to its emitter.
void AddMovingSound(Entity& mover, int32_t emitterKind, const MapKeys& keys) {
    const std::string soundSet(keys.Text("sound"));
    if (soundSet.empty()) return;
    const SoundEventId event = SoundEventCatalogue::FindEvent(soundSet + "_loop.snd");
    auto* emitter = World().Create<MoverSoundEmitter>(emitterKind);
    if (emitter) emitter->AttachTo(mover, event, keys.Float("interval"));
}

} // namespace

// --- Train

Train::Train(const MapKeys& keys) : Lift(Kind, keys) {
    if (spawnOptions & LiftOption::LetsShotsThrough) drawn.flags |= DrawFlag::LetsShotsThrough;
    AddMovingSound(*this, MoverSoundEmitter::OfTrain, keys);
}

void Train::PlanLeg(const Marker& point, bool isFirst) {
    // No leg leads to the first point, so movePlan stays as it is and the values are only stored
    // for the next call.
    if (!isFirst) {
        movePlan.acceleration = nextAcceleration;
        movePlan.deceleration = nextDeceleration;
    }
    nextAcceleration = nextDeceleration = movePlan.speed;
    if (point.leg.acceleration != 0) {
        nextAcceleration = 1;
        nextDeceleration = point.leg.acceleration;
    } else if (point.leg.deceleration != 0) {
        nextAcceleration = point.leg.deceleration;
        nextDeceleration = 1;
    }
}

// Saves don't tell how it speeds up behind its next point.
void Train::RestoreLinks(const SaveRecordGroup& group) {
    Lift::RestoreLinks(group);
    nextAcceleration = nextDeceleration = movePlan.speed;
}

// --- TurningTrain

TurningTrain::TurningTrain(const MapKeys& keys) : Lift(Kind, keys) {
    if (spawnOptions & LiftOption::LetsShotsThrough) drawn.flags |= DrawFlag::LetsShotsThrough;
    if (damage == Deadly) answersTouch = true;
    AddMovingSound(*this, MoverSoundEmitter::OfTurningTrain, keys);
}

// The point is taken without an offset, so the distance that PlanLeg measures between two points
// is the way the origin travels.
Vector3 TurningTrain::PlaceFor(const Marker& point) const {
    return point.position;
}

// Where two points are in one place, it only turns.
void TurningTrain::PlanLeg(const Marker& point, bool isFirst) {
    float length = isFirst ? 0 : Distance(point.position, lastPoint);
    if (!isFirst) {
        constexpr float turnAfterwards = 1; // the turn lags behind the way, and what is missing comes at its end
        // isFirstLeg still holds isFirst of the previous call. If that was the first point,
        // endAngles has not been worked out yet and must not be taken over.
        if (!isFirstLeg) eulerAngles = endAngles;
        float speed = legSeconds == 0 ? legSpeed : length / legSeconds;
        movePlan.speed = movePlan.acceleration = movePlan.deceleration = speed;
        // With length 200 and legSeconds 4 the speed is 50 and the turn gets 200 / 50 + 1 = 5
        // seconds. A turn of 90 degrees then runs at 18 per second, so 72 are done on arrival and
        // the snap to endAngles adds the last 18.
        float turnTime = length > 0 && speed > 0 ? length / speed + turnAfterwards : legSeconds;
        angularVelocity = turnTime > 0 ? legTurn * (1 / turnTime) : Vector3{};
        timeToTurn = length == 0 ? legSeconds : 0;
        for (int axis = 0; axis < 3; ++axis)
            endAngles[axis] = GameMath::AngleMod(eulerAngles[axis] + legTurn[axis]);
    }
    isFirstLeg = isFirst;
    // A speed of 0 at a later point keeps the one before it; the first point sets it in any case.
    if (isFirst || point.leg.speed != 0) legSpeed = point.leg.speed;
    legSeconds = point.leg.seconds;
    legTurn = point.leg.turn;
    lastPoint = point.position;
}

void TurningTrain::Resume() {
    // If no turn was put aside, the rate that PlanLeg has set must stay.
    if (haltedTurn != ZeroVector) angularVelocity = haltedTurn;
    haltedTurn = {};
    Lift::Resume();
}

void TurningTrain::StartLeg() {
    // A leg without length has no way to move along, so it waits out its turn in place before
    // CalcMove goes on.
    if (timeToTurn == 0) return Lift::StartLeg();
    destination = movePlan.endPosition;
    movePlan.finishAction = FinishAction::PathPoint;
    ScheduleThink<&Mover::CalcMove>(timeToTurn);
}

void TurningTrain::Halt() {
    // Put aside before it is cleared, for Resume to give back.
    haltedTurn = angularVelocity;
    angularVelocity = {};
    Lift::Halt();
}

void TurningTrain::RestAtPoint() {
    angularVelocity = {};
    // Makes up for the part of the turn that was still missing on arrival.
    eulerAngles = endAngles;
    Collision().LinkEntity(*this);
}

void TurningTrain::Touch(Entity* other, const Contact&) {
    if (!other->IsAlive()) return;
    Damage().ApplyDamage(*other, {.inflictor = this,
                                  .attacker = this,
                                  .point = other->position,
                                  .damage = Deadly,
                                  .knockback = 1,
                                  .cause = DamageCause::Crush});
}

void TurningTrain::ListSaved(SavedFields& saved) {
    Lift::ListSaved(saved);
    // PlanLeg looks back at the point before, so a train saved on its way needs these to plan its
    // next leg.
    saved.Record(Kinds::TurningTrain, isFirstLeg, legSpeed, legSeconds, timeToTurn, legTurn, lastPoint, endAngles,
                 angularVelocity, haltedTurn);
}

// --- MoverSoundEmitter

void MoverSoundEmitter::AttachTo(Entity& newMover, const SoundEventId& newSound, float pauseBetween) {
    mover = &newMover;
    sound = newSound;
    pause = pauseBetween;
    Think();
}

// The sounds are about a second long. One follows the other as long as the mover moves.
void MoverSoundEmitter::Think() {
    constexpr float range = 120;
    bool moves = mover && mover->isActive && (mover->velocity != ZeroVector || mover->angularVelocity != ZeroVector);
    // This comes before the emitter can free itself below, so a loop doesn't go on playing after
    // its mover is gone.
    if (!moves && sounds.loop) {
        sounds.loop->Stop();
        sounds.loop = nullptr;
    }
    if (!mover || !mover->isActive) return World().Free(*this);
    position = kindId == MoverSoundEmitter::OfTurningTrain ? mover->position : mover->Middle();
    bool isSilent = !sounds.loop || sounds.loop->GetPlaybackState() == SoundPlaybackState::Stopped;
    if (moves && isSilent && Level().levelTime >= nextStart) {
        sounds.loop = Sound().Play(sound, this, {.distance = range});
        // The pause counts from the start of a sound, not from its end: with a pause of 3, a sound
        // started at 10 is not followed before 13, even if it ended at 11.
        nextStart = Level().levelTime + pause;
    }
    ScheduleThink<&MoverSoundEmitter::Think>(0.1f);
}
