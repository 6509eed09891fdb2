#pragma once

#include "foundation/Vector.h"

#include <cstdint>

class Entity;

enum class SoundPlaybackState : int32_t { Playing = 0, Sustaining = 1, Stopped = 2, Starting = 3, Stopping = 4 };

// One sound event that was started, and the entity it follows.
class SoundInstance {
public:
    float lengthSeconds = 0; // 0 for an event without a fixed length

    // Stopped also when the sound is gone.
    SoundPlaybackState GetPlaybackState();
    // At once, without a fade.
    void Stop();
    void SetVolume(float volume);
    void SetMaxDistance(float attenuation);
    void AttachToEntity(Entity* entity);
    Entity* GetAttachedEntity() const;

    int32_t GetTimelinePosition() const; // milliseconds
    void SetTimelinePosition(int32_t milliseconds);
};
