/*
 * Shows smoke, explosions, fires, bursts and rain at places of a map. Constructors turn map keys
 * into settings; after that an entity is driven by timed Think calls, by Use, or by both. Smoke
 * and fire keep going because each Think schedules the next, while explosions and bursts act at
 * once in Use or after the entity's delay. That is why firedBy is stored first: the delayed call
 * has no activator of its own. Harm goes through the damage system, apart from what is shown.
 */
#include "objects/triggers/EffectPlaces.h"

#include "combat/damage/DamageSystem.h"
#include "combat/damage/Debris.h"
#include "entities/EffectEvent.h"
#include "entities/GameState.h"
#include "entities/Kinds.h"
#include "entities/LevelRecord.h"
#include "entities/MapKeys.h"
#include "entities/SavedFields.h"
#include "foundation/RandomNumbers.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityModels.h"
#include "world/EntityWorld.h"

#include <algorithm>
#include <utility>

// --- SmokeEmitter

static int32_t PuffSizeOf(int32_t kind) {
    switch (kind) {
    case SmokeEmitter::Small: return 5;
    case SmokeEmitter::Thick: return 30;
    case SmokeEmitter::Large: return 20;
    // Medium gets its 10 here, as would a kind outside the four.
    default: return 10;
    }
}

SmokeEmitter::SmokeEmitter(int32_t kind, const MapKeys& keys) : Entity(keys) {
    kindId = kind;
    strength = std::min(keys.Float("strength"), 10.0f);
    puffSize = PuffSizeOf(kind);
    ScheduleThink<&SmokeEmitter::Think>(0.1f);
    Collision().LinkEntity(*this);
}

void SmokeEmitter::Think() {
    ScheduleThink<&SmokeEmitter::Think>(0.5f);
    ShowEffect(Effect::RisingSmoke{position, static_cast<float>(puffSize), strength});
}

// --- ExplosionPoint

ExplosionPoint::ExplosionPoint(const MapKeys& keys) : Entity(keys) {
    kindId = Kinds::ExplosionPoint;
    answersUse = true;
    worldFlags = WorldFlag::Hidden;
}

void ExplosionPoint::Use(Entity*, Entity* activator) {
    firedBy = activator;
    if (delay == 0) Explode();
    else ScheduleThink<&ExplosionPoint::Explode>(delay);
}

void ExplosionPoint::Explode() {
    ShowExplosion(*this, Blast::Flash, position);
    Damage().Burst(*this, firedBy);
    const float ownDelay = std::exchange(delay, 0.0f); // the targets have waited already
    World().UseTargets(*this, firedBy);
    // Put back so that the next use waits as well: with a delay of 2, a second explosion also
    // comes 2 seconds after its use.
    delay = ownDelay;
}

void ExplosionPoint::ListSaved(SavedFields& saved) {
    saved.Record(Kinds::ExplosionPoint, think, firedBy, delay, thinkDueTime);
}

// --- FirePoint

FirePoint::FirePoint(const MapKeys& keys)
    : Entity(keys), flameSize(keys.Int("size", 10)), flamesAtOnce(keys.Int("most", 3)),
      spread(keys.Float("interval", 1)), duration(keys.Float("duration", 5)) {
    kindId = Kind;
    if (damage == 0) damage = flameSize;
    // Lifts the fire by 0.6 of its size, so the default size of 10 raises it 6 units.
    position.z += static_cast<float>(flameSize) * 0.6f;
    if (!label.empty()) answersUse = true;
    // Comes last because Use links the entity and starts the burning, which need the final
    // position and damage.
    if (!(spawnOptions & FireOption::StartsOff)) Use(nullptr, nullptr);
}

void FirePoint::Use(Entity*, Entity*) {
    // A pending think is the sign that the fire burns, so this use puts it out. Clearing
    // thinkDueTime as well is what lets the next use light it again.
    if (thinkDueTime != 0) {
        think = nullptr;
        thinkDueTime = 0;
        return;
    }
    burntFor = 0;
    Collision().LinkEntity(*this);
    ScheduleThink<&FirePoint::Think>(0.1f);
    // The constructor may come here while a saved game is restored; the targets must not be used
    // again for that.
    if (!World().IsRestoring()) World().UseTargets(*this, nullptr);
}

void FirePoint::Think() {
    constexpr float endless = -1;
    ScheduleThink<&FirePoint::Think>(0.1f);
    burntFor += 0.1f;
    const float size = static_cast<float>(flameSize);
    const auto shift = [&] { return static_cast<float>(PictureRandom().RandomBits(3)) * 0.1f * size * spread; };
    for (int32_t i = 0; i < flamesAtOnce; ++i) {
        Vector3 point = position;
        point.x += shift();
        point.y += shift();
        ShowEffect(Effect::Wisp{
            .position = point, .size = static_cast<float>(flameSize), .strength = strength, .isEmber = true});
    }
    if (damage != 0) HurtNearby();
    if (duration != endless && burntFor >= duration) World().Free(*this);
}

void FirePoint::HurtNearby() {
    const float now = Level().levelTime;
    // Think comes here ten times a second, but harm is let through once a second at most. Lighting
    // the fire again doesn't reset this time, so quick switching brings no extra harm.
    if (nextHurtTime > now) return;
    nextHurtTime = now + 1;
    Damage().BurnAround(*this, this, static_cast<float>(damage), nullptr, static_cast<float>(flameSize));
}

void FirePoint::ListSaved(SavedFields& saved) {
    int32_t sameSize = flameSize;
    saved.Record(Kinds::FirePoint, damage, flameSize, sameSize, flamesAtOnce, think, nextHurtTime, burntFor,
                 thinkDueTime, strength, duration, spread);
}

// --- EffectBurst

namespace {

int32_t InRange(int32_t value, int32_t valueForNone, int32_t min, int32_t max) {
    // Zero counts as not given. For the puff size, with 24, 5 and 32, 0 gives 24, 3 gives 5 and 50
    // gives 32.
    return value == 0 ? valueForNone : std::clamp(value, min, max);
}

} // namespace

EffectBurst::EffectBurst(const MapKeys& keys) : Entity(keys) {
    kindId = Kind;
    puffSize = keys.Int("puff_size");
    lifetime = keys.Int("speed"); // so levels call it
    strength = keys.Float("strength");
    answersUse = true;
    count = keys.Int("count", 32);
    rise = keys.Int("size");
    direction = eulerAngles == ZeroVector ? Vector3{0, 0, 1} : EntityWorld::TakeDirection(eulerAngles);
    drift = keys.Vector("drift");
    worldFlags = WorldFlag::Hidden;
}

void EffectBurst::Use(Entity*, Entity* activator) {
    firedBy = activator;
    if (delay == 0) Burst();
    else ScheduleThink<&EffectBurst::Burst>(delay);
}

void EffectBurst::Burst() {
    // Smoke wins if both bits are set; sparks need neither.
    if (spawnOptions & BurstOption::Smoke) SendSmoke();
    else if (spawnOptions & BurstOption::Fire) ShowEffect(Effect::FireSpray{position});
    else ShowEffect(Effect::SparkSpray{position, direction, count});
    if (damage != 0) Damage().Burst(*this, firedBy, DamageCause::RelayBlast);
}

void EffectBurst::SendSmoke() {
    // The limited values replace the written ones, and later uses leave them as they are. The
    // default count of 32 is cut to 10 puffs here.
    puffSize = InRange(puffSize, 24, 5, 32);
    lifetime = InRange(lifetime, 6, 1, 60);
    rise = InRange(rise, 24, 1, 100);
    count = std::clamp(count, 1, 10);
    const int32_t spread = drift == ZeroVector ? 15 : 7;
    const auto shift = [](int32_t mask) {
        // Taking off half the range centres the shift on the point: 8 for a mask of 15, 4 for a
        // mask of 7.
        return static_cast<float>(PictureRandom().RandomBits(mask) - (mask + 1) / 2);
    };
    for (int32_t i = 0; i < count; ++i) {
        Vector3 point = position;
        point.x += shift(spread);
        point.y += shift(spread);
        point.z += shift(7);
        ShowEffect(Effect::DriftingSmoke{.position = point,
                                         .drift = drift,
                                         .rise = static_cast<float>(rise),
                                         .size = static_cast<float>(puffSize),
                                         .strength = strength,
                                         .lifetime = static_cast<float>(lifetime)});
    }
}

void EffectBurst::ListSaved(SavedFields& saved) {
    saved.Record(Kinds::EffectBurst, puffSize, lifetime, rise, count, think, firedBy, thinkDueTime);
}

// --- RainVolume

RainVolume::RainVolume(const MapKeys& keys) : Entity(keys), drops(keys.Int("size")) {
    kindId = Kind;
    collisionKind = CollisionKind::Brush;
    worldFlags |= WorldFlag::Hidden;
    ScheduleThink<&RainVolume::Think>(1.0f / 6);
    SetBrushModel(*this, model.name);
}

void RainVolume::Think() {
    drops = drops <= 0 ? 400 : std::min(drops, 1000);
    Vector3 extent, start;
    for (int axis = 0; axis < 3; ++axis) {
        // Keeps the rain 2 units short of the box: bounds of 0 and 130 give an extent of 128 and a
        // start of 64.
        const int32_t length = static_cast<int32_t>(boundsMax[axis] - boundsMin[axis]) - 2;
        extent[axis] = static_cast<float>(length);
        start[axis] = boundsMin[axis] + static_cast<float>(length >> 1);
    }
    ShowEffect(Effect::Rain{start, extent, drops});
}

void RainVolume::ListSaved(SavedFields& saved) {
    saved.Record(Kinds::RainVolume, drops);
}
