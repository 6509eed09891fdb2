#pragma once

#include "engine/audio/Sound.h"

#include <memory>

namespace engine {

class SoundOutput;

// Keeps the time of all sounds and tells the output what reaches the listener. Silent runs behave alike.
class AudioRuntime {
public:
    // Back to the start of a run; without an output it is silent.
    static void Reset(std::unique_ptr<SoundOutput> output);
    // From now on all that plays goes there.
    static void SetOutput(std::unique_ptr<SoundOutput> output);
    static bool HasOutput();
    // In place of the bank that the content has.
    static void SetBank(SoundBank bank);

    // None for an event that the bank lacks, which the log tells once.
    static std::shared_ptr<Sound> Create(const SoundEventId& event);
    // Reads the event's recordings ahead of their first use.
    static void Preload(const SoundEventId& event);
    // Stops and releases every sound of an event.
    static void StopAllOf(const SoundEventId& event);

    static void SetGroupPaused(SoundGroup group, bool paused);
    static void SetGroupVolume(SoundGroup group, float volume);
    static void SetVolume(float volume);
    // From 0, under the open sky, to 1.
    static void SetEcho(float strength);
    static void PutListener(Vector3 position, Quaternion rotation);

    static void Update(float seconds);
    // For time that the player doesn't spend here.
    static void UpdateUnheard(float seconds);

private:
    static void ShareBeginnings();
};

} // namespace engine
