#pragma once

#include "engine/audio/SoundBank.h"
#include "foundation/Vector.h"

#include <cstdint>
#include <memory>
#include <string>

namespace engine {

enum class SoundPlaybackState { Playing, Stopping, Stopped };

// One sound that can be started, made by AudioRuntime::Create.
class Sound {
public:
    explicit Sound(std::shared_ptr<const SoundEvent> event);

    const SoundEvent& Event() const { return *event; }

    bool isPaused = false;
    float volume = 1;
    float pitch = 1;
    float muffled = 0; // 1: a wall stands between it and the listener
    Vector3 position;
    SoundDistances distances; // at the least: loud recordings carry farther
    bool staysAtListener = false;
    bool playsOnce = false; // a looping recording too: it fades after its first round

    // From the beginning.
    void Start();
    void Stop();
    void FadeOut();
    // Plays to its end and can't be started again then.
    void Release() { isReleased = true; }
    bool IsValid() const { return !isReleased || state != SoundPlaybackState::Stopped; }
    SoundPlaybackState State() const { return state; }

    // In milliseconds. A sound that doesn't play has none: -1.
    int32_t Timeline() const;
    void SetTimeline(int32_t milliseconds);

private:
    friend class AudioRuntime;
    void Advance(float seconds);
    float HeardPitch() const { return pitch * variation; }
    // None when nothing of it reaches the place.
    float GainAt(Vector3 listener) const;

    std::shared_ptr<const SoundEvent> event;
    SoundPlaybackState state = SoundPlaybackState::Stopped;
    bool isReleased = false;
    const std::string* recording = nullptr;
    uint32_t run = 0;
    double seconds = 0;
    float fade = 1, share = 1;
    float variation = 1;    // of the pitch
    float heardMuffled = 0; // follows `muffled`
};

} // namespace engine
