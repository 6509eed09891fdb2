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

#include <algorithm>

namespace {

// The lifts that the switch is fixed to.
auto LiftsOf(const WallSwitch& button) {
    return EntitySearch([&label = button.secondLabel](const Entity& entity) {
        return entity.kindId == Lift::Kind && !label.empty() && entity.secondLabel == label;
    });
}

// By what the prompt calls it; all others click.
int32_t SoundOf(std::string_view prompt) {
    struct Sounding {
        std::string_view prompt;
        int32_t sound;
    };
    constexpr Sounding things[] = {
        {"WHEEL", ThingSound::Valve},
        {"HANDLE", ThingSound::Valve},
        {"SLUICE", ThingSound::Valve},
        {"COCKS", ThingSound::Valve},
        {"CRANK", ThingSound::Valve},
        {"LEVER", ThingSound::Lever},
        {"BRAKE", ThingSound::Lever},
        {"CABLE", ThingSound::Lever},
        {"GATE_BRIDGE", ThingSound::Lever},
        {"HAND", ThingSound::HeavySwitch},
        {"BOOK", ThingSound::SoftSwitch},
        {"TRAVELLERS_BOOK", ThingSound::SoftSwitch},
        {"BALE", ThingSound::SoftSwitch},
        {"CANDLES", ThingSound::SoftSwitch},
        {"BELL", ThingSound::SoftSwitch},
        {"LANTERN_SKY", ThingSound::SoftSwitch},
        {"PUMP", ThingSound::ElectricSwitch},
        {"MOTOR", ThingSound::ElectricSwitch},
        {"BREAKER", ThingSound::ElectricSwitch},
        {"GENERATOR", ThingSound::ElectricSwitch},
    };
    const auto* found = std::ranges::find(things, prompt, &Sounding::prompt);
    return found == std::end(things) ? ThingSound::Switch : found->sound;
}

} // namespace

WallSwitch::WallSwitch(const MapKeys& keys) : Mover(keys) {
    kindId = Kind;
    EntityWorld::SetMoveDirection(eulerAngles, moveDirection);
    moveKind = MoveKind::Stop;
    collisionKind = CollisionKind::Brush;
    SetBrushModel(*this, modelName);
    SelectSounds();

    if (moveSpeed == 0) moveSpeed = 40;
    if (moveAcceleration == 0) moveAcceleration = moveSpeed;
    if (moveDeceleration == 0) moveDeceleration = moveSpeed;
    if (waitTime == 0) waitTime = 3;
    SetEndsByDepth(keys.Int("travel_inset", 4));

    answersUse = true;
    if (health != 0) {
        maxHealth = health;
        damageMode = DamageMode::Takes;
    } else if (label.empty()) {
        answersTouch = true;
    }

    TakeMoveValues();
    movePlan.state = MoverState::AtRest;
    Collision().LinkEntity(*this);
    if (!(spawnOptions & SwitchOption::AnyContact)) interactFlags |= InteractFlag::TakesUseButton;
}

void WallSwitch::SelectSounds() {
    constexpr int32_t silentSet = 1;
    if (soundSet == silentSet) return;
    int32_t entry = SoundOf(prompt);
    switch (soundSet) {
    case 3: entry = ThingSound::Lever; break;
    case 4: entry = ThingSound::HeavySwitch; break;
    case 5: entry = ThingSound::ElectricSwitch; break;
    case 6: entry = ThingSound::WoodenSwitch; break;
    case 7: entry = ThingSound::SoftSwitch; break;
    case 8: entry = ThingSound::Valve; break;
    default: break;
    }
    movePlan.startSound = SoundEventCatalogue::Entry(entry);
}

bool WallSwitch::Refuses(const Entity* activator) const {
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
    health = maxHealth;
    damageMode = DamageMode::None; // until it is back
    Fire();
}

void WallSwitch::Fire() {
    if (IsPressed()) return;
    timeStamp = Level().levelTime;
    movePlan.state = MoverState::GoingOut;
    if (movePlan.startSound.IsSet() && !IsTeamFollower())
        Sound().Play(movePlan.startSound, this, {.distance = 15, .throughWalls = true});
    if (const Entity* lift = LiftsOf(*this).First()) FollowLift(movePlan.endPosition, *lift);
    StartMove(movePlan.endPosition, FinishAction::SwitchOut);
}

bool WallSwitch::IsDone() const {
    for (const Entity* target : EntitiesWithLabel(targetLabel))
        if (target->kindId != ItemGate::Kind || target->answersUse) return false;
    return !targetLabel.empty();
}

void WallSwitch::FollowLift(Vector3& end, const Entity& lift) const {
    end.z = lift.position.z + static_cast<float>(rideHeight);
}

// One that comes out of the wall and meets whoever has pressed it has come as far as it can.
void WallSwitch::Blocked(Entity*) {
    if (movePlan.state != MoverState::GoingOut) return;
    velocity = ZeroVector;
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
    if (!isActive) return;
    interactFlags &= ~InteractFlag::Used; // the targets have taken it over
    frame = 1;
    if (movePlan.wait >= 0) ScheduleThink<&WallSwitch::ReturnThink>(movePlan.wait);
}

void WallSwitch::ReturnThink() {
    movePlan.state = MoverState::ComingBack;
    // Of several lifts the last one counts here, the first one on the way out.
    for (const Entity* lift : LiftsOf(*this))
        FollowLift(movePlan.startPosition, *lift);
    StartMove(movePlan.startPosition, FinishAction::SwitchAtRest);
    frame = 0;
    if (health != 0) damageMode = DamageMode::Takes;
}

void WallSwitch::ListSaved(SavedFields& saved) {
    Mover::ListSaved(saved);
    saved.Record(Kind, movePlan.state);
}
