/*
 * Slides a brush out by its own depth, uses its targets at the far end and brings it back after a
 * wait. Touch, Use and Die set firedBy and meet in Fire; from there StartMove leads to
 * MoveFinished, AtFarEnd, ReturnThink and back to rest. moveState.state keeps a switch that is
 * going out or stands out from being fired again. If it shares altLabel with a lift, the height of
 * the end it heads for is reset before each slide.
 */
#include "objects/movers/SlidingMover33.h"

#include "assets/ModelCache.h"
#include "audio/SoundEventCatalogue.h"
#include "audio/SoundSystem.h"
#include "entities/EntityWorld.h"
#include "entities/SavedFields.h"
#include "entities/SpawnKeys.h"
#include "game/MapDescriptor.h"
#include "objects/movers/PathMover36.h"
#include "services/CollectibleMask.h"
#include "world/collision/CollisionWorld.h"

namespace {

namespace SwitchOption {
constexpr int32_t AnyContact = 1; // also reacts to the player without the use key
constexpr int32_t OwnerIgnoresActors = 8;
} // namespace SwitchOption

// The lifts that the switch is fixed to, from a slot on.
const Entity* NextLift(int32_t start, const Entity& button) {
    // Without this test a switch with no label would match the lifts that have none either.
    if (button.altLabel.empty()) return nullptr;
    while (Entity* found = World().FindNextByKind(start, PathMover36::Kind)) {
        if (found->altLabel == button.altLabel) return found;
        // One past the last find, or the search would return the same lift again.
        start = found->GetSlotIndex() + 1;
    }
    return nullptr;
}

} // namespace

SlidingMover33::SlidingMover33(const PairListMap& keys, SpawnKeyScratch& scratch) : Mover(keys, scratch) {
    Init(scratch.distance);
}

void SlidingMover33::Init(int32_t inset) {
    kindId = Kind;
    EntityWorld::SetMoveDirection(eulerAngles, moveDirection);
    moveKind = MoveKind::Stop;
    collisionKind = CollisionKind::Brush;
    Models().SetEntityInlineModel(*this, modelName);
    SelectSounds();

    if (moveSpeed == 0) moveSpeed = 40;
    if (moveAcceleration == 0) moveAcceleration = moveSpeed;
    if (moveDeceleration == 0) moveDeceleration = moveSpeed;
    if (waitTime == 0) waitTime = 3;
    SetEndsByDepth(inset == 0 ? 4 : inset);

    useHandler = UseId::SlidingMover33Use;
    // Health lets damage fire the switch and rules out touch. Without health or label it answers
    // contact; one with just a label waits for Use.
    if (health != 0) {
        maxHealth = health;
        deathHandler = DeathId::SlidingMover33Die;
        damageMode = 1;
    } else if (label.empty()) {
        touchHandler = TouchId::SlidingMover33Touch;
    }

    TakeMoveValues();
    moveState.state = AtRest;
    moveState.startPosition = positionA;
    moveState.endPosition = positionB;
    Collision().LinkEntity(*this);
    if (!(spawnOptions & SwitchOption::AnyContact)) interactFlags |= InteractFlag::TakesUseButton;
}

void SlidingMover33::SelectSounds() {
    constexpr int32_t silentSet = 1;
    if (soundSet == silentSet) return;
    int32_t entry = 1558;
    switch (soundSet) {
    case 3: entry = 1562; break;
    case 4: entry = 1564; break;
    case 5: entry = 1559; break;
    case 6: entry = 1560; break;
    case 7: entry = 1561; break;
    case 8: entry = 1563; break;
    default: break;
    }
    moveState.soundEvents[0] = SoundEventCatalogue::Entry(entry);
}

bool SlidingMover33::Refuses(const Entity* user, const Entity* activator) const {
    if (ownerEntity && (ownerEntity->spawnOptions & SwitchOption::OwnerIgnoresActors) && user && user->IsActor())
        return true;
    // AcceptsPlayer is false for a switch that takes the use button until its Used flag is set, so
    // walking into it does nothing.
    return activator && activator->isPlayer && !AcceptsPlayer();
}

void SlidingMover33::Touch(Entity* other) {
    if (Refuses(other, other) || other->health < 1) return;
    firedBy = other;
    Fire();
}

void SlidingMover33::Use(Entity* other, Entity* activator) {
    if (Refuses(other, activator)) return;
    firedBy = activator;
    Collectibles().CheckMover33Use(*this, activator);
    Fire();
}

void SlidingMover33::Die(Entity*, Entity* attacker) {
    firedBy = attacker;
    // Refilled, so that it can be shot again once ReturnThink has set damageMode back to 1.
    health = maxHealth;
    damageMode = 0; // until it is back
    Fire();
}

void SlidingMover33::Fire() {
    // SlidingBack is not listed: a switch on its way back can be fired and slides out again from
    // where it is.
    if (moveState.state == SlidingOut || moveState.state == Out) return;
    timeStamp = Level().levelTime;
    moveState.state = SlidingOut;
    if (moveState.soundEvents[0].IsSet() && !IsTeamFollower())
        Sound().StartSoundAtEntity(moveState.soundEvents[0], this, 10, 15);
    if (const Entity* lift = NextLift(0, *this)) FollowLift(moveState.endPosition, *lift);
    StartMove(moveState.endPosition, FinishAction::SwitchOut);
}

void SlidingMover33::FollowLift(Vector3& end, const Entity& lift) const {
    // A lift at 300 and a rideHeight of 48 put the end at 348; x and y stay as planned.
    end.z = lift.position.z + static_cast<float>(rideHeight);
}

void SlidingMover33::MoveFinished() {
    if (GetFinishAction() == FinishAction::SwitchAtRest) moveState.state = AtRest;
    if (GetFinishAction() == FinishAction::SwitchOut) AtFarEnd();
}

void SlidingMover33::AtFarEnd() {
    moveState.state = Out;
    World().UseTargets(*this, firedBy);
    // The targets may have removed this switch.
    if (!isActive) return;
    interactFlags &= ~InteractFlag::Used; // the targets have taken it over
    frame = 1;
    // A negative wait leaves it out for good: the state stays Out, and Fire refuses that.
    if (moveState.wait >= 0) ScheduleThink(ThinkId::SlidingMover33ReturnThink, moveState.wait);
}

void SlidingMover33::ReturnThink() {
    moveState.state = SlidingBack;
    // Of several lifts the last one counts here, the first one on the way out.
    for (const Entity* lift = NextLift(0, *this); lift; lift = NextLift(lift->GetSlotIndex() + 1, *this))
        FollowLift(moveState.startPosition, *lift);
    StartMove(moveState.startPosition, FinishAction::SwitchAtRest);
    frame = 0;
    // Damage counts again from the start of the way back, in step with Fire, which accepts that
    // state.
    if (health != 0) damageMode = 1;
}

void SlidingMover33::ListSaved(SavedFields& saved) {
    Mover::ListSaved(saved);
    saved.Record(Kind, moveState.state);
}
