/*
 * Runs the smoke, explosions, fires, sounds and bursts that a map places. Settings come from the
 * map keys, and effects go out as one common event record whose fields mean different things for
 * different kinds. Smoke and fire live on thinks that schedule the next one; explosions, bursts
 * and sounds wait for a use, though a sound may also loop from the start. For sounds,
 * loopSoundEvent is the one sign of whether a loop is on: switching, level start, saving and
 * loading all go by it.
 */
#include "objects/triggers/Emitters.h"

#include "assets/sounds/SoundEventCatalogue.h"
#include "combat/damage/DamageSystem.h"
#include "combat/damage/Debris.h"
#include "entities/EffectEvent.h"
#include "entities/GameState.h"
#include "entities/Kinds.h"
#include "entities/LevelRecord.h"
#include "entities/MapKeys.h"
#include "entities/SavedFields.h"
#include "foundation/GameMath.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"
#include "world/sound/LoopSound.h"
#include "world/sound/SoundInstance.h"
#include "world/sound/SoundSystem.h"
#include "world/speech/VoiceLineBank.h"

#include <algorithm>
#include <utility>

// --- SmokeEmitter

static int32_t PuffSizeOf(int32_t kind) {
    switch (kind) {
    case Kinds::SmokeSmall: return 5;
    case Kinds::SmokeThick: return 30;
    case Kinds::SmokeLarge: return 20;
    default: return 10;
    }
}

SmokeEmitter::SmokeEmitter(int32_t kind, const MapKeys& keys) : Entity(keys) {
    kindId = kind;
    // Limits only the upper end: 25 becomes 10, while a smaller strength stays as written.
    strength = std::min(keys.Float("strength"), 10.0f);
    puffSize = PuffSizeOf(kind);
    ScheduleThink<&SmokeEmitter::Think>(0.1f);
    Collision().LinkEntity(*this);
}

void SmokeEmitter::Think() {
    ScheduleThink<&SmokeEmitter::Think>(0.5f);
    ShowEffect({.kind = EffectKind::RisingSmoke, .position = position, .intensity = strength, .size = puffSize});
}

// --- ExplosionPoint

ExplosionPoint::ExplosionPoint(const MapKeys& keys) : Entity(keys) {
    kindId = Kind;
    answersUse = true;
    worldFlags = WorldFlag::Hidden;
}

void ExplosionPoint::Use(Entity*, Entity* activator) {
    // Stored even for an immediate blast, because Explode takes no parameter and reads the
    // activator from here.
    firedBy = activator;
    if (delay == 0) Explode();
    else ScheduleThink<&ExplosionPoint::Explode>(delay);
}

void ExplosionPoint::Explode() {
    ShowExplosion(*this, EffectKind::Flash, position);
    Damage().Burst(*this, firedBy);
    const float ownDelay = std::exchange(delay, 0.0f); // the targets have waited already
    World().UseTargets(*this, firedBy);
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
    // Without a damage of its own the fire harms by its size, so a size of 10 also gives a damage
    // of 10.
    if (damage == 0) damage = flameSize;
    position.z += static_cast<float>(flameSize) * 0.6f;
    if (!label.empty()) answersUse = true;
    // Every fire is lit as it is created. This must follow the lines above, since Use links the
    // entity at its raised position.
    Use(nullptr, nullptr);
}

void FirePoint::Use(Entity*, Entity*) {
    // The same call lights and quenches: a due time other than 0 means burning, and clearing it
    // makes the next use start over with burntFor at 0.
    if (thinkDueTime != 0) {
        think = nullptr;
        thinkDueTime = 0;
        return;
    }
    burntFor = 0;
    Collision().LinkEntity(*this);
    ScheduleThink<&FirePoint::Think>(0.1f);
    if (!World().IsRestoring()) World().UseTargets(*this, nullptr);
}

void FirePoint::Think() {
    constexpr float endless = -1;
    ScheduleThink<&FirePoint::Think>(0.1f);
    burntFor += 0.1f;
    const float size = static_cast<float>(flameSize);
    const auto shift = [&] {
        // The bracket comes to a tenth of the size, so with size 10 and spread 1 one random step
        // is 1 unit.
        return static_cast<float>(Random().RandomBits(3)) * (0.2f * size - 0.1f * size) * spread;
    };
    for (int32_t i = 0; i < flamesAtOnce; ++i) {
        Vector3 point = position;
        point.x += shift();
        point.y += shift();
        ShowEffect({.kind = EffectKind::Embers, .position = point, .intensity = strength, .size = flameSize});
    }
    if (damage != 0) HurtNearby();
    // burntFor grows by a tenth of a second per think, so a duration of 5 lasts about fifty
    // thinks; -1 burns on without end.
    if (duration != endless && burntFor >= duration) World().Free(*this);
}

void FirePoint::HurtNearby() {
    const float now = Level().levelTime;
    if (nextHurtTime > now) return;
    // Saved with the fire, so the pause of one second between two burns also holds across a saved
    // game.
    nextHurtTime = now + 1;
    Damage().BurnAround(*this, this, static_cast<float>(damage), nullptr, static_cast<float>(flameSize));
}

void FirePoint::ListSaved(SavedFields& saved) {
    int32_t sameSize = flameSize;
    saved.Record(Kinds::FirePoint, damage, flameSize, sameSize, flamesAtOnce, think, nextHurtTime, burntFor,
                 thinkDueTime, strength, duration, spread);
}

// --- SoundEmitter

namespace {

constexpr std::string_view SoundEnding = ".snd";

// The map writes one of three classes, -1 for a sound that is everywhere, or the distance itself at which it ends.
float DistanceFor(float written, std::string_view soundName) {
    constexpr std::string_view recordings = "talk/";
    constexpr float everywhere = -1;
    const bool isEverywhere = soundName.starts_with(recordings) || soundName.find("music") != std::string_view::npos;
    // A missing distance is settled by the name: "talk/a" or a name with "music" in it becomes -1
    // and is heard everywhere, another sound becomes class 1 and so 20. Classes 2 and 3 give 10
    // and about 33.3, and a written 1500 stays 1500.
    if (written == 0) written = isEverywhere ? everywhere : 1;
    if (written == everywhere) return SoundReach::AtListener;
    if (written == 1) return 20;
    if (written == 2) return 10;
    return written == 3 ? 33.333336f : written;
}

} // namespace

SoundEmitter::SoundEmitter(const MapKeys& keys) : Entity(keys) {
    kindId = Kind;
    answersUse = true;
    if (const auto name = keys.Text("sound"); !name.empty()) Init(name, keys);
    Collision().LinkEntity(*this);
}

void SoundEmitter::Init(std::string_view soundName, const MapKeys& keys) {
    givenName = soundName;
    volume = keys.Float("volume", 1);
    reach = DistanceFor(keys.Float("attenuation"), soundName);
    std::string eventName(soundName);
    // Maps may write the name with or without its ending: both "wind" and "wind.snd" look up
    // "wind.snd".
    if (eventName.find(SoundEnding) == std::string::npos) eventName += SoundEnding;
    sound = SoundEventCatalogue::FindEvent(eventName);
    // Must stay last, as StartLoop reads the sound, reach and volume set above.
    if (spawnOptions & SoundOption::LoopsAtOnce) StartLoop();
}

bool SoundEmitter::IsLooping() const {
    return (spawnOptions & (SoundOption::LoopsAtOnce | SoundOption::LoopsWhenUsed)) != 0;
}

void SoundEmitter::StartLoop() {
    SetLoopSound(*this, sound, reach);
    // There may be no instance even after the loop has been set, hence the check.
    if (loopSoundInstance) loopSoundInstance->SetVolume(volume);
}

void SoundEmitter::Use(Entity*, Entity*) {
    if (IsLooping()) {
        SwitchLoop();
    } else if (auto playing = Sound().Play(sound, this, {.distance = reach})) {
        // Set before the sound starts, so that it isn't heard at another volume first.
        playing->SetVolume(volume);
        playing->PlayOnce();
    }
    // Runs for each use of a named sound, also for one that has just switched its loop off.
    if (!givenName.empty()) VoiceLines().cuePlayer.Start(*this);
}

void SoundEmitter::SwitchLoop() {
    if (loopSoundEvent.IsSet()) SetLoopSound(*this, {});
    else StartLoop();
}

void SoundEmitter::ResumeAtLevelStart() {
    if (!loopSoundEvent.IsSet()) return;
    // Clears the loop before starting it anew, with the same sound, reach and volume. A silent
    // emitter has returned above and stays silent.
    SetLoopSound(*this, {});
    StartLoop();
}

void SoundEmitter::Save(SaveRecordGroup& group) {
    Entity::Save(group);
    group.AddRecord({.id = Kind, .ints = {loopSoundEvent.IsSet()}});
}

void SoundEmitter::Load(const SaveRecordGroup& group) {
    Entity::Load(group);
    const EntitySaveRecord* record = group.FindOptionalRecord(Kind);
    if (!record || record->ints.empty()) return;
    const bool sounds = record->ints.front() != 0;
    // The constructor may have started the loop already, so this switches only where the saved
    // state differs: saved as silent but looping now, it stops. Without a record the constructor's
    // state stands.
    if (sounds != loopSoundEvent.IsSet()) SwitchLoop();
}

// --- EffectBurst

namespace {

int32_t InRange(int32_t value, int32_t valueForNone, int32_t min, int32_t max) {
    return value == 0 ? valueForNone : std::clamp(value, min, max);
}

} // namespace

EffectBurst::EffectBurst(const MapKeys& keys) : Entity(keys) {
    kindId = Kind;
    puffSize = keys.Int("puff_size");
    speed = keys.Int("most");
    strength = keys.Float("strength");
    answersUse = true;
    count = keys.Int("count", 32);
    puffGrowth = keys.Int("size");
    direction = eulerAngles == ZeroVector ? Vector3{0, 0, 1} : EntityWorld::TakeDirection(eulerAngles);
    drift = keys.Vector("rotation");
    worldFlags = WorldFlag::Hidden;
}

void EffectBurst::Use(Entity*, Entity* activator) {
    // The smoke bit is tested first and so wins over fire. The fire spray goes straight up with a
    // count of 10, whatever direction and count the map gave; only sparks use those.
    if (spawnOptions & BurstOption::Smoke) SendSmoke();
    else if (spawnOptions & BurstOption::Fire)
        ShowEffect({.kind = EffectKind::FireSpray, .position = position, .direction = {0, 0, 1}, .count = 10});
    else
        ShowEffect({.kind = EffectKind::Spray,
                    .position = position,
                    .direction = direction,
                    .count = static_cast<float>(count),
                    .subKind = SprayOf::Sparks});
    // Independent of the effect chosen above, so smoke can hurt too.
    if (damage != 0) Damage().Burst(*this, activator, DamageCause::RelayBlast);
}

void EffectBurst::SendSmoke() {
    puffSize = InRange(puffSize, 24, 5, 32);
    speed = InRange(speed, 6, 1, 60);
    puffGrowth = InRange(puffGrowth, 24, 1, 100);
    count = std::clamp(count, 1, 10);
    const int32_t spread = drift == ZeroVector ? 15 : 7;
    // Centres the random shift: a mask of 15 takes off 8, one of 7 takes off 4. Smoke with a drift
    // starts in the narrower spread.
    const auto shift = [](int32_t mask) { return static_cast<float>(Random().RandomBits(mask) - (mask + 1) / 2); };
    for (int32_t i = 0; i < count; ++i) {
        Vector3 point = position;
        point.x += shift(spread);
        point.y += shift(spread);
        point.z += shift(7);
        // Here the event's count carries puffGrowth, not the number of puffs, which is the number
        // of events sent; magnitude carries speed.
        ShowEffect({.kind = EffectKind::DirectedSmoke,
                    .position = point,
                    .direction = drift,
                    .magnitude = static_cast<float>(speed),
                    .count = static_cast<float>(puffGrowth),
                    .intensity = strength,
                    .size = puffSize});
    }
}

void EffectBurst::ListSaved(SavedFields& saved) {
    saved.Record(Kinds::EffectBurst, puffSize, speed, puffGrowth, count);
}
