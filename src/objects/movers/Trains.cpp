#include "objects/movers/Trains.h"

#include "assets/sounds/SoundEventCatalogue.h"
#include "combat/damage/DamageSystem.h"
#include "entities/Kinds.h"
#include "entities/LevelRecord.h"
#include "entities/MapKeys.h"
#include "entities/SavedFields.h"
#include "foundation/GameMath.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"
#include "world/sound/SoundInstance.h"
#include "world/sound/SoundSystem.h"

namespace {

constexpr int32_t Deadly = 666; // damage that also kills whoever touches it

void AddMovingSound(Entity& mover, int32_t emitterKind, const std::string& soundSet) {
    if (soundSet.empty()) return;
    const SoundEventId event = SoundEventCatalogue::FindEvent(soundSet + "_loop.snd");
    if (auto* emitter = World().Create<MoverSoundEmitter>(emitterKind)) emitter->AttachTo(mover, event);
}

} // namespace

// --- Train

Train::Train(const MapKeys& keys) : Lift(Kind, keys) {
    if (spawnOptions & LiftOption::LetsShotsThrough) renderFlags |= RenderFlag::LetsShotsThrough;
    AddMovingSound(*this, Kinds::TrainSound, std::string(keys.Text("sound")));
}

void Train::PlanLeg(const Entity& point, bool isFirst) {
    if (!isFirst) {
        movePlan.acceleration = moveAcceleration;
        movePlan.deceleration = moveDeceleration;
    }
    moveAcceleration = moveDeceleration = movePlan.speed;
    if (point.moveAcceleration != 0) {
        moveAcceleration = 1;
        moveDeceleration = point.moveAcceleration;
    } else if (point.moveDeceleration != 0) {
        moveAcceleration = point.moveDeceleration;
        moveDeceleration = 1;
    }
}

// Saves don't tell how it speeds up behind its next point.
void Train::RestoreLinks(const SaveRecordGroup& group) {
    Lift::RestoreLinks(group);
    moveAcceleration = moveDeceleration = movePlan.speed;
}

// --- TurningTrain

TurningTrain::TurningTrain(const MapKeys& keys) : Lift(Kind, keys) {
    if (spawnOptions & LiftOption::LetsShotsThrough) renderFlags |= RenderFlag::LetsShotsThrough;
    if (damage == Deadly) answersTouch = true;
    AddMovingSound(*this, Kinds::TurningTrainSound, std::string(keys.Text("sound")));
}

// Where two points are in one place, it only turns.
void TurningTrain::PlanLeg(const Entity& point, bool isFirst) {
    float length = isFirst ? 0 : Distance(point.position, lastPoint);
    if (!isFirst) {
        constexpr float turnAfterwards = 1; // the turn lags behind the way, and what is missing comes at its end
        if (!isFirstLeg) eulerAngles = endAngles;
        float speed = duration == 0 ? moveSpeed : length / duration;
        movePlan.speed = movePlan.acceleration = movePlan.deceleration = speed;
        float turnTime = length > 0 && speed > 0 ? length / speed + turnAfterwards : duration;
        angularVelocity = turnTime > 0 ? rotation * (1 / turnTime) : Vector3{};
        timeToTurn = length == 0 ? duration : 0;
        for (int axis = 0; axis < 3; ++axis)
            endAngles[axis] = GameMath::AngleMod(eulerAngles[axis] + rotation[axis]);
    }
    isFirstLeg = isFirst;
    if (isFirst || point.moveSpeed != 0) moveSpeed = point.moveSpeed;
    duration = point.duration;
    rotation = point.rotation;
    lastPoint = point.position;
}

void TurningTrain::Resume() {
    if (haltedTurn != ZeroVector) angularVelocity = haltedTurn;
    haltedTurn = {};
    Lift::Resume();
}

void TurningTrain::StartLeg() {
    if (timeToTurn == 0) return Lift::StartLeg();
    destination = movePlan.endPosition;
    movePlan.finishAction = FinishAction::PathPoint;
    ScheduleThink<&Mover::CalcMove>(timeToTurn);
}

void TurningTrain::Halt() {
    haltedTurn = angularVelocity;
    angularVelocity = {};
    Lift::Halt();
}

void TurningTrain::RestAtPoint() {
    angularVelocity = {};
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
    saved.Record(Kinds::TurningTrain, isFirstLeg, moveSpeed, duration, timeToTurn, rotation, lastPoint, endAngles,
                 angularVelocity, haltedTurn);
}

// --- MoverSoundEmitter

void MoverSoundEmitter::AttachTo(Entity& mover, const SoundEventId& event) {
    attachedEntity = &mover;
    fireSoundEvent = event;
    Think();
}

// The sounds are about a second long. One follows the other as long as the mover moves, or after the pause that it asks
// for.
void MoverSoundEmitter::Think() {
    constexpr float range = 120;
    const Entity* mover = attachedEntity;
    bool moves = mover && mover->isActive && (mover->velocity != ZeroVector || mover->angularVelocity != ZeroVector);
    if (!moves && loopSoundInstance) {
        loopSoundInstance->Stop();
        loopSoundInstance = nullptr;
    }
    if (!mover || !mover->isActive) return World().Free(*this);
    position = kindId == Kinds::TurningTrainSound ? mover->position : mover->Middle();
    bool isSilent = !loopSoundInstance || loopSoundInstance->GetPlaybackState() == SoundPlaybackState::Stopped;
    if (moves && isSilent && Level().levelTime >= timeStamp) {
        loopSoundInstance = Sound().Play(fireSoundEvent, this, {.distance = range});
        timeStamp = Level().levelTime + mover->interval;
    }
    ScheduleThink<&MoverSoundEmitter::Think>(0.1f);
}
