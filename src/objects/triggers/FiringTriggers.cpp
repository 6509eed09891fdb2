#include "objects/triggers/FiringTriggers.h"

#include "assets/sounds/SoundEventCatalogue.h"
#include "assets/sounds/ThingSounds.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "entities/Storyteller.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityModels.h"
#include "world/EntitySearch.h"
#include "world/EntityWorld.h"

#include <algorithm>
#include <functional>

namespace {

constexpr float FireOnce = -1;

} // namespace

LevelStart::LevelStart(const MapKeys& keys) : Trigger(keys) {
    constexpr float shortestDelay = 0.2f; // by then all of the level exists
    kindId = Kind;
    if (delay < shortestDelay) delay = shortestDelay;
    World().UseTargets(*this, this);
    World().Free(*this);
}

Counter::Counter(const MapKeys& keys) : Trigger(keys) {
    kindId = Kind;
    waitTime = FireOnce;
    if (count == 0) count = 2;
    answersUse = true;
}

void Counter::Use(Entity*, Entity* activator) {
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
    answersUse = true;
    SetBrushModel(*this, modelName);
}

void TriggerVolume::Use(Entity* other, Entity* activator) {
    if (collisionKind != CollisionKind::None) return Trigger::Use(other, activator);
    collisionKind = CollisionKind::Trigger;
    Collision().LinkEntity(*this);
}

bool TriggerVolume::FireFor(Entity& toucher) {
    const bool isMeant = toucher.isPlayer ? !(spawnOptions & VolumeOption::NotByPlayer)
                                          : toucher.IsActor() && (spawnOptions & VolumeOption::ByCharacters);
    if (!isMeant) return false;
    firedBy = &toucher;
    const bool isDue = thinkDueTime == 0;
    Fire();
    if (isDue && toucher.isPlayer && !message.empty()) NoteReading();
    return true;
}

void TriggerVolume::NoteReading() {
    for (TriggerVolume* volume : MessageVolumes())
        if (volume->message == message) volume->ReadTime() = Level().levelTime;
    if (answersTouch || !IsTask()) return;
    // It has fired for the last time, but stays as long as its task.
    answersUse = false;
    think = nullptr;
    thinkDueTime = 0;
}

bool TriggerVolume::IsTask() const {
    if (label.empty()) return false;
    return EntitySearch([this](const Entity& entity) { return entity.removeLabel == label; }).First() != nullptr;
}

std::vector<TriggerVolume*> TriggerVolume::MessageVolumes() {
    std::vector<TriggerVolume*> volumes;
    for (int32_t kind : {RepeatingVolume::Kind, OneShotVolume::Kind})
        for (Entity* volume : EntitiesOfKind(kind))
            if (!volume->message.empty() && volume->collisionKind != CollisionKind::None) // else it waits for a use
                volumes.push_back(static_cast<TriggerVolume*>(volume));
    return volumes;
}

std::vector<std::string_view> TriggerVolume::OpenTasks() {
    std::vector<TriggerVolume*> volumes = MessageVolumes();
    std::erase_if(volumes, [](TriggerVolume* volume) { return volume->ReadTime() == 0 || !volume->IsTask(); });
    std::ranges::sort(volumes, std::greater(), &TriggerVolume::ReadTime);
    std::vector<std::string_view> tasks;
    for (const TriggerVolume* volume : volumes)
        if (std::ranges::find(tasks, volume->message) == tasks.end()) tasks.push_back(volume->message);
    return tasks;
}

static bool IsInside(const Character& player, const Entity& volume) {
    for (int axis = 0; axis < 3; ++axis)
        if (player.absBoundsMin[axis] > volume.absBoundsMax[axis] ||
            player.absBoundsMax[axis] < volume.absBoundsMin[axis])
            return false;
    return true;
}

void TriggerVolume::TellAgain(const Character& player) {
    for (TriggerVolume* volume : MessageVolumes())
        if (volume->ReadTime() != 0 && IsInside(player, *volume))
            ShowInHud({.kind = HudEventKind::Hint, .text = volume->message});
}

RepeatingVolume::RepeatingVolume(const MapKeys& keys) : TriggerVolume(keys) {
    kindId = Kind;
    if (soundSet == 1) fireSoundEvent = SoundEventCatalogue::Entry(ThingSound::HitMetal);
    if (soundSet == 2) fireSoundEvent = SoundEventCatalogue::Entry(ThingSound::Secret);
    if (waitTime == 0) waitTime = 0.2f;
    answersTouch = true;
    InitVolume();
}

OneShotVolume::OneShotVolume(const MapKeys& keys) : TriggerVolume(keys) {
    kindId = Kind;
    // Maps write the bit for characters here when they mean the other one.
    if (spawnOptions & VolumeOption::ByCharacters)
        spawnOptions = (spawnOptions & ~VolumeOption::ByCharacters) | VolumeOption::WaitsForUse;
    waitTime = FireOnce;
    if (soundSet == 2) fireSoundEvent = SoundEventCatalogue::Entry(ThingSound::Secret);
    answersTouch = true;
    InitVolume();
}

void OneShotVolume::Touch(Entity* other, const Contact&) {
    if (spawnOptions & VolumeOption::ArmedPlayerOnly) {
        const bool hasEmptyHands = other->isPlayer && !other->Record().carried.weapon;
        if (!hasEmptyHands) FireFor(*other);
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
