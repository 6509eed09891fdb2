/*
 * Runs a wall switch through a cycle: at rest, going out, at the far end and coming back. Touch,
 * Use and Die note who pressed it and all end in Fire, which ignores a switch that is already
 * pressed. The end of the move leads through MoveFinished to AtFarEnd, where the targets are
 * fired, and ReturnThink starts the way back after the wait. A switch that shares its second label
 * with a lift has the heights of both its ends worked out anew from that lift before each move.
 */
#include "objects/movers/WallSwitch.h"

#include "assets/sounds/SoundEventCatalogue.h"
#include "assets/sounds/ThingSounds.h"
#include "combat/damage/DamageTypes.h"
#include "entities/Character.h"
#include "entities/LevelRecord.h"
#include "entities/MapKeys.h"
#include "entities/SavedFields.h"
#include "entities/Storyteller.h"
#include "objects/movers/Lift.h"
#include "objects/triggers/ItemTriggers.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityModels.h"
#include "world/EntitySearch.h"
#include "world/EntityWorld.h"
#include "world/sound/SoundSystem.h"

#include <cmath>

namespace {

// The lifts that the switch is fixed to.
auto LiftsOf(const WallSwitch& button) {
    // The search refers to the label inside the switch, so it must not outlive it. An empty label
    // matches nothing; otherwise a switch without one would belong to every lift without one.
    return EntitySearch([&label = button.labels.second](const Entity& entity) {
        return entity.kindId == Lift::Kind && !label.empty() && entity.labels.second == label;
    });
}

} // namespace

WallSwitch::WallSwitch(const MapKeys& keys) : Mover(keys) {
    kindId = Kind;
    const Vector3 direction = EntityWorld::TakeDirection(eulerAngles);
    moveKind = MoveKind::Stop;
    collisionKind = CollisionKind::Brush;
    SetBrushModel(*this, model.name);
    SelectSounds(keys.Int("sound_set"));
    PlanSpeed(keys, 40, 3);
    SetEndsByDepth(direction, keys.Int("travel_inset", 4));

    answersUse = true;
    // With health it is pressed by damage, and maxHealth keeps the value that Die puts back.
    // Without health it answers touch only if it has no label. Use works in each case.
    if (health != 0) {
        maxHealth = health;
        damageMode = DamageMode::Takes;
    } else if (label.empty()) {
        answersTouch = true;
    }

    movePlan.state = MoverState::AtRest;
    Collision().LinkEntity(*this);
    if (!(spawnOptions & SwitchOption::AnyContact)) interaction.flags |= InteractFlag::TakesUseButton;
}

void WallSwitch::SelectSounds(int32_t soundSet) {
    int32_t entry = ThingSound::Switch;
    switch (soundSet) {
    // startSound stays unset, which Fire checks before it plays anything. A number without a case,
    // such as 2, sounds like 0.
    case SwitchSound::Silent: return;
    case SwitchSound::Lever: entry = ThingSound::Lever; break;
    case SwitchSound::Heavy: entry = ThingSound::HeavySwitch; break;
    case SwitchSound::Electric: entry = ThingSound::ElectricSwitch; break;
    case SwitchSound::Wooden: entry = ThingSound::WoodenSwitch; break;
    case SwitchSound::Soft: entry = ThingSound::SoftSwitch; break;
    case SwitchSound::Valve: entry = ThingSound::Valve; break;
    default: break;
    }
    movePlan.startSound = SoundEventCatalogue::Entry(entry);
}

bool WallSwitch::Refuses(const Entity* activator) const {
    // Somebody who isn't a player, or nobody at all, is never refused.
    return activator && activator->isPlayer && !AcceptsPlayer();
}

void WallSwitch::Touch(Entity* other, const Contact&) {
    if (Refuses(other) || !other->IsAlive()) return;
    firedBy = other;
    Fire();
}

void WallSwitch::Use(Entity*, Entity* activator) {
    if (Refuses(activator)) return;
    firedBy = activator;
    Story().OnDeed(Deed::SwitchUsed, *this, activator);
    Fire();
}

void WallSwitch::Die(const Hit& hit) {
    firedBy = hit.attacker;
    // Full again, so that it can be shot once more after ReturnThink lets it take damage. With a
    // negative wait that doesn't happen.
    health = maxHealth;
    damageMode = DamageMode::None; // until it is back
    Fire();
}

void WallSwitch::Fire() {
    // One that is coming back doesn't count as pressed and can be sent out again from where it is.
    if (IsPressed()) return;
    pressedTime = Level().levelTime;
    movePlan.state = MoverState::GoingOut;
    if (movePlan.startSound.IsSet() && !IsTeamFollower())
        Sound().Play(movePlan.startSound, this, {.distance = 15, .throughWalls = true});
    if (const Entity* lift = LiftsOf(*this).First()) movePlan.endPosition.z = HeightOn(*lift);
    StartMove(movePlan.endPosition, FinishAction::SwitchOut);
}

bool WallSwitch::IsDone() const {
    // One target that is no ItemGate, or a gate that still answers use, is enough to say no. If
    // the label is set but nothing carries it any more, the switch is done.
    for (const Entity* target : EntitiesWithLabel(labels.target))
        if (target->kindId != ItemGate::Kind || target->answersUse) return false;
    return !labels.target.empty();
}

void WallSwitch::MeasureHeightAbove(const Mover& lift) {
    // A switch at 104 on a lift at 40 gets 64, rounded to whole units. When the lift stands at
    // 168, HeightOn gives 232.
    rideHeight = static_cast<int32_t>(std::lround(position.z - lift.position.z));
}

float WallSwitch::HeightOn(const Entity& lift) const {
    // This asks whether a height was measured, not whether it is 0: a switch level with its lift
    // rides along too.
    return rideHeight ? lift.position.z + static_cast<float>(*rideHeight) : position.z;
}

void WallSwitch::RideOn(const Mover& lift) {
    const float height = HeightOn(lift);
    if (position.z == height) return;
    position.z = height;
    Collision().LinkEntity(*this);
}

void WallSwitch::BringAlong() {
    for (Entity* lift : LiftsOf(*this))
        RideOn(static_cast<Lift&>(*lift));
}

// One that comes out of the wall and meets whoever has pressed it has come as far as it can.
void WallSwitch::Blocked(Entity*) {
    if (movePlan.state != MoverState::GoingOut) return;
    velocity = ZeroVector;
    // The pending think of the move has to go before AtFarEnd, which may schedule the return in
    // its place.
    think = nullptr;
    thinkDueTime = 0;
    AtFarEnd();
}

void WallSwitch::MoveFinished() {
    if (movePlan.finishAction == FinishAction::SwitchAtRest) movePlan.state = MoverState::AtRest;
    if (movePlan.finishAction == FinishAction::SwitchOut) AtFarEnd();
}

void WallSwitch::AtFarEnd() {
    movePlan.state = MoverState::FarEnd;
    World().UseTargets(*this, firedBy);
    // The targets may have removed the switch itself, and then nothing more may be scheduled on
    // it.
    if (!isActive) return;
    interaction.flags &= ~InteractFlag::Used; // the targets have taken it over
    frame = 1;
    // A negative wait leaves it pressed for good.
    if (movePlan.wait >= 0) ScheduleThink<&WallSwitch::ReturnThink>(movePlan.wait);
}

void WallSwitch::ReturnThink() {
    movePlan.state = MoverState::ComingBack;
    // Of several lifts the last one counts here, the first one on the way out.
    for (const Entity* lift : LiftsOf(*this))
        movePlan.startPosition.z = HeightOn(*lift);
    StartMove(movePlan.startPosition, FinishAction::SwitchAtRest);
    frame = 0;
    if (health != 0) damageMode = DamageMode::Takes;
}

void WallSwitch::ListSaved(SavedFields& saved) {
    Mover::ListSaved(saved);
    // IsPressed depends on this state, so it has to outlast a save.
    saved.Record(Kind, movePlan.state);
}
