/*
 * Decides when a trigger passes a use on to its targets: at level start, after a number of uses,
 * on touch, or straight away. Volumes share one path, in which Touch checks its own conditions,
 * FireFor checks who it is and stores him in firedBy, and Fire does the rest. A constructor must
 * have its spawn options final before it calls InitVolume, which chooses the collision kind from
 * them.
 */
#include "objects/triggers/FiringTriggers.h"

#include "assets/sounds/SoundEventCatalogue.h"
#include "assets/sounds/ThingSounds.h"
#include "entities/Character.h"
#include "entities/MapKeys.h"
#include "entities/PlayerRecord.h"
#include "entities/Storyteller.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityModels.h"
#include "world/EntityWorld.h"

namespace {

constexpr float FireOnce = -1;

} // namespace

LevelStart::LevelStart(const MapKeys& keys) : Trigger(keys) {
    constexpr float shortestDelay = 0.2f; // by then all of the level exists
    kindId = Kind;
    if (delay < shortestDelay) delay = shortestDelay;
    // Comes before Free because it needs this entity's targets and delay; nothing is left to do
    // afterwards.
    World().UseTargets(*this, this);
    World().Free(*this);
}

Counter::Counter(const MapKeys& keys) : Trigger(keys) {
    kindId = Kind;
    waitTime = FireOnce;
    usesLeft = keys.Int("count", 2);
    answersUse = true;
}

void Counter::Use(Entity*, Entity* activator) {
    // With a count of 2 the first use leaves 1 and returns, and the second reaches 0 and fires.
    // The test for 0 comes first so that later uses don't count below it.
    if (usesLeft == 0 || --usesLeft != 0) return;
    Story().OnDeed(Deed::CounterUsed, *this, activator);
    firedBy = activator;
    Fire();
}

void TriggerVolume::InitVolume() {
    const bool waitsForUse = (spawnOptions & VolumeOption::WaitsForUse) != 0;
    moveKind = MoveKind::None;
    worldFlags |= WorldFlag::Hidden;
    collisionKind = waitsForUse ? CollisionKind::None : CollisionKind::Trigger;
    answersUse = true;
    SetBrushModel(*this, model.name);
}

void TriggerVolume::Use(Entity* other, Entity* activator) {
    if (collisionKind != CollisionKind::None) return Trigger::Use(other, activator);
    // This use only arms the volume, and linking makes the new kind known to the collision world.
    // The next use goes to Trigger::Use.
    collisionKind = CollisionKind::Trigger;
    Collision().LinkEntity(*this);
}

bool TriggerVolume::FireFor(Entity& toucher) {
    // Players are let in unless a bit shuts them out; other actors are shut out unless a bit lets
    // them in.
    const bool isMeant = toucher.isPlayer ? !(spawnOptions & VolumeOption::NotByPlayer)
                                          : toucher.IsActor() && (spawnOptions & VolumeOption::ByCharacters);
    if (!isMeant) return false;
    firedBy = &toucher;
    Fire();
    return true;
}

RepeatingVolume::RepeatingVolume(const MapKeys& keys) : TriggerVolume(keys) {
    kindId = Kind;
    const int32_t soundSet = keys.Int("sound_set");
    if (soundSet == VolumeSound::Metal) sounds.message = SoundEventCatalogue::Entry(ThingSound::HitMetal);
    if (soundSet == VolumeSound::Secret) sounds.message = SoundEventCatalogue::Entry(ThingSound::Secret);
    if (waitTime == 0) waitTime = 0.2f;
    answersTouch = true;
    InitVolume();
}

OneShotVolume::OneShotVolume(const MapKeys& keys) : TriggerVolume(keys), healthBelow(keys.Float("health_below")) {
    kindId = Kind;
    // Maps write the bit for characters here when they mean the other one.
    if (spawnOptions & VolumeOption::ByCharacters)
        spawnOptions = (spawnOptions & ~VolumeOption::ByCharacters) | VolumeOption::WaitsForUse;
    waitTime = FireOnce;
    if (keys.Int("sound_set") == VolumeSound::Secret) sounds.message = SoundEventCatalogue::Entry(ThingSound::Secret);
    answersTouch = true;
    // Has to follow the swap of bits above: options of 1 have become 4, so the volume starts
    // untouchable.
    InitVolume();
}

void OneShotVolume::Touch(Entity* other, const Contact&) {
    // The limit itself is too much: with 50, a health of 49 passes and 50 doesn't.
    if (healthBelow != 0 && other->health >= healthBelow) return;
    if (spawnOptions & VolumeOption::ArmedPlayerOnly) {
        const PlayerCharacter* player = other->AsPlayer();
        if (!player || player->Record().carried.weapon) FireFor(*other);
        return;
    }
    if (FireFor(*other)) Story().OnDeed(Deed::VolumeTouched, *this, other);
}

Relay::Relay(const MapKeys& keys) : Entity(keys) {
    kindId = Kind;
    answersUse = true;
}

void Relay::Use(Entity*, Entity* activator) {
    World().UseTargets(*this, activator);
}
