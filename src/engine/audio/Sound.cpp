#include "engine/audio/Sound.h"

#include <algorithm>
#include <cmath>
#include <random>

namespace engine {

namespace {

uint32_t lastRun = 0;

// Chance of its own, so that what is heard never changes what happens.
const std::string* ChooseRecording(const SoundEvent& event) {
    static std::minstd_rand random;
    return event.recordings.empty() ? nullptr : &event.recordings[random() % event.recordings.size()];
}

} // namespace

Sound::Sound(std::shared_ptr<const SoundEvent> soundEvent)
    : distances(soundEvent->distances), event(std::move(soundEvent)) {}

void Sound::Start() {
    if (isReleased) return;
    state = SoundPlaybackState::Playing;
    recording = ChooseRecording(*event);
    run = ++lastRun;
    seconds = 0;
    fade = 1;
}

void Sound::Stop() {
    state = SoundPlaybackState::Stopped;
}

void Sound::FadeOut() {
    if (state != SoundPlaybackState::Stopped) state = SoundPlaybackState::Stopping;
}

int32_t Sound::Timeline() const {
    return state == SoundPlaybackState::Stopped ? -1 : static_cast<int32_t>(std::lround(seconds * 1000));
}

void Sound::SetTimeline(int32_t milliseconds) {
    if (state == SoundPlaybackState::Stopped) return;
    seconds = std::clamp(milliseconds, 0, event->lengthMs) / 1000.0;
    run = ++lastRun;
}

void Sound::Advance(float passed) {
    constexpr float fadeSeconds = 0.5f;
    if (state == SoundPlaybackState::Stopping) fade -= passed / fadeSeconds;
    const double length = event->lengthMs / 1000.0;
    seconds += passed;
    if (!event->isOneShot && length > 0) seconds = std::fmod(seconds, length);
    if (fade <= 0 || (event->isOneShot && seconds >= length)) Stop();
}

float Sound::GainAt(Vector3 listener) const {
    const float gain = event->volume * volume * fade;
    if (!event->is3D || staysAtListener) return gain;
    const float distance = Length(position - listener);
    if (distance <= distances.full) return gain;
    if (distance >= distances.end) return 0;
    const float left = (distances.end - distance) / (distances.end - distances.full);
    return gain * left * left;
}

} // namespace engine
