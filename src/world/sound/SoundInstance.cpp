/*
 * Drives one engine sound on behalf of the entity it follows. SoundSystem calls FollowEntity to
 * copy the entity's place into the sound and then work out its muffling, and CheckLevel to pause
 * it while it belongs to another map. The entity's loop and voice slots point back here, so
 * detaching clears them too.
 */
#include "world/sound/SoundInstance.h"

#include "entities/Entity.h"
#include "entities/LevelRecord.h"
#include "foundation/SpaceConversions.h"
#include "world/sound/SoundSystem.h"

namespace {

// Not GetCurrentMapName: that still names the old map while a group's maps are being filled.
const std::string& AttachedLevelName() {
    static const std::string none;
    return HasLevel() ? Level().mapName : none;
}

} // namespace

// lengthSeconds is declared before sound and so is set first, while newSound still holds the
// engine sound. An event of 1500 ms gives 1.5.
SoundInstance::SoundInstance(std::shared_ptr<engine::Sound> newSound)
    : lengthSeconds(static_cast<float>(newSound->Event().lengthMs) / 1000), sound(std::move(newSound)) {}

void SoundInstance::Start() {
    if (GetPlaybackState() != SoundPlaybackState::Playing) sound->Start(); // also when it is fading away
}

void SoundInstance::Stop() {
    if (Event().group == engine::SoundGroup::Music) return sound->FadeOut();
    sound->Stop();
    // This erases the sound from SoundSystem's list, so Stop must not run inside a loop over that
    // list. Other sounds stay there for FindOrCreateInstance to start again.
    if (Event().isOneShot) Release();
}

SoundPlaybackState SoundInstance::GetPlaybackState() const {
    return sound->State();
}

void SoundInstance::SetMaxDistance(float distance) {
    if (distance == SoundReach::OfItsEvent) return;
    sound->staysAtListener = distance == SoundReach::AtListener;
    if (!sound->staysAtListener) sound->distances = {3, distance};
}

void SoundInstance::ForgetLastStart() {
    // Detaching empties the old entity's slots, or it could stop a sound that by now plays for
    // another.
    if (attachedEntity) AttachToEntity(nullptr);
    sound->isPaused = pausedByLevel = false;
    sound->volume = sound->pitch = 1;
    sound->staysAtListener = sound->playsOnce = false;
    sound->distances = Event().distances;
}

void SoundInstance::AttachToEntity(Entity* entity) {
    if (Entity* last = attachedEntity) {
        levelName.clear();
        // One of these may be the last to hold this sound.
        auto self = shared_from_this();
        // A slot that already holds a newer sound is left alone.
        if (last->sounds.loop == self) last->sounds.loop = nullptr;
        if (last->sounds.voice == self) last->sounds.voice = nullptr;
    }
    attachedEntity = entity;
    if (!entity) return;
    levelName = AttachedLevelName();
    CheckLevel();
}

void SoundInstance::Release() {
    auto self = shared_from_this(); // the list may hold the last reference
    if (attachedEntity) AttachToEntity(nullptr);
    std::erase(Sound().instances, self);
    sound->Release();
}

int32_t SoundInstance::GetTimelinePosition() const {
    return sound->Timeline();
}
void SoundInstance::SetTimelinePosition(int32_t milliseconds) {
    sound->SetTimeline(milliseconds);
}

void SoundInstance::PutAt(Vector3 newPlace) {
    place = newPlace;
    sound->position = ToSoundPlace(place);
}

void SoundInstance::FollowEntity() {
    if (sound->isPaused || GetPlaybackState() == SoundPlaybackState::Stopped) return;
    if (attachedEntity) PutAt(SoundSystem::PlaceOf(*attachedEntity));
    Listen();
}

void SoundInstance::Listen() {
    if (!Event().is3D) return;
    // Ambience around the player dulls under a roof; other sounds at the listener stay clear.
    if (sound->staysAtListener) sound->muffled = Event().group == engine::SoundGroup::Ambience ? Sound().roof : 0;
    else sound->muffled = SoundSystem::MufflingAt(place);
}

bool SoundInstance::IsOfAnotherLevel() const {
    return attachedEntity && levelName != AttachedLevelName();
}

// Sounds of another map wait until the player is back; a pause that somebody else wants stays.
void SoundInstance::CheckLevel() {
    if (!attachedEntity) return;
    const bool isHere = !Sound().isBetweenLevels && !IsOfAnotherLevel();
    if (isHere && pausedByLevel) sound->isPaused = pausedByLevel = false;
    // A sound already paused is not marked, so the line above can't resume it later.
    if (!isHere && !sound->isPaused) sound->isPaused = pausedByLevel = true;
}
