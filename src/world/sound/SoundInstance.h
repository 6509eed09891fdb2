#pragma once

#include "engine/audio/Sound.h"
#include "entities/EntityRef.h"

#include <memory>
#include <string>

class Entity;

using SoundPlaybackState = engine::SoundPlaybackState;

// One sound event that was started, and the entity it follows. It serves for later starts of the same event, too.
class SoundInstance : public std::enable_shared_from_this<SoundInstance> {
public:
    explicit SoundInstance(std::shared_ptr<engine::Sound> sound);

    const engine::SoundEvent& Event() const { return sound->Event(); }
    float lengthSeconds = 0; // 0 for an event without a fixed length

    // Does nothing while it plays.
    void Start();
    // At once, but music fades away.
    void Stop();
    // Stopped also when the sound is gone.
    SoundPlaybackState GetPlaybackState() const;

    void SetPaused(bool paused) { sound->isPaused = paused; }
    void SetVolume(float volume) { sound->volume = volume; }
    void SetPitch(float pitch) { sound->pitch = pitch; }
    void PutAt(Vector3 place);
    // See SoundReach.
    void SetMaxDistance(float distance);
    // Back to what the event itself has, for the next start.
    void ForgetLastStart();

    // None: it follows nobody any more.
    void AttachToEntity(Entity* entity);
    Entity* GetAttachedEntity() const { return attachedEntity; }
    // Lets go of the sound and of the entity.
    void Release();

    int32_t GetTimelinePosition() const; // milliseconds, -1 when it doesn't play
    void SetTimelinePosition(int32_t milliseconds);

private:
    friend class SoundSystem;
    void FollowEntity();
    void Listen();
    void CheckLevel();
    bool IsOfAnotherLevel() const;

    std::shared_ptr<engine::Sound> sound;
    Vector3 place;
    EntityRef attachedEntity;
    std::string levelName; // where it was attached
    bool pausedByLevel = false;
};
