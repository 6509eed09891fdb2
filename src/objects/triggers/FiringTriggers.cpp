#include "objects/triggers/FiringTriggers.h"

#include "assets/ModelCache.h"
#include "audio/SoundEventCatalogue.h"
#include "entities/EntityWorld.h"
#include "player/PlayerClient.h"
#include "services/ObjectiveTracker.h"
#include "world/collision/CollisionWorld.h"

namespace {

namespace VolumeOption {
constexpr int32_t ByCharacters = 1;
constexpr int32_t NotByPlayer = 2;
constexpr int32_t WaitsForUse = 4;
constexpr int32_t ArmedPlayerOnly = 8;
} // namespace VolumeOption

constexpr float FireOnce = -1;

} // namespace

EntityKind172::EntityKind172(const PairListMap& keys, SpawnKeyScratch& scratch) : InteractiveEntityBase(keys, scratch) {
    constexpr float shortestDelay = 0.2f; // by then all of the level exists
    kindId = 172;
    if (delay < shortestDelay) delay = shortestDelay;
    World().UseTargets(*this, this);
    World().Free(*this);
}

EntityKind173::EntityKind173(const PairListMap& keys, SpawnKeyScratch& scratch) : InteractiveEntityBase(keys, scratch) {
    kindId = 173;
    waitTime = FireOnce;
    if (count == 0) count = 2;
    useHandler = UseId::EntityKind173Use;
}

void EntityKind173::Use(Entity*, Entity* activator) {
    if (count == 0 || --count != 0) return;
    Objectives().CheckKind173Use(*this);
    firedBy = activator;
    Fire();
}

void TriggerVolume::InitVolume() {
    const bool waitsForUse = (spawnOptions & VolumeOption::WaitsForUse) != 0;
    moveKind = MoveKind::None;
    worldFlags |= WorldFlag::Hidden;
    collisionKind = waitsForUse ? CollisionKind::None : CollisionKind::Trigger;
    useHandler = waitsForUse ? UseId::EntityKind180Use : UseId::InteractiveEntityBaseUse;
    Models().SetEntityInlineModel(*this, modelName);
}

void TriggerVolume::Use(Entity*, Entity*) {
    collisionKind = CollisionKind::Trigger;
    useHandler = UseId::InteractiveEntityBaseUse;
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

EntityKind179::EntityKind179(const PairListMap& keys, SpawnKeyScratch& scratch) : TriggerVolume(keys, scratch) {
    kindId = 179;
    if (soundSet == 1) fireSoundEvent = SoundEventCatalogue::Entry(1280);
    if (soundSet == 2) fireSoundEvent = SoundEventCatalogue::Entry(948);
    if (waitTime == 0) waitTime = 0.2f;
    touchHandler = TouchId::EntityKind179Touch;
    InitVolume();
}

EntityKind180::EntityKind180(const PairListMap& keys, SpawnKeyScratch& scratch) : TriggerVolume(keys, scratch) {
    kindId = 180;
    // Maps write the bit for characters here when they mean the other one.
    if (spawnOptions & VolumeOption::ByCharacters)
        spawnOptions = (spawnOptions & ~VolumeOption::ByCharacters) | VolumeOption::WaitsForUse;
    waitTime = FireOnce;
    if (soundSet == 2) fireSoundEvent = SoundEventCatalogue::Entry(948);
    const bool armedOnly = (spawnOptions & VolumeOption::ArmedPlayerOnly) != 0;
    touchHandler = armedOnly ? TouchId::EntityKind180Touch2 : TouchId::EntityKind180Touch;
    InitVolume();
}

void EntityKind180::Touch(Entity* other) {
    if (FireFor(*other)) Objectives().CheckKind180Touch(*this, other);
}

void EntityKind180::Touch2(Entity* other) {
    const bool emptyHanded = other->isPlayer && !other->Client().persistent.weapon;
    if (!emptyHanded) FireFor(*other);
}

EntityKind182::EntityKind182(const PairListMap& keys, SpawnKeyScratch& scratch) : Entity(keys, scratch) {
    kindId = 182;
    useHandler = UseId::EntityKind182Use;
}

void EntityKind182::Use(Entity*, Entity* activator) {
    World().UseTargets(*this, activator);
}
