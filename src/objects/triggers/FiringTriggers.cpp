#include "objects/triggers/FiringTriggers.h"

#include "assets/ModelCache.h"
#include "assets/sounds/SoundEventCatalogue.h"
#include "assets/sounds/ThingSounds.h"
#include "entities/PlayerClient.h"
#include "entities/StoryHooks.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityModels.h"
#include "world/EntityWorld.h"

namespace {

namespace VolumeOption {
constexpr int32_t ByCharacters = 1;
constexpr int32_t NotByPlayer = 2;
constexpr int32_t WaitsForUse = 4;
constexpr int32_t ArmedPlayerOnly = 8;
} // namespace VolumeOption

constexpr float FireOnce = -1;

} // namespace

LevelStartTrigger::LevelStartTrigger(const PairListMap& keys, SpawnKeyScratch& scratch) : Trigger(keys, scratch) {
    constexpr float shortestDelay = 0.2f; // by then all of the level exists
    kindId = Kind;
    if (delay < shortestDelay) delay = shortestDelay;
    World().UseTargets(*this, this);
    World().Free(*this);
}

UseCounter::UseCounter(const PairListMap& keys, SpawnKeyScratch& scratch) : Trigger(keys, scratch) {
    kindId = Kind;
    waitTime = FireOnce;
    if (count == 0) count = 2;
    useHandler = UseId::UseCounterUse;
}

void UseCounter::Use(Entity*, Entity* activator) {
    if (count == 0 || --count != 0) return;
    Story().OnDeed(Deed::CounterUsed, *this, activator);
    firedBy = activator;
    Fire();
}

void TriggerVolume::InitVolume() {
    const bool waitsForUse = (spawnOptions & VolumeOption::WaitsForUse) != 0;
    moveKind = MoveKind::None;
    worldFlags |= WorldFlag::Hidden;
    collisionKind = waitsForUse ? CollisionKind::None : CollisionKind::Trigger;
    useHandler = waitsForUse ? UseId::OneShotVolumeUse : UseId::TriggerUse;
    SetBrushModel(*this, modelName);
}

void TriggerVolume::Use(Entity*, Entity*) {
    collisionKind = CollisionKind::Trigger;
    useHandler = UseId::TriggerUse;
    Collision().LinkEntity(*this);
}

bool TriggerVolume::FireFor(Entity& toucher) {
    const bool isMeant = toucher.isPlayer ? !(spawnOptions & VolumeOption::NotByPlayer)
                                          : toucher.IsActor() && (spawnOptions & VolumeOption::ByCharacters);
    if (!isMeant) return false;
    firedBy = &toucher;
    Fire();
    return true;
}

RepeatingVolume::RepeatingVolume(const PairListMap& keys, SpawnKeyScratch& scratch) : TriggerVolume(keys, scratch) {
    kindId = Kind;
    if (soundSet == 1) fireSoundEvent = SoundEventCatalogue::Entry(ThingSound::HitMetal);
    if (soundSet == 2) fireSoundEvent = SoundEventCatalogue::Entry(ThingSound::Secret);
    if (waitTime == 0) waitTime = 0.2f;
    touchHandler = TouchId::RepeatingVolumeTouch;
    InitVolume();
}

OneShotVolume::OneShotVolume(const PairListMap& keys, SpawnKeyScratch& scratch) : TriggerVolume(keys, scratch) {
    kindId = Kind;
    // Maps write the bit for characters here when they mean the other one.
    if (spawnOptions & VolumeOption::ByCharacters)
        spawnOptions = (spawnOptions & ~VolumeOption::ByCharacters) | VolumeOption::WaitsForUse;
    waitTime = FireOnce;
    if (soundSet == 2) fireSoundEvent = SoundEventCatalogue::Entry(ThingSound::Secret);
    const bool armedOnly = (spawnOptions & VolumeOption::ArmedPlayerOnly) != 0;
    touchHandler = armedOnly ? TouchId::OneShotVolumeTouchArmed : TouchId::OneShotVolumeTouch;
    InitVolume();
}

void OneShotVolume::Touch(Entity* other) {
    if (FireFor(*other)) Story().OnDeed(Deed::VolumeTouched, *this, other);
}

void OneShotVolume::TouchArmed(Entity* other) {
    const bool emptyHanded = other->isPlayer && !other->Client().persistent.weapon;
    if (!emptyHanded) FireFor(*other);
}

UseRelay::UseRelay(const PairListMap& keys, SpawnKeyScratch& scratch) : Entity(keys, scratch) {
    kindId = Kind;
    useHandler = UseId::UseRelayUse;
}

void UseRelay::Use(Entity*, Entity* activator) {
    World().UseTargets(*this, activator);
}
